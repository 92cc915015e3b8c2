import { compareStructural, computed } from 'mobx';
import { connectionLabel, serialNumber, typeTitle } from '../catalog/binding/facts';
import { objectStatus } from '../catalog/binding/status';
import { catalogIfLoaded } from '../catalog/catalog';
import { presentation } from '../catalog/statuses';
import { programmeKind, typeCode } from '../model/typeCode';
import type { CloudObject } from '../objects/cloudObject';
import { catalogText } from '../texts/catalogTexts';
import {
  compileSearch,
  matchText,
  plainSearchText,
  type SearchableText,
  searchable,
  searchForms,
  type SearchQuery,
} from '../texts/searchText';

type SearchedState = 'offline' | 'disarmed' | 'armed' | 'alarm' | 'error' | 'warning' | 'update';

interface QueryWord {
  search: SearchQuery;
  /** "#1234" and "1234" can be the number of an object. */
  id?: string;
}

/** A search over the whole account: kinds of objects, their states, and other words. */
export interface AccountQuery {
  readonly text: string;
  /** Set if the whole text means all objects of this kind. */
  readonly kind?: 'devices' | 'programs';
  readonly words: readonly QueryWord[];
  readonly deviceTypes: ReadonlySet<number>;
  readonly programmeTypes: ReadonlySet<number>;
  readonly families: ReadonlySet<number>;
  readonly states: readonly SearchedState[];
  /** The words that name neither a kind nor a state. */
  readonly freeWords: readonly QueryWord[];
}

const allDevices = /^(оборудован\S*|устройств\S*|devices?|equipment)$/;
const allProgrammes = /^(программ\S*|programs?)$/;

/** Removed from the text in this order, so that "not armed" doesn't count as "armed" too. */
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

const makeWord = (word: string): QueryWord => ({
  search: compileSearch(word),
  id: /^#?\d+$/.test(word) ? word.replace('#', '') : undefined,
});

const typesNamed = (table: TypeWords, forms: readonly string[]): number[] =>
  table.flatMap(([pattern, ...types]) => (forms.some((form) => pattern.test(form)) ? types : []));

type FamilyNames = readonly (readonly [family: number, words: readonly string[]])[];

const familyNames = (): FamilyNames =>
  [...(catalogIfLoaded()?.families ?? [])].map(([family, { singular, plural }]) => [
    family,
    wordsOf(plainSearchText(`${catalogText(singular)} ${catalogText(plural)}`)),
  ]);

function familiesNamed(names: FamilyNames, forms: readonly string[]): number[] {
  const matchingFamilies = names.filter(([, words]) =>
    words.some((word) => forms.some((form) => word.startsWith(form))),
  );
  return matchingFamilies.length > mostFamilies ? [] : matchingFamilies.map(([family]) => family);
}

/**
 * An object that can be found. Its texts are prepared once, and again only when they change, as long as they are being
 * observed.
 */
export class SearchedObject {
  private readonly facts = computed(() => this.readFacts(), { equals: compareStructural });
  private readonly ownTexts = computed(() => searchable(this.facts.get().own));
  private readonly status = computed(
    () => {
      const { name = '', tone } = objectStatus(this.object);
      return { name, tone, isArmed: isArmed(this.object) };
    },
    { equals: compareStructural },
  );

  /** @param prepare prepares and caches texts that many objects share, such as the names of their types */
  constructor(
    readonly object: CloudObject,
    private readonly systemOf: (object: CloudObject) => CloudObject | undefined,
    private readonly prepare: (text: string) => SearchableText,
  ) {}

  get type(): number {
    return this.facts.get().type;
  }

  /** Keeps the texts ready while an observer calls it. */
  keep(): void {
    this.ownTexts.get();
  }

  fits(query: AccountQuery): boolean {
    const { kind, words, deviceTypes, programmeTypes, families, states, freeWords } = query;
    if (!words.length) return false;
    const { kind: objectKind, subtype, family } = typeCode(this.type);
    const isProgramme = objectKind === programmeKind;
    if (kind) return isProgramme === (kind === 'programs');
    const ownTexts = [this.ownTexts.get()];
    if (words.every((word) => this.hasWord(word, ownTexts))) return true;
    const hasNamedType = families.has(family) || (isProgramme ? programmeTypes : deviceTypes).has(subtype);
    if (deviceTypes.size + programmeTypes.size + families.size > 0 && !hasNamedType) return false;
    if (states.length && !states.some((state) => this.hasState(state))) return false;
    if (!freeWords.length) return true;
    const allTexts = [...ownTexts, ...this.facts.get().around.map(this.prepare)];
    return freeWords.every((word) => this.hasWord(word, allTexts));
  }

  private readFacts() {
    const { object } = this;
    const { type, name } = object;
    const family = catalogIfLoaded()?.families.get(typeCode(type).family);
    const around = [this.systemOf(object)?.name, typeTitle(object), family && catalogText(family.singular)];
    return {
      type,
      own: [name, connectionLabel(object), serialNumber(object)].filter(Boolean).join(' '),
      around: around.filter((text) => text !== undefined),
    };
  }

  private hasWord({ id, search }: QueryWord, texts: readonly SearchableText[]): boolean {
    return id === String(this.object.id) || texts.some((text) => matchText(search, text).isFull);
  }

  private hasState(state: SearchedState): boolean {
    const { name, tone, isArmed: armed } = this.status.get();
    switch (state) {
      case 'offline':
        return name === 'noConnection';
      case 'alarm':
        return tone === 'danger';
      case 'warning':
        return tone === 'warning';
      case 'error':
        return /error|malfunction/i.test(name);
      case 'update':
        return name === 'updateRequired';
      case 'armed':
        return armed === true;
      case 'disarmed':
        return armed === false;
    }
  }
}

/** Undefined for an object that doesn't guard anything. */
function isArmed(object: CloudObject): boolean | undefined {
  const { switchIcon, onStatuses = [] } = catalogIfLoaded()?.view(object.type, presentation) ?? {};
  return switchIcon === 'shield' ? onStatuses.includes(Number(object.valueAt('state.status'))) : undefined;
}
