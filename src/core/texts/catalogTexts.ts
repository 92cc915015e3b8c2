import { isJsonMap, type Json } from '../json/json';
import { shownLanguage } from './language';

/** The texts of a catalog: key to language to text. */
export type CatalogTexts = ReadonlyMap<string, Readonly<Record<string, Json>>>;

/** The key of a text, or a map with a key and texts of its own: {key, ru, en}. */
export type Label = Json | undefined;

let runningTexts: CatalogTexts = new Map();

/** Sets the texts of the running catalog. Only `runCatalog` calls it. */
export function setCatalogTexts(texts: CatalogTexts): void {
  runningTexts = texts;
}

/** The text of the running catalog in the language shown, with each "{name}" replaced by its value. */
export function catalogText(key: string, values?: Record<string, unknown>): string {
  let text = lookUpText(runningTexts, key);
  if (text === key) text = builtInText(key) ?? key;
  if (!values) return text;
  for (const [name, value] of Object.entries(values)) text = text.replaceAll(`{${name}}`, () => String(value));
  return text;
}

/** Whether the running catalog has the text in both languages. */
export function hasCatalogText(key: string): boolean {
  const entry = runningTexts.get(key);
  return typeof entry?.ru === 'string' && typeof entry.en === 'string';
}

/** The text of a label that is a key or carries both languages. */
export function labelText(label: Label, text: (key: string) => string = catalogText): string {
  if (typeof label === 'string') return text(label);
  if (!isJsonMap(label)) return '';
  const key = String(label.key ?? '');
  const keyText = text(key);
  return keyText === key ? String(label[shownLanguage()] ?? label.ru ?? key) : keyText;
}

/** The text of one catalog in the language shown, otherwise in Russian, otherwise the key. */
export function lookUpText(texts: CatalogTexts, key: string): string {
  const entry = texts.get(key);
  if (!entry) return key;
  const text = entry[shownLanguage()];
  return typeof text === 'string' ? text : String(text ?? entry.ru ?? key);
}

function builtInText(key: string): string | undefined {
  const texts = Object.hasOwn(builtInTexts, key) ? builtInTexts[key] : undefined;
  return texts?.[shownLanguage() === 'en' ? 1 : 0];
}

/** Texts that a downloaded catalog may lack: Russian, English. */
const builtInTexts: Record<string, readonly [string, string]> = {
  'app.linkPriorityMode0': [
    'Система перестанет выходить на связь с ЛК: не будет ни данных, ни управления, ни оповещений через ЛК.',
    'The system will stop connecting to your account: no data, control or notifications through your account.',
  ],
  'app.linkPriorityMode1': [
    'Система будет выходить на связь с ЛК только через GSM.',
    'The system will connect to your account only via GSM.',
  ],
  'app.linkPriorityMode2': [
    'Система будет выходить на связь с ЛК только через Wi-Fi.',
    'The system will connect to your account only via Wi-Fi.',
  ],
  'app.linkPriorityMode3': [
    'Система будет выходить на связь с ЛК через GSM, а если он недоступен, через Wi-Fi.',
    'The system will connect to your account via GSM, or via Wi-Fi when GSM is unavailable.',
  ],
  'app.linkPriorityMode4': [
    'Система будет выходить на связь с ЛК через Wi-Fi, а если он недоступен, через GSM.',
    'The system will connect to your account via Wi-Fi, or via GSM when Wi-Fi is unavailable.',
  ],
  'app.linkPriorityMode5': [
    'Канал связи с ЛК система будет выбирать сама.',
    'The system will choose the channel to your account itself.',
  ],
  'app.linkPriorityAcknowledge': [
    'Понимаю, что система может остаться без связи с ЛК',
    'I understand that the system may lose its connection with my account',
  ],
  'app.linkPriorityAcknowledgeOff': [
    'Понимаю, что система останется без связи с ЛК',
    'I understand that the system will lose its connection with my account',
  ],
  'app.clockNow': ['Сейчас', 'Now'],
  'app.showPassword': ['Показать пароль', 'Show password'],
  'app.hidePassword': ['Скрыть пароль', 'Hide password'],
  'app.openProgram': ['Открыть программу', 'Open program'],
  'app.openDevice': ['Открыть устройство', 'Open device'],
  'app.inversionRelayOff': [
    'Инверсия: реле отключено — {device} работает',
    'Inversion: relay is off — {device} is running',
  ],
  'app.inversionRelayOn': [
    'Инверсия: реле включено — {device} не работает',
    'Inversion: relay is on — {device} is not running',
  ],
  'app.inversionBoiler': ['котёл', 'boiler'],
  'app.inversionPump': ['насос', 'pump'],
};
