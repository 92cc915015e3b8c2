// Joins the texts of all folders into one file for each language, and reports missing ones.
import { existsSync } from 'node:fs';
import { readdir, readFile, rename, writeFile } from 'node:fs/promises';
import path from 'node:path';

const languages = { ru: 'ru-RU', en: 'en-US' };
type Texts = { [language in keyof typeof languages]?: string };

/** English doesn't have these plural forms. */
const isRussianOnly = (key: string) => /\.(few|many)$/.test(key);

const keyOfFile = /^ {2}("(?:[^"\\]|\\.)*"):/gm;
const literal = `('(?:[^'\\\\]|\\\\.)*'|"(?:[^"\\\\]|\\\\.)*")`;
// Matches translate('key') and translate(isOn ? 'one key' : 'another').
const call = new RegExp(
  `\\b(translate|pluralText)\\(\\s*(?:[^'"\`(),]*\\?\\s*)?${literal}(?:\\s*:\\s*${literal})?`,
  'g',
);

/** Returns a line for each missing or invalid text. */
export async function buildTexts(root = path.resolve(import.meta.dirname, '..')): Promise<string[]> {
  const folder = path.join(root, 'assets/translations');
  const problems: string[] = [];
  const all = new Map<string, Texts>();

  for (const [file, text] of await readAll(path.join(folder, 'source'), /\.json$/)) {
    const place = `src/${file.slice(0, -'.json'.length).replaceAll('.', '/')}`;
    if (!existsSync(path.join(root, place))) problems.push(`${file}: there is no folder ${place}`);
    const problem = (key: string, what: string) => problems.push(`${file}: "${key}" ${what}`);
    const seen = new Set<string>();
    for (const [, written] of text.matchAll(keyOfFile)) {
      const key: string = JSON.parse(written!);
      if (seen.has(key)) problem(key, 'is defined twice');
      seen.add(key);
    }
    for (const [key, texts] of Object.entries(parse(file, text))) {
      const other = all.get(key);
      if (other && (other.ru !== texts.ru || other.en !== texts.en))
        problem(key, 'has a different text in another file');
      if (!texts.ru) problem(key, 'has no Russian text');
      if (!texts.en && !isRussianOnly(key)) problem(key, 'has no English text');
      all.set(key, texts);
    }
  }

  for (const [file, code] of await readAll(path.join(root, 'src'), /(?<!\.test)\.tsx?$/)) {
    for (const [, name, ...literals] of code.matchAll(call)) {
      for (const written of literals) {
        const key = written && unquote(written) + (name === 'pluralText' ? '.other' : '');
        if (key && !all.has(key)) problems.push(`${file}: "${key}" has no text in assets/translations/source`);
      }
    }
  }
  for (const [language, locale] of Object.entries(languages) as [keyof Texts, string][]) {
    const texts = [...all].filter(([, entry]) => entry[language]).map(([key, entry]) => [key, entry[language]]);
    // Replaces the file in one step, since another run may be reading it.
    const draft = path.join(folder, `${locale}.${process.pid}`);
    await writeFile(draft, JSON.stringify(Object.fromEntries(texts)));
    await rename(draft, path.join(folder, `${locale}.json`));
  }
  return problems;
}

async function readAll(folder: string, names: RegExp): Promise<[file: string, text: string][]> {
  const files = (await readdir(folder, { recursive: true })).filter((file) => names.test(file)).sort();
  return Promise.all(
    files.map(async (file): Promise<[string, string]> => [file, await readFile(path.join(folder, file), 'utf8')]),
  );
}

function parse(file: string, text: string): Record<string, Texts> {
  try {
    return JSON.parse(text);
  } catch (error) {
    throw new Error(`${file}: ${(error as Error).message}`, { cause: error });
  }
}

const escapes: Record<string, string> = { n: '\n', r: '\r' };
const unquote = (written: string) =>
  written.slice(1, -1).replace(/\\(.)/g, (_, character: string) => escapes[character] ?? character);
