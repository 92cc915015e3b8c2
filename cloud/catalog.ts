import text from '../assets/schema/catalog.json?raw';
import english from '../assets/translations/en-US.json?raw';
import russian from '../assets/translations/ru-RU.json?raw';
import { parseCatalog } from '../src/core/catalog/parseCatalog';
import { kindOf } from '../src/core/model/old/kinds';

/** The built-in catalog: what devices of each type hold and how they react. */
export const catalog = parseCatalog(text);

/** The new cabinet's name for a new object of this type. */
export function nameFor(type: number, language: string): string {
  const names = catalog.texts.get(String(catalog.config(type)?.name));
  return String(names?.[language] ?? names?.ru);
}

const translations = { en: JSON.parse(english), ru: JSON.parse(russian) } as Record<string, Record<string, string>>;

/** The old cabinet's name for a new object of this type. */
export function oldNameFor(type: number, language: string): string {
  const { name } = kindOf({ json: { cloud_type: type } });
  return (translations[language] ?? translations.en)![name] ?? name;
}

/** The new cabinet's message for an error code. */
export const errorText = (code: number, language = 'en'): string =>
  translations[language]?.[`error.${code}`] ?? `Error ${code}`;
