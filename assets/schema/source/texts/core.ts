import { texts } from '../source';

/** Results of commands, and reasons why a setting can't be changed. */
export default [
  texts('app.', {
    commandTimeout: ['Устройство не ответило вовремя', 'The device did not answer in time'],
    commandWrongPassword: ['Неверный пароль', 'Wrong password'],
    commandNotFound: ['Объект не найден', 'Object not found'],
    commandDiscarded: ['Команда отменена', 'The command was discarded'],
    commandSystemOffline: ['Система не на связи', 'The system is offline'],
    commandSynchronizing: ['Система синхронизируется', 'The system is synchronizing'],
    commandNotRegistered: ['Система не зарегистрирована', 'The system is not registered'],
    commandFail: ['Команда не выполнена', 'The command failed'],
    commandNeedBattery: ['Нужен заряженный аккумулятор', 'A charged battery is needed'],
    commandBusy: ['Устройство занято, попробуйте позже', 'The device is busy, try again later'],
    commandRejected: ['Команда отклонена', 'The command was refused'],
    commandCode: ['код {code}', 'code {code}'],
    commandNoResult: [
      'Результат не пришёл. Прежде чем пробовать снова, посмотрите в списке: возможно, всё уже создано.',
      'The result did not arrive. Look at the list before you try again: it may be there already.',
    ],
    lockedByProgram: ['Управляет программа', 'Controlled by a program'],
    lockedByBypass: ['Включён байпас', 'Bypass is on'],
    systemSyncing: [
      'Система синхронизируется. Изменить настройки можно будет чуть позже.',
      'The system is synchronizing. Settings can be changed a little later.',
    ],
    today: ['Сегодня', 'Today'],
    yesterday: ['Вчера', 'Yesterday'],
    justNow: ['Только что', 'Just now'],
    uptimeSince: ['с {when}', 'since {when}'],
    lastSession: ['Последний сеанс: {when}', 'Last session: {when}'],
    keyMaster: ['Мастер-ключ', 'Master key'],
    keyUser: ['Ключ пользователя', 'User key'],
    gsmBalance: ['Баланс', 'Balance'],
    operator: ['Оператор', 'Operator'],
  }),
  texts('global.', { wifi: ['Wi-Fi', 'Wi-Fi'], gsm: ['GSM', 'GSM'] }),
  // The state of a controller's radio links. Wi-Fi shares the text of 0 with GSM.
  texts('controllers.object.gsmState', {
    0: ['На связи', 'Connected'],
    1: ['Нет сети', 'No network'],
    2: ['Нет SIM-карты', 'No SIM card'],
    3: ['Нужен PIN-код', 'PIN required'],
    4: ['Поиск сети', 'Searching for a network'],
    5: ['Сеть отклонила SIM-карту', 'The network refused the SIM card'],
    6: ['Выключен', 'Off'],
    7: ['В роуминге', 'Roaming'],
  }),
  texts('controllers.object.wifiState', {
    1: ['Сеть не найдена', 'Network not found'],
    2: ['Неверный пароль', 'Wrong password'],
    3: ['Подключение', 'Connecting'],
    4: ['Слабый сигнал', 'Weak signal'],
    5: ['Не настроен', 'Not set up'],
    6: ['Нет интернета', 'No internet'],
    7: ['Выключен', 'Off'],
  }),
];
