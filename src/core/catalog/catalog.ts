import type { JsonMap } from '../json/json';
import { type CatalogTexts, lookUpText, setCatalogTexts } from '../texts/catalogTexts';
import { shownLanguage } from '../texts/language';
import type { TextOf } from './controls';
import { resolveIcon } from './icons';
import { type AttentionSettings, type InfoSchemas, parseInfoSchemas } from './info';
import { mapIn } from './members';
import type { AppMenu } from './menu';
import { type ObjectWidget, objectWidget, widgetTypeOf } from './widgets';

export interface CatalogRevision {
  channel: string;
  ref: string;
  commit: string;
  contentHash?: string;
  builtAt: Date;
}

export const tones = ['success', 'danger', 'warning', 'info', 'muted'] as const;
export type Tone = (typeof tones)[number];

/** How the app presents a state. `key` is the key of its text. */
export interface StateInfo {
  name: string;
  tone: Tone;
  key: string;
}

export interface StateGroup {
  id: string;
  codes: readonly number[];
}

export interface ObjectFamily {
  singular: string;
  plural: string;
  icon?: string;
  codes: readonly number[];
}

/** The data from which a view is built. */
export interface TypeSource {
  code: number;
  /** The whole entry of the type; its config is one member. */
  entry: JsonMap;
  /** The catalog that contains the type, which may not be the running one, and its texts. */
  catalog: Catalog;
  text: TextOf;
}

/** One parsed section of a type's description. */
export interface TypeView<T> {
  /** The value for types that are not in the catalog. */
  empty: T;
  build(config: JsonMap, source: TypeSource): T;
}

export type CatalogParts = Omit<Catalog, 'infoSchemas' | 'config' | 'view' | 'widgetOf' | 'iconOf'>;

/** One parsed, frozen catalog document: everything the app knows about object types. */
export class Catalog {
  readonly revision!: CatalogRevision;
  /** The oldest app version that supports this catalog. */
  readonly minAppVersion?: string;
  readonly types!: ReadonlyMap<number, JsonMap>;
  readonly objectIcons!: JsonMap;
  readonly states!: ReadonlyMap<number, StateInfo>;
  readonly stateGroups!: readonly StateGroup[];
  readonly deviceCategories!: ReadonlyMap<number, JsonMap>;
  readonly families!: ReadonlyMap<number, ObjectFamily>;
  readonly menu!: AppMenu;
  readonly attention?: AttentionSettings;
  /** The raw schemas of the information pages. */
  readonly info?: JsonMap;
  readonly texts!: CatalogTexts;
  private schemas?: InfoSchemas;
  private readonly builtViews = new Map<TypeView<unknown>, Map<string, unknown>>();

  constructor(parts: CatalogParts) {
    Object.assign(this, parts);
  }

  get infoSchemas(): InfoSchemas | undefined {
    return (this.schemas ??= this.info && parseInfoSchemas(this.info));
  }

  /** The raw description of a type. Screens should use a view instead if there is one. */
  config(type: number): JsonMap | undefined {
    const entry = this.types.get(type);
    return entry && freeze(mapIn(entry, 'config'));
  }

  /** A section of a type's description, built once for each type and language. */
  view<T>(type: number, view: TypeView<T>): T {
    const config = this.config(type);
    if (!config) return view.empty;
    let viewsByType = this.builtViews.get(view);
    if (!viewsByType) this.builtViews.set(view, (viewsByType = new Map()));
    const key = shownLanguage() + type;
    if (!viewsByType.has(key)) {
      const text = (name: string) => lookUpText(this.texts, name);
      const source = { code: type, entry: this.types.get(type)!, text, catalog: this };
      viewsByType.set(key, freeze(view.build(config, source)));
    }
    return viewsByType.get(key) as T;
  }

  /** The tile of a type, which it may share with another type. */
  widgetOf(type: number): ObjectWidget | undefined {
    const owner = widgetTypeOf(this, type);
    return owner === undefined ? undefined : this.view(owner, objectWidget);
  }

  /** The name of a type's icon, inherited ones included. */
  iconOf(type: number): string | undefined {
    return resolveIcon(this.types, this.objectIcons, type);
  }
}

function freeze<T>(value: T): T {
  if (typeof value !== 'object' || value === null || Object.isFrozen(value)) return value;
  Object.values(Object.freeze(value)).forEach(freeze);
  return value;
}

let runningCatalog: Catalog | undefined;
let appCatalog: Catalog | undefined;

/** The running catalog. Undefined until the app has chosen one. */
export const catalogIfLoaded = (): Catalog | undefined => runningCatalog;

/** Throws if no catalog is running yet. */
export function currentCatalog(): Catalog {
  if (!runningCatalog) throw new Error('Object catalog is not initialized');
  return runningCatalog;
}

/** The app's built-in catalog, as a fallback for what the running one lacks. */
export const builtInCatalog = (): Catalog | undefined => appCatalog;

/** Sets the running catalog. Apart from tests, only `CatalogVersions` calls it, once. */
export function runCatalog(catalog: Catalog, builtIn = catalog): void {
  runningCatalog = catalog;
  appCatalog = builtIn;
  setCatalogTexts(catalog.texts);
}
