import { observable, runInAction } from 'mobx';
import english from '../../../assets/translations/en-US.json?url';
import russian from '../../../assets/translations/ru-RU.json?url';
import { logLine } from '../log/logLine';
import { Turns } from '../turns';
import { type Language, setShownLanguage, shownLanguage } from './language';

type Texts = Readonly<Record<string, string>>;

const files = { ru: russian, en: english };
const shownTexts = observable.box<Texts>({}, { deep: false });
const loads = new Turns();
const missingKeys = new Set<string>();

/** Loads the texts of a language and shows them. Only `app/appearance` calls it. */
export async function loadTexts(language: Language, readAsset: (url: string) => Promise<string>): Promise<void> {
  const turn = loads.next();
  const text = await readAsset(files[language]);
  if (!turn.isOver) setTexts(language, JSON.parse(text));
}

/** Sets language and texts by hand, as tests do. */
export function setTexts(language: Language, values: Texts): void {
  runInAction(() => {
    setShownLanguage(language);
    shownTexts.set(values);
  });
}

/** The app's own text for a key; each "{}" takes the next argument. */
export function translate(key: string, ...args: (string | number)[]): string {
  const text = findText(key);
  if (text === undefined && !missingKeys.has(key)) {
    missingKeys.add(key);
    logLine(`No text for "${key}"`);
  }
  return fillIn(text ?? key, args);
}

/** Whether the app has a text of its own for the key. */
export const hasText = (key: string): boolean => findText(key) !== undefined;

/** The text of a key for a count, from the forms "key.one", "key.few" … */
export function pluralText(key: string, count: number): string {
  const form = new Intl.PluralRules(shownLanguage()).select(count);
  return fillIn(findText(`${key}.${form}`) ?? translate(`${key}.other`), [count]);
}

function findText(key: string): string | undefined {
  const texts = shownTexts.get();
  return Object.hasOwn(texts, key) ? texts[key] : undefined;
}

function fillIn(text: string, args: (string | number)[]): string {
  let next = 0;
  return text.replace(/\{\}/g, (place) => String(args[next++] ?? place));
}
