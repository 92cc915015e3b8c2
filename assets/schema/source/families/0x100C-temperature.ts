import { family, text } from '../source';
import { alarmRange, celsius, general, nameControl, section } from '../shared/common';

const name = text('temperature.name', 'Датчик температуры', 'Temperature sensor');

export default family({
  group: 'devices',
  class: 'temperature',
  name: { singular: name, plural: text('temperature.plural', 'Датчики температуры', 'Temperature sensors') },
  types: ['0x100C001', '0x100C002', '0x100C003'].map((code) => ({
    code,
    config: {
      name,
      icon: 'temperature',
      value: { unit: celsius, precision: 1 },
      statusesWithValue: [7, 8],
      widget: { kind: 'analog', unit: celsius },
      nameControl,
      settings: [section('notifications', general, [alarmRange(celsius, -50, 125, 0.5, 1)])],
    },
    widgetPresets: [{ preset: 1, size: 1 }],
  })),
});
