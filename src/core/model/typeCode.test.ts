import { expect, test } from 'vitest';
import { typeCode, typeKey } from './typeCode';

test('a type code tells what an object is', () => {
  expect(typeCode(0x1001fff)).toEqual({ kind: 1, subtype: 1, family: 0x1001000, isSystem: true });
  expect(typeCode(0x2006001)).toEqual({ kind: 2, subtype: 6, family: 0x2006000, isSystem: false });
  expect(typeKey(0x2006001)).toBe('0x02006001');
  expect(typeKey(-1)).toBe('0xffffffff');
});
