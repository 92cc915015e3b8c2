/*
 * Compares the full label, the short label and the identifier title of one device in a single row,
 * so that their differences for the same connection stand side by side.
 */
import { expect, test } from 'vitest';
import type { JsonMap } from '../../json/json';
import { deviceAddressLabel, deviceIdentTitle, deviceShortAddress } from './deviceAddress';
import type { DeviceRecord } from './records/devices';
import { parseObjectRecord } from './records/parse';

const device = (group: number, port: number | null, channel?: number, more: JsonMap = {}) =>
  parseObjectRecord({
    cloud_type: 1441,
    info: { iface: { group, port }, addr: 12, ident: 'A7', type: { base: 80 }, channel_index: channel ?? null },
    ...more,
  }) as DeviceRecord;

// Channel 0 shows in the full label but not in the short one or the title, which treat it as no
// channel. Relay channel 2 starts at character 65 + 3 = 68, hence DEF.
test.each([
  [device(1, 1, 3), 'EXT: W12.3', 'W12.3', 'A7: 3'],
  [device(1, 1, 0), 'EXT: W12.0', 'W12', 'A7'],
  [device(1, 1, 3, { cloud_type: 1633 }), 'EXT: W12.3', '3', 'A7'],
  [device(2, 11), 'LORA: L12', 'L12', 'A7'],
  [device(2, 3), 'RADIO: R12', 'R12', 'A7'],
  [device(0, 3, 4), 'D4', 'D4', undefined],
  [device(0, 6, 2), 'Relay DEF', '', undefined],
  [device(0, 6), 'Relay ', '', undefined],
  [device(0, 7, 2), 'SOUND', '', undefined],
  [device(0, 9), undefined, '', undefined],
  [device(3, 4, 1), undefined, 'T1', 'A7: 1'],
])('%#: %s, in short %s, with the identifier %s', (record, label, short, title) => {
  const shown = [deviceAddressLabel(record), deviceShortAddress(record), deviceIdentTitle(record)];
  expect(shown).toEqual([label, short, title]);
});
