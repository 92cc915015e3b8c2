import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { typeCode } from '../model/typeCode';
import type { CatalogTexts } from '../texts/catalogTexts';
import {
  Catalog,
  type CatalogRevision,
  type ObjectFamily,
  type StateGroup,
  type StateInfo,
  type Tone,
  tones,
  type TypeView,
} from './catalog';
import { tileControls } from './controls';
import { tileGraph, sensorsGraph } from './graphs';
import { resolveIcon } from './icons';
import { infoItems, parseAttention } from './info';
import { CatalogFormatError, integersIn, mapIn, mapsIn, needed, textForm, textIn, textFormIn } from './members';
import { parseMenu } from './menu';
import { tileMetrics } from './readings';
import { requiredTexts } from './requiredTexts';
import { serviceActions } from './serviceActions';
import { nameEntry, settingsSections } from './settings';
import { errorFlags, errorPaths, manualModePath, presentation, statusInfo, statusTable } from './statuses';
import { availableSections, hostedPrograms, indicatorNames, mirrors, typeName, typeTitle } from './typeFacts';
import { objectWidget } from './widgets';

/** The views that validation builds, so that a malformed type is refused before a screen uses it. */
const checkedViews: readonly TypeView<unknown>[] = [
  mirrors,
  typeName,
  typeTitle,
  hostedPrograms,
  settingsSections,
  nameEntry,
  tileControls,
  serviceActions,
  statusTable,
  statusInfo,
  tileMetrics,
  errorPaths,
  errorFlags,
  manualModePath,
  tileGraph,
  indicatorNames,
  infoItems,
  sensorsGraph,
  availableSections,
  presentation,
];

/** Parses and validates a catalog document. */
export function parseCatalog(text: string): Catalog {
  const catalog = readCatalog(text);
  checkCatalog(catalog);
  return catalog;
}

/** Throws if the app could not show the catalog consistently. */
export function checkCatalog(catalog: Catalog): void {
  void catalog.infoSchemas;
  const types = typesToCheck(catalog);
  for (const type of types) for (const view of checkedViews) catalog.view(type, view);
  for (const type of types) checkType(catalog, type);
  for (const type of types) catalog.view(type, objectWidget);
}

/** One type for each description, since several types can share it. */
function typesToCheck(catalog: Catalog): number[] {
  const owners = new Map([...catalog.types.keys()].reverse().map((type) => [catalog.config(type), type]));
  return [...owners.values()].reverse();
}

/** Parses a document without validating its types, such as the built-in one, which the build has validated. */
export function readCatalog(text: string): Catalog {
  const document = JSON.parse(text) as Json;
  if (!isJsonMap(document) || document.format !== 1 || !isJsonMap(document.revision))
    throw new CatalogFormatError('Unsupported catalog format');
  const states = parseStates(document);
  const texts = parseTexts(document, states);
  const types = parseTypes(document);
  const objectIcons = needed(mapIn, needed(mapIn, document, 'icons'), 'objectIcons');
  const app = mapIn(document, 'app') ?? {};
  const filters = mapIn(app, 'listFilters') ?? {};
  const revision = parseRevision(document.revision);
  const minAppVersion = parseMinVersion(app);
  const stateGroups = parseStateGroups(filters);
  const deviceCategories = byInteger(mapIn(filters, 'deviceCategories') ?? {});
  if (!isJsonMap(app.menu)) throw new CatalogFormatError('Front catalog without app.menu');
  return new Catalog({
    revision,
    minAppVersion,
    types,
    objectIcons,
    states,
    stateGroups,
    deviceCategories,
    families: parseFamilies(document, types, objectIcons),
    menu: parseMenu(app.menu),
    info: isJsonMap(app.info) ? app.info : undefined,
    attention: isJsonMap(app.attention) ? parseAttention(app.attention) : undefined,
    texts,
  });
}

function parseRevision(source: JsonMap): CatalogRevision {
  const builtAt = new Date(needed(textIn, source, 'builtAt'));
  if (Number.isNaN(builtAt.getTime()))
    throw new CatalogFormatError(`Catalog time can't be read: ${textForm(source.builtAt)}`);
  return {
    channel: textForm(source.channel),
    ref: textForm(source.ref),
    commit: textForm(source.commit),
    contentHash: textIn(source, 'contentHash'),
    builtAt,
  };
}

function parseMinVersion(app: JsonMap): string | undefined {
  const version = app.minVersion ?? undefined;
  if (version === undefined || (typeof version === 'string' && /^\d+(\.\d+){0,2}$/.test(version))) return version;
  throw new CatalogFormatError(`Invalid minimal app version: ${textForm(version)}`);
}

