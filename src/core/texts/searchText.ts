/** A search query, prepared for matching many texts. */
export interface SearchQuery {
  /** The words that aren't mere dashes; without one nothing is found. */
  readonly words: readonly SearchWord[];
}

/** The forms in which one typed word can appear in a text, the word itself first. */
type SearchWord = readonly WordForm[];

export interface SearchMatch {
  /** The lower, the better. */
  rank: number;
  /** How many words of the query match. */
  terms: number;
  isFull: boolean;
}

/** A text prepared for searching. That costs more than a search, so callers that search it often keep it. */
export interface SearchableText {
  readonly plain: string;
  /** "wi-fi" as "wifi". */
  readonly joined: string;
  readonly words: readonly string[];
}

interface WordForm {
  readonly text: string;
  readonly joined: string;
  readonly length: number;
  /** 1 for a form that the user hasn't typed but may have meant. */
  readonly cost: number;
  /** With blanks or dashes between the letters. */
  readonly apart?: RegExp;
  /** For a typed word that lacks a letter. */
  readonly missing?: RegExp;
  /** For a typed word with a wrong or extra letter, or two swapped. */
  readonly mistyped?: RegExp;
}

const dashes = '_‐‑‒–—−-';
const dashedGap = new RegExp(`(?<=[\\p{L}\\p{N}])[${dashes}]+\\s*(?=[\\p{L}\\p{N}])`, 'gu');
const onlyDashes = new RegExp(`^[${dashes}]+$`);
const anyLetter = String.raw`\S`;
const wordEnds = new RegExp(`[\\s.,;:!?()«»"'/\\\\${dashes}]+`);

const aliases: Readonly<Record<string, string>> = { абц: 'abc', абс: 'abc', деф: 'def', дэф: 'def', гхи: 'ghi' };

const latinKeys = "qwertyuiop[]asdfghjkl;'zxcvbnm,.`";
const russianKeys = 'йцукенгшщзхъфывапролджэячсмитьбюе';

/** Transliterations from Latin to Russian; the first match counts. */
const sounds = (
  'shch щ sch щ zh ж kh х ts ц ch ч sh ш yu ю ya я yo е a а b б v в g г d д e е z з i и j й y ы k к l л m м n н o о ' +
  'p п r р s с t т u у f ф h х c к w в x кс q к'
).split(' ');
const latinSounds = sounds.filter((_, at) => at % 2 === 0);
const soundOf = new Map(latinSounds.map((latin, at) => [latin, sounds[2 * at + 1]!]));
const anySound = new RegExp(latinSounds.join('|'), 'g');

export const plainSearchText = (text: string): string =>
  text.toLowerCase().replaceAll('ё', 'е').replace(/\s+/g, ' ').trim();

const joinDashed = (text: string) => text.replace(dashedGap, '');

/** The forms that a word may stand for: itself, typed in the other keyboard layout, or transliterated. */
export function searchForms(word: string): string[] {
  const forms = [word];
  if (Object.hasOwn(aliases, word)) forms.push(aliases[word]!);
  if (/[a-z]/.test(word) && !/[а-я]/.test(word))
    forms.push(
      word.replace(/[^]/g, (key) => russianKeys[latinKeys.indexOf(key)] ?? key),
      word.replace(anySound, (latin) => soundOf.get(latin)!),
    );
  return forms;
}

/** Prepares a query that ignores letter case, keyboard layout and small typos. */
export function compileSearch(query: string): SearchQuery {
  const words = plainSearchText(query)
    .split(' ')
    .filter((word) => word && !onlyDashes.test(word));
  return { words: words.map((word) => searchForms(word).map((text, at) => makeForm(text, at ? 1 : 0))) };
}

function makeForm(text: string, cost: number): WordForm {
  const joined = joinDashed(text);
  const letters = [...joined].map(escape);
  const { length } = letters;
  const form: WordForm = { text, joined, length, cost };
  if (!/^[\p{L}\p{N}]+$/u.test(joined) || length < 2) return form;

  const apart = letters.join(`[\\s${dashes}]*`);
  const hasOnlyLetters = /^\p{L}+$/u.test(joined) && length <= 64;
  return {
    ...form,
    apart: new RegExp(`(?<![\\p{L}\\p{N}])${apart}(?![\\p{L}\\p{N}])`, 'u'),
    missing: hasOnlyLetters && length >= 4 ? new RegExp(withMissingLetter(letters).join('|'), 'u') : undefined,
    mistyped: hasOnlyLetters && length >= 5 ? new RegExp(`^(?:${withTypo(letters).join('|')})`, 'u') : undefined,
  };
}

/** The patterns of the words that have one letter more. */
const withMissingLetter = (letters: readonly string[]): string[] =>
  letters.slice(1).map((_, index) => letters.toSpliced(index + 1, 0, anyLetter).join(''));

/** The patterns of the words with another letter in one place, with one letter less, or with two swapped. */
const withTypo = (letters: readonly string[]): string[] =>
  letters.flatMap((letter, index) => {
    const nextLetter = letters[index + 1];
    const words = [letters.toSpliced(index, 1, anyLetter), letters.toSpliced(index, 1)];
    if (nextLetter !== undefined && nextLetter !== letter) words.push(letters.toSpliced(index, 2, nextLetter, letter));
    return words.map((word) => word.join(''));
  });

/** With the flag "u", only these characters may be escaped. */
const escape = (letter: string) => letter.replace(/[\\^$.*+?()[\]{}|/]/, String.raw`\$&`);

export function searchable(text: string): SearchableText {
  const plain = plainSearchText(text);
  const words = new Set([...plain.split(' '), ...plain.split(wordEnds)]);
  words.delete('');
  return { plain, joined: joinDashed(plain), words: [...words] };
}

/** Rates how well a text matches a query. */
export function matchText({ words }: SearchQuery, text: string | SearchableText): SearchMatch {
  const target = typeof text === 'string' ? searchable(text) : text;
  let rank = 0;
  let terms = 0;
  for (const forms of words) {
    const best = bestRank(forms, target);
    if (best === Infinity) continue;
    rank += best;
    terms++;
  }
  return { rank, terms, isFull: terms > 0 && terms === words.length };
}

function bestRank(forms: SearchWord, target: SearchableText): number {
  let best = Infinity;
  for (const form of forms) {
    best = Math.min(best, rankOf(form, target));
    if (best === 0) break;
  }
  return best;
}

function rankOf({ text, joined, length, cost, apart, missing, mistyped }: WordForm, target: SearchableText): number {
  if (target.plain.includes(text)) return cost;
  if (target.joined.includes(text) || target.joined.includes(joined) || apart?.test(target.plain)) return cost + 10;
  if (missing?.test(target.plain)) return cost + 20;
  if (mistyped && target.words.some((word) => word.length >= length - 1 && mistyped.test(word))) return cost + 30;
  return Infinity;
}
