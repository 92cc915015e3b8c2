import { texts } from '../source';

/** Common labels of buttons and fields. */
export default [
  texts('global.', {
    cancel: ['Отмена', 'Cancel'],
    delete: ['Удалить', 'Delete'],
    settings: ['Настройки', 'Settings'],
    objectName: ['Название', 'Name'],
    objectMode: ['Режим', 'Mode'],
    objectState: ['Состояние', 'State'],
    objectConnection: ['Подключение', 'Connection'],
  }),
  texts('app.', {
    save: ['Сохранить', 'Save'],
    discardChanges: ['Отменить изменения', 'Discard changes'],
    close: ['Закрыть', 'Close'],
    retry: ['Повторить', 'Try again'],
    refresh: ['Обновить', 'Refresh'],
    rename: ['Переименовать', 'Rename'],
    copy: ['Копировать', 'Copy'],
    copied: ['Скопировано', 'Copied'],
    copyFailed: ['Не удалось скопировать', 'Could not copy'],
    download: ['Скачать', 'Download'],
    downloadFailed: ['Не удалось скачать', 'Could not download'],
    fileDeleteFailed: ['Не удалось удалить файл', 'Could not delete the file'],
    nothingFound: ['Ничего не найдено', 'Nothing found'],
    loadingData: ['Загрузка данных', 'Loading data'],
    selectAllItems: ['Выбрать всё', 'Select all'],
    type: ['Тип', 'Type'],
    clockNow: ['Сейчас', 'Now'],
    showPassword: ['Показать пароль', 'Show password'],
    hidePassword: ['Скрыть пароль', 'Hide password'],
    mapCoordinates: ['Координаты центра карты', 'Coordinates of the map centre'],
  }),
];
