import { switchedDevices } from '../shared/families';
import { program } from '../shared/programs';
import { general, section } from '../shared/sections';
import { stateTiles } from '../shared/tiles';
import { family, text } from '../source';

export default family({
  code: 0x2003,
  class: 'schedule',
  name: {
    singular: text('schedule.name', 'Расписание', 'Schedule'),
    plural: text('schedule.plural', 'Расписания', 'Schedules'),
  },
  icon: 'program-schedule',
  config: {
    ...program(),
    settings: [
      section('general', general, [
        {
          id: 'devices',
          kind: 'objects',
          path: 'settings.devices',
          caption: text('schedule.devices', 'Чем управлять', 'What it switches'),
          limit: 16,
          types: switchedDevices,
        },
        {
          id: 'schedule',
          kind: 'schedule',
          path: 'settings.schedule',
          caption: text('schedule.week', 'Расписание на неделю', 'Weekly schedule'),
          slotsPerDay: 24,
          options: [
            { value: 1, label: text('states.relayEnabled', 'Включено', 'On'), color: '#10A37F' },
            { value: 0, label: text('states.relayDisabled', 'Выключено', 'Off'), color: '#B8B8B8' },
          ],
        },
      ]),
    ],
  },
  presets: stateTiles,
  types: [{ model: '001', lines: '002-005', generations: { Rurid: '006' } }],
});
