import { stateSensor } from '../shared/sensors';
import { family, text } from '../source';

export default family(
  stateSensor(
    {
      code: 0x1011,
      class: 'loraAdapter',
      name: {
        singular: text('loraAdapter.name', 'Адаптер LoRa', 'LoRa adapter'),
        plural: text('loraAdapter.plural', 'Адаптеры LoRa', 'LoRa adapters'),
      },
      icon: 'lora-adapter',
      config: { children: true, tree: true },
      types: [{ model: '001', lines: '002-006' }],
    },
    [],
  ),
);
