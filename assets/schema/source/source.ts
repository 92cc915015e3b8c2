// How the sources of the built-in catalog are written. The build puts the keys in place of the texts and
// joins everything into one document.

/** A text in both languages. Wherever it stands, the document holds its key. */
export class Text {
  constructor(
    readonly key: string,
    readonly ru: string,
    readonly en: string,
  ) {}
}

export const text = (key: string, ru: string, en: string) => new Text(key, ru, en);

/** Texts that screens ask for: under one prefix, a name with its Russian and its English text. */
export const texts = (prefix: string, entries: Record<string, readonly [ru: string, en: string]>) =>
  Object.entries(entries).map(([name, [ru, en]]) => text(prefix + name, ru, en));

export type Source = null | undefined | boolean | number | string | Text | readonly Source[] | SourceMap;
export interface SourceMap {
  readonly [name: string]: Source;
}

export interface FamilySource {
  group: 'devices' | 'programs';
  class: string;
  name: { singular: Text; plural: Text };
  types: readonly TypeSource[];
}

export interface TypeSource {
  code: string;
  config: SourceMap & { name: Text; icon: string };
  widgetPresets?: readonly SourceMap[];
  graphView?: SourceMap;
  dashboard?: SourceMap;
  /** Codes of the same equipment on other controller lines. */
  lines?: readonly string[];
}

export const family = (source: FamilySource) => source;
