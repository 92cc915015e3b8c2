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
const textCall = new RegExp(
  `\\b(translate|pluralText)\\(\\s*(?:[^'"\`(),]*\\?\\s*)?${literal}(?:\\s*:\\s*${literal})?`,
  'g',
);

/** Returns a line for each missing or invalid text. */
export async function buildTexts(root = path.resolve(import.meta.dirname, '..')): Promise<string[]> {
  const problems: string[] = [];
  const textsByKey = await readTexts(root, problems);
  await checkKeysInCode(root, textsByKey, problems);
  await writeTexts(root, textsByKey);
  return problems;
}

/** Joins the texts of all folders, by their keys. */
async function readTexts(root: string, problems: string[]): Promise<ReadonlyMap<string, Texts>> {
  const textsByKey = new Map<string, Texts>();
  for (const [file, text] of await readAll(path.join(root, 'assets/translations/source'), /\.json$/)) {
    const sourceFolder = `src/${file.slice(0, -'.json'.length).replaceAll('.', '/')}`;
    if (!existsSync(path.join(root, sourceFolder))) problems.push(`${file}: there is no folder ${sourceFolder}`);
    const report = (key: string, problem: string) => problems.push(`${file}: "${key}" ${problem}`);
    for (const key of duplicateKeys(text)) report(key, 'is defined twice');
    for (const [key, texts] of Object.entries(parse(file, text))) {
      const otherTexts = textsByKey.get(key);
      if (otherTexts && (otherTexts.ru !== texts.ru || otherTexts.en !== texts.en))
        report(key, 'has a different text in another file');
      if (!texts.ru) report(key, 'has no Russian text');
      if (!texts.en && !isRussianOnly(key)) report(key, 'has no English text');
      textsByKey.set(key, texts);
    }
  }
  return textsByKey;
}

/** The keys that a file defines more than once, of which `JSON.parse` keeps only the last one. */
function duplicateKeys(text: string): string[] {
  const keys = Array.from(text.matchAll(keyOfFile), ([, quotedKey]): string => JSON.parse(quotedKey!));
  return keys.filter((key, index) => keys.indexOf(key) < index);
}

async function checkKeysInCode(root: string, textsByKey: ReadonlyMap<string, Texts>, problems: string[]) {
  for (const [file, code] of await readAll(path.join(root, 'src'), /(?<!\.test)\.tsx?$/)) {
    for (const [, name, ...literals] of code.matchAll(textCall)) {
      for (const written of literals) {
        const key = written && unquote(written) + (name === 'pluralText' ? '.other' : '');
        if (key && !textsByKey.has(key)) problems.push(`${file}: "${key}" has no text in assets/translations/source`);
      }
    }
  }
}

/** Writes the texts of each language into a file. */
async function writeTexts(root: string, textsByKey: ReadonlyMap<string, Texts>) {
  const folder = path.join(root, 'assets/translations');
  for (const [language, locale] of Object.entries(languages) as [keyof Texts, string][]) {
    const texts = [...textsByKey].filter(([, entry]) => entry[language]).map(([key, entry]) => [key, entry[language]]);
    // Replaces the file in one step, since another run may be reading it.
    const draft = path.join(folder, `${locale}.${process.pid}`);
    await writeFile(draft, JSON.stringify(Object.fromEntries(texts)));
    await rename(draft, path.join(folder, `${locale}.json`));
  }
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
const unquote = (quoted: string) =>
  quoted.slice(1, -1).replace(/\\(.)/g, (_, character: string) => escapes[character] ?? character);
