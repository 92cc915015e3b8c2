/*
 * Checks which key of the state holds the fault code for each kind of device, and which codes
 * count as faults.
 */
import { expect, test } from 'vitest';
import type { JsonMap } from '../../json/json';
import { deviceFault } from './deviceFault';
import { parseObjectRecord } from './records/parse';

test('reads the faults of adapters and mixers from different keys', () => {
  const fault = (kind: number, state: JsonMap) => deviceFault(parseObjectRecord({ cloud_type: kind, state }))?.text;
  expect(fault(1480, { error_code: -3112 })).toBe('Error: Насос заблокирован');
  expect(fault(1480, { error_code: 32767 })).toBe('Error: 32767');
  expect(fault(8, { error: 32767 })).toBe('Ошибок нет');
  // A mixer's code is read from "error" alone, so this record reports nothing.
  expect(fault(8, { error_code: 42 })).toBeUndefined();
});
