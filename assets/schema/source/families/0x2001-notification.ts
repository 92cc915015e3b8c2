import { program } from '../shared/programs';
import { general, section } from '../shared/sections';
import { size } from '../shared/tiles';
import { family, text } from '../source';

export default family({
  code: 0x2001,
  class: 'notification',
  name: {
    singular: text('notification.name', 'Оповещения', 'Notifications'),
    plural: text('notification.plural', 'Программы оповещений', 'Notification programs'),
  },
  icon: 'program-notification',
  config: {
    ...program(),
    graph: undefined,
    sensorsGraph: { path: 'settings.sensors', own: false },
    settings: [
      section('general', general, [
        {
          id: 'sensors',
          kind: 'objects',
          path: 'settings.sensors',
          caption: text('notification.sensors', 'Датчики', 'Sensors'),
          description: text(
            'notification.sensorsHint',
            'Об их тревогах придёт оповещение',
            'You are notified of their alarms',
          ),
          limit: 32,
        },
      ]),
    ],
  },
  presets: [{ preset: 1, size: size.small }],
  types: [{ model: '001', lines: '002-005', generations: { Vudez: '006', Rurid: '007' } }],
});
