import { family, text } from '../source';
import { nameControl } from '../shared/common';
import { onOff, relaySettings } from '../shared/relay';

const name = text('relay.name', 'Реле', 'Relay');

export default family({
  group: 'devices',
  class: 'relay',
  name: { singular: name, plural: text('relay.plural', 'Реле', 'Relays') },
  types: [
    {
      code: '0x1014001',
      config: {
        name,
        icon: 'relay',
        widget: { kind: 'relay', active: [5] },
        switch: onOff(5),
        nameControl,
        settings: relaySettings,
      },
      widgetPresets: [{ preset: 1, size: 1 }],
    },
  ],
});
