/*
 * Turns typed text into the conditions of a search over an account. The text is normalised,
 * phrases for states are cut out of it, and each remaining word is looked up in the tables of
 * types and states and in the catalog's family names. A word that none of them knows becomes a
 * free word. One word can count in several ways at once: "котел" yields device type 36 and
 * programme type 7.
 */
import { catalogIfLoaded } from '../catalog/catalog';
import { catalogText } from '../texts/catalogTexts';
import { compileSearch, plainSearchText, searchForms, type SearchQuery } from '../texts/searchText';

export type SearchedState = 'offline' | 'disarmed' | 'armed' | 'alarm' | 'error' | 'warning' | 'update';

export interface QueryWord {
  search: SearchQuery;
  /** "#1234" and "1234" can be the number of an object. */
  id?: string;
}

/** A search over the whole account: kinds of objects, their states, and other words. */
export interface AccountQuery {
  readonly text: string;
  /** Set if the whole text means all objects of this kind. */
  readonly kind?: 'devices' | 'programs';
  /**
   * Includes the words of state phrases: "не на охране" gives three words here, but none in
   * `freeWords`.
   */
  readonly words: readonly QueryWord[];
  readonly deviceTypes: ReadonlySet<number>;
  readonly programmeTypes: ReadonlySet<number>;
  readonly families: ReadonlySet<number>;
  /**
   * Without duplicates; states from phrases come before those from single words.
   */
  readonly states: readonly SearchedState[];
  /** The words that name neither a kind nor a state. */
  readonly freeWords: readonly QueryWord[];
}

/**
 * Anchored at both ends, so the kind is set for "devices" alone, but not for "devices kitchen".
 */
const allDevices = /^(оборудован\S*|устройств\S*|devices?|equipment)$/;
const allProgrammes = /^(программ\S*|programs?)$/;

/** Removed from the text in this order, so that "не на охране" doesn't count as "на охране" too. */
const statePhrases: readonly (readonly [RegExp, SearchedState])[] = [
  [/(^|\s)(нет связи|не на связи|без связи|no connection|офлайн|оффлайн|offline)(?=\s|$)/g, 'offline'],
  [/(^|\s)(не на охране|без охраны|disarmed)(?=\s|$)/g, 'disarmed'],
  [/(^|\s)(на охране|под охраной|armed)(?=\s|$)/g, 'armed'],
];

/** The first match counts. */
const stateWords: readonly (readonly [RegExp, SearchedState])[] = [
  [/^(тревог|авари|alarm)/, 'alarm'],
  [/^(ошибк|неисправ|сбой|error|fault)/, 'error'],
  [/^(предупрежд|warning)/, 'warning'],
  [/^(обновлен|update)/, 'update'],
];

type TypeWords = readonly (readonly [RegExp, ...number[]])[];

/**
 * Every matching row counts, unlike in `stateWords`. The patterns match the start of a word; a `$`
 * keeps short ones such as "co" from matching longer words. They are spelt with "е" instead of
 * "ё", so a word has to arrive in that spelling.
 */
const deviceWords: TypeWords = [
  [/^(рел|relay)/, 19, 20],
  [/^(протеч|залив|потоп|leak|water)/, 3],
  [/^(уровн|level)/, 4],
  [/^(двер|окн|окон|геркон|door|window)/, 5],
  [/^(дым|пожар|smoke|fire)/, 6],
  [/^(газ|gas)/, 7, 35],
  [/^(угарн|угар|co$)/, 35],
  [/^(движен|присутств|pir$|motion)/, 8],
  [/^(напряжен|электричеств|220$|voltage)/, 9],
  [/^(давлен|pressure)/, 11],
  [/^(температур|термометр|градусник|temp)/, 12],
  [/^(влажн|humid)/, 13],
  [/^(ток|токов|current)$/, 15],
  [/^(счетчик|электросчетчик|квт|meter)/, 24],
  [/^(кран|клапан|вентил|valve)/, 23],
  [/^(розет|socket)/, 21, 22],
  [/^(выключател|switch)/, 19, 20],
  [/^(котел|котл|opentherm|ebus|boiler)/, 36],
  [/^(смесител|привод|mixer)/, 25, 26],
  [/^(брелок|брелк|пульт|fob)/, 31],
  [/^(ключ|таблетк|tm$)/, 30],
  [/^(акб|аккумулятор|батаре|battery)/, 2],
  [/^(лора|lora|радио|radio)/, 17],
  [/^(термостат|терморегулятор|thermostat)/, 18, 38],
];

/**
 * "контур" means all of 5 to 10, while "одноконтурный" gives just 5, because the patterns don't
 * match inside a word.
 */
