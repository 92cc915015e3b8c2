import { family, text } from '../source';
import { general, nameControl, section } from '../shared/common';

export default family({
  group: 'devices',
  class: 'system',
  name: {
    singular: text('system.name', 'Контроллер', 'Controller'),
    plural: text('system.plural', 'Контроллеры', 'Controllers'),
  },
  types: [
    {
      code: '0x1001006',
      config: {
        name: text('system.name', 'Контроллер', 'Controller'),
        variant: '4.0',
        icon: 'system-4-0',
        widget: { kind: 'system' },
        nameControl,
        settings: [
          section('connection', general, [
            {
              id: 'link-priority',
              kind: 'select',
              path: 'settings.link.priority',
              caption: text('system.linkPriority', 'Канал связи с личным кабинетом', 'Channel to your account'),
              confirm: 'link-priority',
              options: [
                { value: 5, label: text('system.linkPriority5', 'Автоматически', 'Automatic') },
                { value: 3, label: text('system.linkPriority3', 'GSM, затем Wi-Fi', 'GSM, then Wi-Fi') },
                { value: 4, label: text('system.linkPriority4', 'Wi-Fi, затем GSM', 'Wi-Fi, then GSM') },
                { value: 1, label: text('system.linkPriority1', 'Только GSM', 'GSM only') },
                { value: 2, label: text('system.linkPriority2', 'Только Wi-Fi', 'Wi-Fi only') },
                { value: 0, label: text('system.linkPriority0', 'Отключена', 'Off') },
              ],
            },
          ]),
        ],
      },
      widgetPresets: [{ preset: 1, size: 1 }],
    },
  ],
});
