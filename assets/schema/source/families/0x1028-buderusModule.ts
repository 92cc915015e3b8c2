import { buderusModule } from '../shared/buderus';
import { family, text } from '../source';

const name = (key: string, ru: string, en: string) => text(`buderusModule.${key}`, ru, en);
const flag = (path: string, caption: ReturnType<typeof text>) => ({ path: `dashboard.${path}`, caption });

const manualMode = { manualModePath: 'dashboard.mode.manual' };

const kinds = [
  ['001', name('adapter', 'Адаптер Buderus', 'Buderus adapter'), buderusModule(['outside', 'supply'])],
  [
    '002',
    name('boiler', 'Котёл Buderus', 'Buderus boiler'),
    buderusModule(['supply'], {
      errorFlags: [
        flag('errors.burner', name('errorBurner', 'Неисправна горелка', 'Burner fault')),
        flag('errors.sensor', name('errorSensor', 'Неисправен датчик котла', 'Boiler sensor fault')),
      ],
    }),
  ],
  [
    '003',
    name('dhw', 'Горячая вода Buderus', 'Buderus hot water'),
    buderusModule(['dhw'], {
      errorFlags: [
        flag('errors.sensor', name('errorDhwSensor', 'Неисправен датчик горячей воды', 'Hot water sensor fault')),
      ],
    }),
  ],
  ['004', name('fm458', 'Модуль FM458', 'FM458 module'), buderusModule(['supply', 'return'])],
  [
    '005',
    name('circuit', 'Контур Buderus', 'Buderus circuit'),
    buderusModule(['supply', 'room'], {
      ...manualMode,
      errorFlags: [
        flag('errors.supply_sensor', name('errorSupply', 'Неисправен датчик подачи', 'Supply sensor fault')),
      ],
    }),
  ],
  ['006', name('fm447', 'Модуль FM447', 'FM447 module'), buderusModule(['supply', 'return'])],
] as const;

export default family({
  code: 0x1028,
  class: 'buderusModule',
  name: {
    singular: name('name', 'Модуль Buderus', 'Buderus module'),
    plural: name('plural', 'Модули Buderus', 'Buderus modules'),
  },
  icon: 'interface-adapters',
  config: {},
  types: kinds.map(([model, title, { config, presets }]) => ({ model, config: { name: title, ...config }, presets })),
});
