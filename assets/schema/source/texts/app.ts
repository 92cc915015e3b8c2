import { texts } from '../source';

export default [
  texts('app.', {
    emptyHiddenDevices: ['Нет скрытых устройств', 'No hidden devices'],
    emptyHiddenPrograms: ['Нет скрытых программ', 'No hidden programs'],
    emptyHiddenHint: ['Скрыть объект можно в его меню', 'An object can be hidden from its menu'],
    emptyFavorite: ['Нет избранного', 'No favourites'],
    emptyFavoriteHint: ['Отметьте объект звёздочкой, и он появится здесь', 'Star an object and it appears here'],
    emptyAttention: ['Всё в порядке', 'All is well'],
    emptyAttentionDevices: ['Все устройства в порядке', 'All devices are fine'],
    emptyAttentionPrograms: ['Все программы в порядке', 'All programs are fine'],
    modeOwn: ['Своя', 'Own'],
    widgetOwnCaption: ['Своя температура', 'Own temperature'],
    setpointShiftHint: ['Сдвиг от температуры режима', 'Shift from the temperature of the mode'],
    setpointShiftBefore: ['Было', 'Before'],
    setpointShiftAfter: ['Станет', 'After'],
    boilerNoErrors: ['Ошибок нет', 'No errors'],
  }),
  texts('app.stateGroup_', {
    problem: ['Неполадки', 'Problems'],
    offline: ['Нет связи', 'Offline'],
    working: ['В работе', 'Working'],
    idle: ['Ожидание', 'Idle'],
    transition: ['Переходные', 'In transition'],
  }),
];