function parseStates(document: JsonMap): ReadonlyMap<number, StateInfo> {
  const sources = byInteger(mapIn(needed(mapIn, document, 'states'), 'states') ?? {});
  const states = new Map<number, StateInfo>();
  for (const [code, source] of sources) {
    const tone = (textFormIn(source, 'tone') ?? 'muted') as Tone;
    states.set(code, { name: textFormIn(source, 'name') ?? '', tone, key: textFormIn(source, 'key') ?? '' });
  }
  for (const { name, tone, key } of states.values())
    if (!name || !key || !tones.includes(tone)) throw new CatalogFormatError('Invalid state presentation');
  return states;
}

function parseTexts(document: JsonMap, states: ReadonlyMap<number, StateInfo>): CatalogTexts {
  const keys = needed(mapIn, needed(mapIn, document, 'i18n'), 'keys');
  const texts = new Map<string, JsonMap>();
  for (const [key, entry] of Object.entries(keys)) {
    if (!isJsonMap(entry)) throw new CatalogFormatError(`Catalog text "${key}" is not a map`);
    texts.set(key, entry);
  }
  const neededKeys = new Set([...requiredTexts, ...Array.from(states.values(), (state) => state.key)]);
  const missing = [...neededKeys].filter((key) => {
    const entry = texts.get(key);
    return typeof entry?.ru !== 'string' || typeof entry.en !== 'string';
  });
  if (missing.length) throw new CatalogFormatError(`Missing presentation texts: ${missing.join(', ')}`);
  return texts;
}

/** The families of all groups of the document. */
function familiesOf(document: JsonMap): JsonMap[] {
  const groups = needed(mapIn, document, 'objects');
  return Object.keys(groups).flatMap((name) => {
    const group = needed(mapIn, groups, name);
    return Object.keys(group).map((family) => needed(mapIn, group, family));
  });
}

function codeOf(type: JsonMap): number {
  const text = needed(textIn, type, 'code');
  if (!/^0x[\da-f]+$/i.test(text)) throw new CatalogFormatError(`Type code is not hexadecimal: ${text}`);
  return Number(text);
}

/** Parses all types. A config can be the code of another type, whose config is then shared. */
function parseTypes(document: JsonMap): ReadonlyMap<number, JsonMap> {
  const types = new Map<number, JsonMap>();
  for (const family of familiesOf(document)) for (const type of mapsIn(family, 'types')) types.set(codeOf(type), type);
  for (const type of types.values()) {
    const owner = typeof type.config === 'string' ? types.get(Number(type.config)) : type;
    type.config = needed(mapIn, owner ?? {}, 'config');
  }
  return types;
}

function parseFamilies(
  document: JsonMap,
  types: ReadonlyMap<number, JsonMap>,
  objectIcons: JsonMap,
): ReadonlyMap<number, ObjectFamily> {
  const families = new Map<number, ObjectFamily>();
  for (const source of familiesOf(document)) {
    const codes = mapsIn(source, 'types').map(codeOf);
    const familyOf = (code: number) => typeCode(code).family;
    const key = familyOf(codes[0] ?? 0);
    const isSound = codes.length && !families.has(key) && new Set(codes).size === codes.length;
    if (!isSound || codes.some((code) => familyOf(code) !== key))
      throw new CatalogFormatError(`Invalid category membership: ${textForm(source.class)}`);
    const name = needed(mapIn, source, 'name');
    families.set(key, {
      singular: needed(textIn, name, 'singular'),
      plural: needed(textIn, name, 'plural'),
      icon: resolveIcon(types, objectIcons, codes[0]!),
      codes,
    });
  }
  return families;
}

const parseStateGroups = (filters: JsonMap): StateGroup[] =>
  mapsIn(filters, 'stateGroups').map((group) => ({
    id: needed(textIn, group, 'id'),
    codes: integersIn(group, 'codes'),
  }));

function byInteger(source: JsonMap): ReadonlyMap<number, JsonMap> {
  const values = new Map<number, JsonMap>();
  for (const key of Object.keys(source)) {
    const number = Number(key);
    if (!/^-?\d+$/.test(key)) throw new CatalogFormatError(`Catalog key is not an integer: ${key}`);
    if (number < 0) throw new CatalogFormatError(`Negative catalog key: ${number}`);
    values.set(number, needed(mapIn, source, key));
  }
  return values;
}

function checkType(catalog: Catalog, type: number): void {
  if (!catalog.view(type, typeName) || !catalog.iconOf(type))
    throw new CatalogFormatError(`Missing name/icon: ${type}`);
  const sections = catalog.view(type, settingsSections);
  refuseRepeats(sections, `section: ${type}`);
  const entries = sections.flatMap((section) => section.groups.flat());
  refuseRepeats(
    entries.map((entry) => entry.control),
    `control: ${type}`,
  );
}

function refuseRepeats(items: readonly { id: string }[], what: string): void {
  const seen = new Set(['']);
  for (const { id } of items) {
    if (seen.has(id)) throw new CatalogFormatError(`Duplicate/empty ${what}/${id}`);
    seen.add(id);
  }
}
