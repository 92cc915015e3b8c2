import { expect, test } from 'vitest';
import { modelLineOf } from './modelLines';

test.each([
  [0x1001006, '4.0'],
  [0x100100c, '4.0'],
  [0x1001001, ''],
  [-1, ''],
  [16850947, 'Vudez'],
  [16850948, 'Vudez'],
  [16875525, 'Varno'],
  [16826432, 'PRO'],
  [0x100c028, ''],
  [0x200a003, 'Varno'],
])('type %s belongs to the hardware "%s"', (type, line) => expect(modelLineOf(type)).toBe(line));
