import { family, text } from '../source';
import { nameControl } from '../shared/common';

const name = text('schedule.name', 'Расписание', 'Schedule');

export default family({
  group: 'programs',
  class: 'schedule',
  name: { singular: name, plural: text('schedule.plural', 'Расписания', 'Schedules') },
  types: [
    {
      code: '0x2003001',
      config: {
        name,
        icon: 'program-schedule',
        widget: { kind: 'program', active: [53] },
        switch: { onStatuses: [53], payloadKey: 'status', command: 23 },
        nameControl,
      },
      widgetPresets: [{ preset: 1, size: 1 }],
    },
  ],
});
