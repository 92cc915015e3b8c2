import { isJsonMap, type JsonMap } from '../json/json';
import type { TypeView } from './catalog';
import { integersIn, mapIn, needed, textIn, textsIn, textFormIn } from './members';
import { tileMetrics } from './readings';

export const typeName: TypeView<string> = {
  empty: '',
  build: (config, { text }) => text(textFormIn(config, 'name') ?? ''),
};

/** The name of a type with its variant, which distinguishes it within its family. */
export const typeTitle: TypeView<string | undefined> = {
  empty: undefined,
  build: (config, source) => {
    const name = typeName.build(config, source);
    const variant = textFormIn(config, 'variant') ?? '';
    return name && variant && variant !== 'Д1–Д5' ? `${name} ${source.text(variant)}` : name || undefined;
  },
};

/** The base type of a type, such as the same sensor on an older controller. */
export function baseOf(entry: JsonMap | undefined): number | undefined {
  const base = isJsonMap(entry?.legacy) ? entry.legacy.base : undefined;
  const digits = typeof base === 'string' && /^(?:0x)?([\da-f]+)$/i.exec(base)?.[1];
  return digits ? Number.parseInt(digits, 16) : undefined;
}

/** The types of programmes that a controller can run. */
export const hostedPrograms: TypeView<readonly number[]> = {
  empty: [],
  build: (config) => integersIn(config, 'programs'),
};

/** Names of the battery and link indicators that objects of the type have. */
export const indicatorNames: TypeView<readonly string[]> = {
  empty: [],
  build: (config) => textsIn(config, 'indicators'),
};

/** Paths where pending values are looked up first, by the path of the stored value. */
export const mirrors: TypeView<ReadonlyMap<string, string>> = {
  empty: new Map(),
  build: (config) => {
    const paths = mapIn(config, 'mirrors') ?? {};
    return new Map(Object.keys(paths).map((path) => [path, needed(textIn, paths, path)]));
  },
};

export interface AvailableSections {
  graph: boolean;
  journal: boolean;
  service: boolean;
  dashboard: boolean;
  backups: boolean;
}

export const availableSections: TypeView<AvailableSections> = {
  empty: { graph: false, journal: false, service: false, dashboard: false, backups: false },
  build: (config, source) => ({
    graph: config.graph != null,
    journal: config.journal !== false,
    service: Array.isArray(config.service) && config.service.length > 0,
    dashboard: tileMetrics.build(config, source).length > 0 || config.errorPaths != null,
    backups: config.backups != null,
  }),
};
