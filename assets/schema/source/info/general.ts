import { text } from '../source';

const row = (caption: ReturnType<typeof text>, more: Record<string, unknown>) => ({ caption: [caption], ...more });

const generalInformation = {
  id: 'general',
  title: text('controllers.object.generalInformation', 'Общая информация', 'General information'),
  rows: [
    row(text('app.type', 'Тип', 'Type'), { format: 'type' }),
    row(text('info.system', 'Контроллер', 'Controller'), { format: 'system' }),
    row(text('global.objectConnection', 'Подключение', 'Connection'), { format: 'connection' }),
    row(text('info.serialNumber', 'Серийный номер', 'Serial number'), { path: 'serial_number', format: 'serial' }),
    row(text('controllers.object.softwareVersion', 'Версия ПО', 'Software version'), {
      path: 'versions.main.software',
    }),
  ],
};

const battery = {
  id: 'power',
  title: text('info.power', 'Питание', 'Power'),
  rows: [
    row(text('overview.batteryLevel', 'Заряд батареи', 'Battery level'), {
      path: 'power.batteries.1.level',
      format: 'amount',
      unit: text('info.ofFourBars', 'из 4', 'of 4'),
      when: 'number',
    }),
  ],
};

/** Sections of the data that only other pages show, or none. */
const shownElsewhere =
  'access links settings dashboard customization store parent_id id type name hidden favorite blocked ' +
  'used_in_program connection network power state system_id order otc';

/** The cards of all objects, and the differences for devices and programmes. */
export default {
  '*': { cards: [generalInformation], skip: shownElsewhere.split(' '), copy: ['serial_number'] },
  devices: { cards: [battery] },
  programs: { cards: [{ id: 'power', remove: true }] },
};
