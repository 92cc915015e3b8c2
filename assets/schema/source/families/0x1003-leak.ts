import { family, text } from '../source';
import { nameControl } from '../shared/common';

const name = text('leak.name', 'Датчик протечки', 'Leak sensor');

export default family({
  group: 'devices',
  class: 'leak',
  name: { singular: name, plural: text('leak.plural', 'Датчики протечки', 'Leak sensors') },
  types: [
    {
      code: '0x1003001',
      config: { name, icon: 'leak', widget: { kind: 'discrete', active: [8] }, nameControl },
      widgetPresets: [{ preset: 1, size: 1 }],
    },
  ],
});
