import { families } from '../shared/families';
import { nameControl, number, section, select, toggle } from '../shared/sections';
import { updateFirmware } from '../shared/service';
import { size } from '../shared/tiles';
import { units } from '../shared/units';
import { family, text, type TypeSource } from '../source';

const link = section(
  'connection',
  text('system.connection', 'Связь', 'Connection'),
  [
    select(
      'link-priority',
      'settings.link.priority',
      text('system.linkPriority', 'Канал связи с личным кабинетом', 'Channel to your account'),
      [
        [5, text('system.linkPriority5', 'Автоматически', 'Automatic')],
        [3, text('system.linkPriority3', 'GSM, затем Wi-Fi', 'GSM, then Wi-Fi')],
        [4, text('system.linkPriority4', 'Wi-Fi, затем GSM', 'Wi-Fi, then GSM')],
        [1, text('system.linkPriority1', 'Только GSM', 'GSM only')],
        [2, text('system.linkPriority2', 'Только Wi-Fi', 'Wi-Fi only')],
        [0, text('system.linkPriority0', 'Отключён', 'Off')],
      ],
      { confirm: 'link-priority' },
    ),
    {
      id: 'wifi',
      kind: 'action',
      action: 'connect-wifi',
      caption: text('system.wifi', 'Wi-Fi', 'Wi-Fi'),
      button: text('system.wifiConnect', 'Подключить к Wi-Fi', 'Connect to Wi-Fi'),
    },
  ],
  [
    {
      id: 'phone',
      kind: 'text',
      path: 'settings.network.gsm.phone',
      caption: text('settings.list.cellPhoneNumber', 'Телефон SIM-карты', 'Phone number of the SIM card'),
      allowed: '0-9+',
      maxLength: 16,
    },
    {
      id: 'balance-request',
      kind: 'text',
      path: 'settings.network.gsm.balance_request',
      caption: text('system.balanceRequest', 'USSD-запрос баланса', 'USSD code for the balance'),
      allowed: '0-9*#',
      maxLength: 16,
      balance: true,
    },
    {
      id: 'pin',
      kind: 'password',
      path: 'settings.network.gsm.pin',
      caption: text('system.pin', 'PIN-код SIM-карты', 'PIN of the SIM card'),
      allowed: '0-9',
      minLength: 4,
      maxLength: 8,
    },
  ],
  [
    toggle(
      'email-online',
      'settings.system_connection.online.email',
      text('system.emailOnline', 'Письмо, когда связь восстановится', 'E-mail when back online'),
    ),
    toggle(
      'email-offline',
      'settings.system_connection.offline.email',
      text('system.emailOffline', 'Письмо, когда связь пропадёт', 'E-mail when offline'),
    ),
  ],
);

const contacts = section('users', text('system.calls', 'Звонки и SMS', 'Calls and texts'), [
  {
    id: 'users',
    kind: 'contacts',
    path: 'settings.users',
    caption: text('system.contacts', 'Контакты', 'Contacts'),
    description: text(
      'system.contactsHint',
      'Контроллер звонит и пишет им сам',
      'The controller calls and texts them itself',
    ),
    channels: ['voice', 'sms', 'auto_report', 'security_program_state'],
  },
]);

const time = section('date-time', text('system.time', 'Дата и время', 'Date and time'), [
  {
    id: 'clock',
    kind: 'clock',
    path: 'settings.clock.time',
    caption: text('system.clock', 'Часы контроллера', "Controller's clock"),
  },
  toggle(
    'clock-sync',
    'settings.clock.sync',
    text('system.clockSync', 'Сверять с интернетом', 'Set the clock from the internet'),
  ),
  {
    id: 'place',
    kind: 'geolocation',
    latitudePath: 'settings.location.latitude',
    longitudePath: 'settings.location.longitude',
    caption: text('system.place', 'Место установки', 'Location'),
    description: text('system.placeHint', 'Например: 55.75, 37.62', 'For example: 55.75, 37.62'),
  },
]);

const portUses = [
  [0, text('system.portFree', 'Не используется', 'Not used')],
  [1, text('leak.name', 'Датчик протечки', 'Leak sensor')],
  [2, text('level.name', 'Датчик уровня', 'Level sensor')],
  [3, text('door.name', 'Датчик открытия', 'Door sensor')],
  [4, text('smoke.name', 'Датчик дыма', 'Smoke detector')],
  [5, text('gas.name', 'Датчик газа', 'Gas detector')],
  [6, text('motion.name', 'Датчик движения', 'Motion sensor')],
  [7, text('mains.name', 'Датчик питания 220 В', 'Mains power sensor')],
  [8, text('contact.name', 'Универсальный датчик', 'Universal contact sensor')],
  [9, text('pressure.name', 'Датчик давления', 'Pressure sensor')],
] as const;

const inputs = section(
  'ports-d1-d5',
  text('system.inputs', 'Входы Д1–Д5', 'Inputs Д1–Д5'),
  [1, 2, 3, 4, 5].map((port) =>
    select(
      `input-${port}`,
      `settings.ports.d${port}.type`,
      text(`system.input${port}`, `Вход Д${port}`, `Input Д${port}`),
      portUses,
    ),
  ),
);

