import type { Home } from '../home';

/** Two controllers that the cloud has moved from the old cabinet, with their devices. */
const controllers: readonly [id: number, name: string, devices: [type: number, name: string][]][] = [
  [
    29_100,
    'House & sauna',
    [
      [0x100c001, 'Sauna'],
      [0x100c003, 'Porch'],
      [0x1003001, 'Leak in the shower'],
      [0x1014001, 'Stove'],
    ],
  ],
  [
    29_200,
    'Summer house',
    [
      [0x100c001, 'Kitchen'],
      [0x1005002, 'Cellar door'],
    ],
  ],
];

export function mila(home: Home) {
  for (const [id, name, devices] of controllers) {
    home.put(id, 0x1001006, name, id, { serial_number: `QC40-0${id}`, connection: { port: 12, address: 1 } });
    home.fromOldCabinet.add(id);
    devices.forEach(([type, deviceName], at) => home.put(id + 1 + at, type, deviceName, id));
  }
}
