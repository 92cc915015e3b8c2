import { lora, radio, rs485 } from '../shared/connections';
import { valueSensor } from '../shared/sensors';
import { units } from '../shared/units';
import { family, text, type TypeSource } from '../source';

const purposes = [
  { name: text('temperature.room', 'Температура в помещении', 'Room temperature') },
  { name: text('temperature.outside', 'Температура на улице', 'Outdoor temperature') },
  { name: text('temperature.coolant', 'Температура теплоносителя', 'Coolant temperature') },
  { name: text('temperature.dhw', 'Температура горячей воды', 'Hot water temperature') },
  { name: text('temperature.floor', 'Температура пола', 'Floor temperature') },
  { name: text('temperature.name', 'Датчик температуры', 'Temperature sensor') },
];

const connections = [
  { config: {} },
  { variant: radio, config: { indicators: ['battery'] } },
  { variant: rs485, config: {} },
  { variant: lora, config: { indicators: ['battery', 'lora'] } },
];

/** Models grouped by connection, with one for each purpose. The last three were added later. */
const models = [...Array.from({ length: 21 }, (_, index) => index + 1), 0x28, 0x29, 0x2a];
const olderLines: Record<number, string> = { 0: '016-01B', 6: '01C-021', 12: '022-027' };
const modelCode = (code: number) => code.toString(16).toUpperCase().padStart(3, '0');

const types = models.map((model, index): TypeSource => {
  const { variant, config } = connections[Math.floor(index / purposes.length)]!;
  const newerLine = index < 22 ? [modelCode(0x2b + index)] : [];
  return {
    model: modelCode(model),
    variant,
    config: { ...purposes[index % purposes.length]!, ...config },
    lines: [olderLines[index], ...newerLine].filter(Boolean).join(' '),
  };
});

export default family(
  valueSensor(
    {
      code: 0x100c,
      class: 'temperature',
      name: {
        singular: text('temperature.name', 'Датчик температуры', 'Temperature sensor'),
        plural: text('temperature.plural', 'Датчики температуры', 'Temperature sensors'),
      },
      icon: 'temperature-sensor',
      types,
    },
    {
      caption: text('temperature.value', 'Температура', 'Temperature'),
      unit: units.celsius,
      precision: 1,
      limits: [-50, 125, 0.5],
    },
  ),
);
