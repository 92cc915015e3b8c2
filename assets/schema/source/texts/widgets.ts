import { texts } from '../source';

export default [
  texts('overview.phase', { A: ['Фаза A', 'Phase A'], B: ['Фаза B', 'Phase B'], C: ['Фаза C', 'Phase C'] }),
  texts('controllers.widgets.system.', {
    connectedSmall: ['На связи', 'Online'],
    connectedMedium: ['Система на связи', 'System is online'],
    noConnection: ['Нет связи', 'Offline'],
  }),
  texts('controllers.widgets.circuit.', { actual: ['Сейчас', 'Now'], target: ['Цель', 'Target'] }),
  texts('controllers.widgets.circuit.modes.short.', {
    off: ['Выкл', 'Off'],
    economy: ['Эконом', 'Eco'],
    standard: ['Стандарт', 'Standard'],
    comfort: ['Комфорт', 'Comfort'],
    summer: ['Лето', 'Summer'],
    onRequest: ['По запросу', 'On request'],
    onRequestTiny: ['Запрос', 'Request'],
    schedule: ['Расписание', 'Schedule'],
  }),
  texts('controllers.widgets.circuit.modes.letter.', {
    economy: ['Э', 'E'],
    standard: ['С', 'S'],
    comfort: ['К', 'C'],
    schedule: ['Р', 'P'],
  }),
  texts('controllers.object.gsmState', {
    0: ['На связи', 'Connected'],
    1: ['Нет SIM-карты', 'No SIM card'],
    2: ['Поиск сети', 'Searching for a network'],
    3: ['Регистрация отклонена', 'Registration refused'],
    4: ['Роуминг', 'Roaming'],
    5: ['Модем выключен', 'Modem is off'],
    6: ['Ошибка модема', 'Modem error'],
    7: ['Нужен PIN-код', 'PIN required'],
  }),
  texts('controllers.object.wifiState', {
    1: ['Подключён', 'Connected'],
    2: ['Подключение', 'Connecting'],
    3: ['Сеть не найдена', 'Network not found'],
    4: ['Неверный пароль', 'Wrong password'],
    5: ['Нет интернета', 'No internet'],
    6: ['Выключен', 'Off'],
    7: ['Не настроен', 'Not set up'],
  }),
];
