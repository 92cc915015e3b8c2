import { family, text } from '../source';
import { nameControl } from '../shared/common';
import { onOff, relaySettings } from '../shared/relay';

const name = text('socket.name', 'Розетка', 'Socket');

export default family({
  group: 'devices',
  class: 'socket',
  name: { singular: name, plural: text('socket.plural', 'Розетки', 'Sockets') },
  types: [
    {
      code: '0x1016001',
      config: {
        name,
        icon: 'socket',
        widget: { kind: 'relay', active: [5] },
        switch: onOff(5),
        nameControl,
        settings: relaySettings,
      },
      widgetPresets: [{ preset: 1, size: 1 }],
    },
  ],
});
