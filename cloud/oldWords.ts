import { isJsonMap, type JsonMap } from '../src/core/json/json';

/** Russian translations of the old cabinet's own texts. Names given by users, also those of a sensor's states, stay. */
const russian: Readonly<Record<string, string>> = {
  '2 hours 30 minutes ago': '2 часа 30 минут назад',
  '40 seconds ago': '40 секунд назад',
  'Above the limit': 'Выше порога',
  Alarm: 'Тревога',
  Antilegionella: 'Антилегионелла',
  Armed: 'На охране',
  'Below the limit': 'Ниже порога',
  'Boiler error': 'Ошибка котла',
  Disabled: 'Выключена',
  Disarmed: 'Снята с охраны',
  Enabled: 'Включена',
  Error: 'Ошибка',
  Heating: 'Нагрев',
  'In the cascade': 'В каскаде',
  'Keeps the temperature': 'Поддержание температуры',
  'Manual mode': 'Ручной режим',
  'No connection': 'Нет связи',
  Normal: 'Норма',
  Off: 'Выключено',
  On: 'Включено',
  Online: 'На связи',
  Ready: 'Готов',
  Running: 'Работает',
  'Summer mode': 'Летний режим',
  Waiting: 'Ожидание',
  'Waits for a request': 'Ждёт запроса тепла',
  Watching: 'Следит за датчиками',
};

/** Translates the texts of a record into Russian, in place. */
export function translateToRussian(record: JsonMap) {
  for (const map of [record, record.lk].filter(isJsonMap))
    for (const name of ['state_name', 'cascade_state_name', 'system_connection_delta'])
      map[name] &&= russian[String(map[name])] ?? map[name];
}