const outputs = section('ports', text('system.outputs', 'Сигнал тревоги', 'Alarm signal'), [
  toggle('sound', 'settings.ports.sound', text('system.sound', 'Сирена', 'Siren')),
  toggle('light', 'settings.ports.light', text('system.light', 'Лампа', 'Lamp')),
]);

const standalone = section(
  'standalone-mode',
  text('system.standalone', 'Работа от аккумулятора', 'Running on battery'),
  [
    number(
      'standalone-hours',
      'settings.standalone.hours',
      text('system.standaloneHours', 'Выключиться через', 'Switch off after'),
      units.hour,
      [1, 72, 1],
      { fallback: 12 },
    ),
    toggle(
      'standalone-saving',
      'settings.standalone.saving',
      text('system.standaloneSaving', 'Беречь заряд', 'Save power'),
      {
        description: text(
          'system.standaloneSavingHint',
          'Контроллер реже выходит на связь',
          'The controller goes online less often',
        ),
      },
    ),
  ],
);

const service = [
  {
    id: 'add-device',
    caption: text('system.addDevice', 'Добавить устройство', 'Add a device'),
    buttonName: text('service.add', 'Добавить', 'Add'),
  },
  updateFirmware,
  {
    id: 'update-system',
    caption: text('system.update', 'Обновить контроллер и устройства', 'Update the controller and its devices'),
    description: text('system.updateHint', 'Контроллер и все его устройства', 'The controller and all its devices'),
    buttonName: text('service.update', 'Обновить', 'Update'),
    command: { number: 49 },
  },
  {
    id: 'reboot',
    caption: text('system.reboot', 'Перезапустить', 'Restart'),
    description: text(
      'system.rebootHint',
      'Связь пропадёт на минуту-две',
      'The connection will be lost for a minute or two',
    ),
    buttonName: text('system.reboot', 'Перезапустить', 'Restart'),
    command: { number: 39 },
  },
  {
    id: 'delete-device',
    caption: text('system.delete', 'Удалить контроллер', 'Delete the controller'),
    description: text(
      'system.deleteHint',
      'Контроллер исчезнет из аккаунта вместе с устройствами и программами.',
      'The controller will be removed from your account with its devices and programs.',
    ),
    buttonName: text('service.deleteDevice', 'Удалить', 'Delete'),
    danger: true,
  },
];

const settings = [link, contacts, time, inputs, outputs, standalone];

/** Type codes of the programmes that a controller line supports, from the model of each family. */
const programs = (models: Partial<Record<keyof typeof families, number>>) =>
  Object.entries(models).map(([name, model]) => families[name as keyof typeof families] + model);

const simplePrograms = (model: number) => ({
  notification: model,
  security: model,
  schedule: model,
  reaction: model,
  heating: model,
});
const circuits = (model: number) => ({ multiHeating: model, boilerCircuit: model, dhwCircuit: model });

const newestPrograms = programs({ ...simplePrograms(1), ...circuits(1), mixingCircuit: 1, directCircuit: 1 });
const vudezPrograms = programs({ notification: 6, reaction: 6, ...circuits(3) });
const varnoPrograms = programs({ notification: 7, schedule: 6, reaction: 7, ...circuits(4), directCircuit: 3 });

const controllerLine = (
  model: string,
  name: string,
  supportedPrograms: readonly number[],
  more: Partial<TypeSource> = {},
): TypeSource => ({
  model,
  variant: text(name, name, name),
  icon: `monitoring-system-${name.toLowerCase().replace('.', '-')}`,
  config: { programs: supportedPrograms },
  ...more,
});

export default family({
  code: 0x1001,
  class: 'system',
  name: {
    singular: text('system.name', 'Контроллер', 'Controller'),
    plural: text('system.plural', 'Контроллеры', 'Controllers'),
  },
  icon: 'system',
  config: {
    widget: { kind: 'system' },
    indicators: ['wifi', 'gsm', 'cloud'],
    info: ['lastRequest'],
    metrics: [
      {
        path: 'network.gsm.last_message',
        caption: text('app.smsReply', 'Последнее сообщение', 'Last message'),
        text: true,
        hideOnNull: true,
      },
    ],
    nameControl,
    tree: true,
    backups: {},
    settings,
    sectionTabs: [
      {
        id: 'ports',
        caption: text('system.ports', 'Порты', 'Ports'),
        icon: 'ports',
        sections: ['ports-d1-d5', 'ports'],
      },
    ],
    service,
  },
  presets: [
    { preset: 1, size: size.small },
    { preset: 3, size: size.small },
    { preset: 4, size: size.wide },
    { preset: 5, size: size.wide },
    { preset: 2, size: size.large },
  ],
  types: [
    { model: '001' },
    controllerLine('002', '3.0', programs(simplePrograms(2))),
    controllerLine('003', '3.1', programs(simplePrograms(3))),
    controllerLine('004', '3.2', programs(simplePrograms(4))),
    controllerLine(
      '005',
      '3.3',
      programs({ ...simplePrograms(5), ...circuits(2), mixingCircuit: 2, directCircuit: 2 }),
    ),
    controllerLine('006', '4.0', newestPrograms, { lines: '00C' }),
    controllerLine('007', 'Vudez', []),
    controllerLine('008', 'Varno', []),
    controllerLine('009', 'Vudez', vudezPrograms),
    controllerLine('00A', 'Varno', varnoPrograms),
  ],
});
