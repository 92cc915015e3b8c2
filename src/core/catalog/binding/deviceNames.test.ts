import { expect, test } from 'vitest';
import { CloudObject } from '../../objects/cloudObject';
import { deviceNames } from './deviceNames';

test('devices with equal names show where they are connected', () => {
  const device = (id: number, name: string) =>
    new CloudObject({ id, name, connection: { port: 10, address: id, channel: 0 } });
  const names = deviceNames([device(3, 'Leak'), device(4, 'Door'), device(5, 'Leak')]);
  expect([...names]).toEqual([
    [3, 'Leak R3'],
    [4, 'Door'],
    [5, 'Leak R5'],
  ]);
});
