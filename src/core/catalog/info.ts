import { isJsonMap, type Json, type JsonMap } from '../json/json';
import type { TypeView } from './catalog';
import { CatalogFormatError, integerIn, mapIn, mapsIn, needed, textForm, textIn, textsIn } from './members';

/** One fact about an object: its path and format. */
export interface InfoRow {
  /** Keys of the texts that make up the caption. */
  caption: readonly string[];
  path?: string;
  /** The section of the object's data that the row belongs to. */
  section?: string;
  shownIf?: string;
  format?: string;
  /** The prefix of the text keys of enumerated values. */
  options?: string;
  /** Values for the placeholders of the caption. */
  args: ReadonlyMap<string, string>;
  /** Label and path of each counter, for the format "counts". */
  parts: readonly (readonly [label: string, path: string])[];
  unit?: string;
  precision: number;
}

export interface InfoCard {
  id: string;
  title: string;
  rows: readonly InfoRow[];
}

export interface InfoCards {
  cards: readonly InfoCard[];
  /** Sections of the data that are not shown. */
  hiddenSections: ReadonlySet<string>;
  copyablePaths: ReadonlySet<string>;
}

export interface InfoSchema {
  /** A card without rows removes the inherited card with the same id. */
  cards: readonly (InfoCard | { id: string; rows?: undefined })[];
  hiddenSections: readonly string[];
  copyablePaths: readonly string[];
}

export type InfoSchemas = ReadonlyMap<string, InfoSchema>;

export function parseInfoSchemas(info: JsonMap): InfoSchemas {
  const schemas = needed(mapIn, info, 'schemas');
  return new Map(
    Object.keys(schemas).map((name) => {
      const schema = needed(mapIn, schemas, name);
      const cards = needed(presentMaps, schema, 'cards').map(parseCard);
      return [name, { cards, hiddenSections: textsIn(schema, 'skip'), copyablePaths: textsIn(schema, 'copy') }];
    }),
  );
}

const presentMaps = (map: JsonMap, name: string) => (map[name] == null ? undefined : mapsIn(map, name));
const presentTexts = (map: JsonMap, name: string) => (map[name] == null ? undefined : textsIn(map, name));

function parseCard(source: JsonMap): InfoSchema['cards'][number] {
  const id = needed(textIn, source, 'id');
  if (source.remove === true) return { id };
  return { id, title: needed(textIn, source, 'title'), rows: needed(presentMaps, source, 'rows').map(parseRow) };
}

function parseRow(source: JsonMap): InfoRow {
  const args = mapIn(source, 'args') ?? {};
  return {
    caption: needed(presentTexts, source, 'caption'),
    path: textIn(source, 'path'),
    section: textIn(source, 'block'),
    shownIf: textIn(source, 'when'),
    format: textIn(source, 'format'),
    options: textIn(source, 'options'),
    args: new Map(Object.keys(args).map((name) => [name, textForm(args[name])])),
    parts: Array.isArray(source.parts) ? source.parts.map(parsePart) : [],
    unit: textIn(source, 'unit'),
    precision: integerIn(source, 'precision') ?? 0,
  };
}

function parsePart(part: Json): readonly [string, string] {
  const [label, path] = Array.isArray(part) ? part : [];
  if (typeof label !== 'string' || typeof path !== 'string')
    throw new CatalogFormatError('Catalog member "parts" is not a list of pairs of texts');
  return [label, path];
}

/** The cards of a type: those of all objects, overridden by increasingly specific schemas. */
export const infoCards: TypeView<InfoCards | undefined> = {
  empty: undefined,
  build: (_, { catalog, code, entry }) => {
    const schemas = catalog.infoSchemas;
    if (!schemas) return undefined;
    const cards = new Map<string, InfoCard>();
    const hiddenSections = new Set<string>();
    const copyablePaths = new Set<string>();
    for (const name of schemaNames(code, entry)) {
      const schema = schemas.get(name);
      schema?.hiddenSections.forEach((section) => hiddenSections.add(section));
      schema?.copyablePaths.forEach((path) => copyablePaths.add(path));
      for (const card of schema?.cards ?? []) {
        if (card.rows) cards.set(card.id, card);
        else cards.delete(card.id);
      }
    }
    return { cards: [...cards.values()], hiddenSections, copyablePaths };
  },
};

function schemaNames(code: number, entry: JsonMap): string[] {
  const hex = (value: number, digits: number) => `0x${value.toString(16).toUpperCase().padStart(digits, '0')}`;
  const kinds: Record<number, string> = { 1: 'devices', 2: 'programs' };
  const base = isJsonMap(entry.legacy) ? entry.legacy.base : undefined;
  return [
    '*',
    kinds[code >>> 24] ?? '?',
    hex(code >>> 12, 5),
    ...(typeof base === 'string' ? [base] : []),
    hex(code, 8),
  ];
}

/** Names of further facts that the page of a type shows. */
export const infoItems: TypeView<readonly string[]> = {
  empty: [],
  build: (config) => textsIn(config, 'info'),
};

/** The setting that hides objects from the list of those that need attention. */
export interface AttentionSettings {
  hiddenPath: string;
  hiddenRowPath: string;
  title: string;
  caption: string;
  description: string;
  /** Types with one of these flags don't have the setting. */
  excludeConfigFlags: readonly string[];
}

export function parseAttention(source: JsonMap): AttentionSettings {
  const settings = needed(mapIn, source, 'settings');
  return {
    hiddenPath: needed(textIn, source, 'hiddenPath'),
    hiddenRowPath: needed(textIn, source, 'hiddenRowPath'),
    title: needed(textIn, settings, 'title'),
    caption: needed(textIn, settings, 'caption'),
    description: needed(textIn, settings, 'description'),
    excludeConfigFlags: needed(presentTexts, settings, 'excludeConfigFlags'),
  };
}
