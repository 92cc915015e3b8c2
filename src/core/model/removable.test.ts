import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { isRemovable } from './removable';

const offered: JsonMap = { config: { service: [{ id: 'delete-device' }] } };
const own = { access: { permission: 3 } };

test.each([
  ['a controller', { type: 0x1001006 }, undefined, true],
  ['a device on port 10', { type: 0x100c001, connection: { port: 10 } }, undefined, true],
  ['a device on port 8', { type: 0x100c001, connection: { port: 8 } }, offered, false],
  ['a programme', { type: 0x2003001, ...own }, offered, true],
  ['a programme of someone else', { type: 0x2003001, access: { permission: 2 } }, offered, false],
  ['a programme that must stay', { type: 0x2002001, ...own }, offered, false],
  [
    'a programme of an old controller',
    { type: 0x2003001, ...own },
    { ...offered, legacy: { generation: 'Rurid' } },
    false,
  ],
  ['a programme without that service', { type: 0x2003001, ...own }, {}, false],
])('%s: removable %#', (_, json, entry, expected) => {
  expect(isRemovable({ json: json as JsonMap }, entry as JsonMap | undefined)).toBe(expected);
});
