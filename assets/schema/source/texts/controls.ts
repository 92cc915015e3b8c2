import { texts } from '../source';

/** Texts of the editors for an object's settings. */
export default [
  texts('app.', {
    metricTarget: ['цель {value}', 'target {value}'],
    setpointUp: ['Теплее', 'Warmer'],
    setpointDown: ['Прохладнее', 'Cooler'],
    setpointShiftHint: [
      'Температура сдвинута от заданной для режима. Со сменой режима сдвиг пропадёт.',
      'The temperature is shifted from that of the mode. The shift ends when the mode changes.',
    ],
    setpointShiftBefore: ['Сдвиг', 'Shifted by'],
    setpointShiftAfter: ['от режима', 'from the mode'],
    setpointStepTenthHint: ['Точная настройка: 21,1 — 21,2 — 21,3', 'Fine steps: 21.1, 21.2, 21.3'],
    setpointStepHalfHint: ['По половине градуса: 21 — 21,5 — 22', 'Half a degree: 21, 21.5, 22'],
    setpointStepWholeHint: ['По градусу: 21 — 22 — 23', 'A whole degree: 21, 22, 23'],
    setpointTargetLine: ['Регулируется {target}', 'Regulated: {target}'],
    otcCustomShared: ['Своя кривая одна на все контуры', 'All circuits share one own curve'],
    objectMissing: ['Объект не найден', 'Object not found'],
    objectMissingHint: ['Возможно, его удалили', 'It may have been deleted'],
    balanceRefresh: ['Запросить баланс', 'Request the balance'],
    boilerAllBrands: ['Все марки', 'All brands'],
    boilerAllModels: ['Все модели', 'All models'],
    linkPriorityTitle: ['Сменить канал связи?', 'Change the channel?'],
    linkPriorityApply: ['Сменить', 'Change'],
    linkPriorityRisk: [
      'Останется только {channel}. Пропадёт он — пропадёт и связь с системой.',
      'Only {channel} remains. If it fails, the system is out of reach.',
    ],
    linkPriorityLost: ['Связь с системой пропадёт.', 'The system will be out of reach.'],
    linkPriorityDown: ['{channel} сейчас не работает', '{channel} is not working now'],
    pinUnlock: ['Код доступа', 'Access code'],
    wifiConnectedToast: ['Контроллер подключён к {ssid}', 'The controller is connected to {ssid}'],
    wifiWrongPassword: ['неверный пароль', 'wrong password'],
    wifiFailed: ['Не удалось подключиться к {ssid}', 'Could not connect to {ssid}'],
    wifiNoResult: ['контроллер не ответил', 'the controller did not answer'],
    wifiOtherNetwork: ['Другая сеть', 'Another network'],
    wifiOtherNetworkTitle: ['Другая сеть', 'Another network'],
  }),
  // By the code that a circuit reports: the medium of its target temperature, and the source of that temperature.
  texts('app.setpointTarget', {
    1: ['воздух в помещении', 'the room air'],
    2: ['теплоноситель', 'the coolant'],
    3: ['пол', 'the floor'],
    4: ['горячая вода', 'the hot water'],
  }),
  texts('app.setpointDescription', {
    1: ['Температура режима', 'Temperature of the mode'],
    2: ['Временно изменена вручную', 'Changed by hand for now'],
    3: ['По кривой отопления', 'From the heating curve'],
    4: ['По запросу тепла', 'By a heat request'],
    5: ['Защита от замерзания', 'Frost protection'],
    6: ['Защита от легионелл', 'Legionella protection'],
  }),
  texts('settings.list.', {
    boilerBrand: ['Марка', 'Brand'],
    boilerModel: ['Модель', 'Model'],
    boilerProtocol: ['Протокол', 'Protocol'],
    boilerBrandModelUnavailable: [
      'Для этого адаптера нет списка котлов',
      'There is no list of boilers for this adapter',
    ],
    boilerProtocolChange: ['Сменить протокол?', 'Change the protocol?'],
    boilerProtocolChangeText: [
      'Адаптер перейдёт на протокол {protocol} и перезапустится.',
      'The adapter will switch to the protocol {protocol} and restart.',
    ],
    boilerProtocolChangeConfirm: ['Сменить', 'Change'],
    notificationsOnEmail: ['Оповещения на почту', 'Notifications by e-mail'],
    notificationOnline: ['Контроллер на связи', 'Controller is online'],
    notificationOffline: ['Контроллер не на связи', 'Controller is offline'],
  }),
  texts('modules.wifi.', {
    connectionWizard: ['Подключение к Wi-Fi', 'Connect to Wi-Fi'],
    searchingForNetworks: ['Поиск сетей', 'Looking for networks'],
  }),
];
