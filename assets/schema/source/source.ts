// The format of the built-in catalog's sources. The build replaces texts with their keys, adds the types of other
// controller lines and joins everything into one document.

/** A text in both languages. The document contains its key instead. */
export class Text {
  constructor(
    readonly key: string,
    readonly ru: string,
    readonly en: string,
  ) {}
}

export const text = (key: string, ru: string, en: string) => new Text(key, ru, en);

/** Texts that the app's code uses: their common prefix, and the Russian and English text of each name. */
export const texts = (prefix: string, entries: Record<string, readonly [ru: string, en: string]>) =>
  Object.entries(entries).map(([name, [ru, en]]) => text(prefix + name, ru, en));

export type Source = null | undefined | boolean | number | string | Text | readonly Source[] | SourceMap;
export interface SourceMap {
  readonly [name: string]: Source;
}

export interface TypeSource {
  /** The last three digits of the type code. */
  model: string;
  /** What distinguishes the type within its family, such as its connection. */
  variant?: Text;
  icon?: string;
  /** Members that differ from those of the family. */
  config?: SourceMap;
  presets?: readonly SourceMap[];
  /** The page's readings and chart in the newer format. */
  dashboard?: SourceMap;
  graphView?: SourceMap;
  /** Models of the same equipment on other controller lines: "006-00B 01B". */
  lines?: string;
  /** Models of the same programme on controller lines that support fewer programmes, by generation. */
  generations?: Readonly<Record<string, string>>;
}

export interface FamilySource {
  /** The digits of the type codes before the model. */
  code: number;
  class: string;
  name: { singular: Text; plural: Text };
  icon: string;
  /** The config that all types of the family have in common. */
  config: SourceMap;
  presets?: readonly SourceMap[];
  types: readonly TypeSource[];
}

export const family = (source: FamilySource) => source;