const programmeWords: TypeWords = [
  [/^(оповещен|уведомлен|notification)/, 1],
  [/^(сигнализац|security)/, 2],
  [/^(расписан|таймер|schedule|timer)/, 3],
  [/^(реакци|автоматиз|reaction)/, 4],
  [/^(отоплен|контур|heating|circuit)/, 5, 6, 7, 8, 9, 10],
  [/^(одноконтур|single)/, 5],
  [/^(многоконтур|каскад|multi|cascade)/, 6],
  [/^(котлов|котел|котл)/, 7],
  [/^(гвс|бойлер|dhw)/, 8],
  [/^смесительн/, 9],
  [/^(прям|direct)/, 10],
];

/** A word that matches the names of more families, such as "sensor", is too general to mean any of them. */
const mostFamilies = 5;

export function parseAccountQuery(typed: string): AccountQuery {
  const text = plainSearchText(typed);
  const { phraseStates, remainingText } = findStatePhrases(text);
  // Built once for all words of the query, and anew for each query, since the catalog may have
  // been loaded in between.
  const names = familyNames();
  const meanings = wordsOf(remainingText).map((word) => findMeaning(word, names));
  return {
    text,
    kind: allDevices.test(text) ? 'devices' : allProgrammes.test(text) ? 'programs' : undefined,
    words: wordsOf(text).map(makeWord),
    deviceTypes: new Set(meanings.flatMap(({ deviceTypes }) => deviceTypes)),
    programmeTypes: new Set(meanings.flatMap(({ programmeTypes }) => programmeTypes)),
    families: new Set(meanings.flatMap(({ families }) => families)),
    states: [...new Set([...phraseStates, ...meanings.flatMap(({ states }) => states)])],
    freeWords: meanings.filter(isFreeWord).map(({ word }) => makeWord(word)),
  };
}

function findStatePhrases(text: string): { phraseStates: SearchedState[]; remainingText: string } {
  const phraseStates: SearchedState[] = [];
  let remainingText = text;
  for (const [phrase, state] of statePhrases) {
    // The space keeps the neighbouring words apart; `wordsOf` drops the empty parts that result.
    // `replace` starts a global pattern from the beginning each time, whereas `test` would carry
    // its `lastIndex` over to the next query.
    const withoutPhrase = remainingText.replace(phrase, ' ');
    if (withoutPhrase !== remainingText) phraseStates.push(state);
    remainingText = withoutPhrase;
  }
  return { phraseStates, remainingText };
}

/** The types, families and states that one word names. */
interface WordMeaning {
  word: string;
  deviceTypes: readonly number[];
  programmeTypes: readonly number[];
  families: readonly number[];
  states: readonly SearchedState[];
}

/**
 * A form of the word is enough for a match. Words of one or two characters name no family, because
 * as beginnings they would fit too many names.
 */
function findMeaning(word: string, names: FamilyNames): WordMeaning {
  const forms = searchForms(word);
  const state = stateWords.find(([pattern]) => forms.some((form) => pattern.test(form)))?.[1];
  return {
    word,
    deviceTypes: typesNamed(deviceWords, forms),
    programmeTypes: typesNamed(programmeWords, forms),
    families: word.length < 3 ? [] : familiesNamed(names, forms),
    states: state ? [state] : [],
  };
}

const isFreeWord = ({ deviceTypes, programmeTypes, families, states }: WordMeaning) =>
  deviceTypes.length + programmeTypes.length + families.length + states.length === 0;

/** Mere signs, such as the dash in a name, are no words. */
const wordsOf = (text: string) => text.split(' ').filter((word) => /[\p{L}\p{N}]/u.test(word));

/**
 * "#1234" and "1234" both get the id "1234"; "#12a" gets none. A number is still compiled as a
 * search, so it can match a name too.
 */
const makeWord = (word: string): QueryWord => ({
  search: compileSearch(word),
  id: /^#?\d+$/.test(word) ? word.replace('#', '') : undefined,
});

const typesNamed = (table: TypeWords, forms: readonly string[]): number[] =>
  table.flatMap(([pattern, ...types]) => (forms.some((form) => pattern.test(form)) ? types : []));

type FamilyNames = readonly (readonly [family: number, words: readonly string[]])[];

/**
 * Singular and plural words form one list per family, normalised like the query so that both can
 * be compared. Without a loaded catalog the list is empty, and no word names a family.
 */
const familyNames = (): FamilyNames =>
  [...(catalogIfLoaded()?.families ?? [])].map(([family, { singular, plural }]) => [
    family,
    wordsOf(plainSearchText(`${catalogText(singular)} ${catalogText(plural)}`)),
  ]);

/**
 * Here the name has to start with the typed form, so an unfinished word matches too. In the type
 * tables it is the typed word that has to start with the pattern.
 */
function familiesNamed(names: FamilyNames, forms: readonly string[]): number[] {
  const matchingFamilies = names.filter(([, words]) =>
    words.some((word) => forms.some((form) => word.startsWith(form))),
  );
  // Five families still count; with six the word names none, and becomes a free word unless it
  // names a type or a state.
  return matchingFamilies.length > mostFamilies ? [] : matchingFamilies.map(([family]) => family);
}
