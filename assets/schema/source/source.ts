// How the sources of the built-in catalog are written. The build puts the keys in place of the texts, adds the
// types of other controller lines and joins everything into one document.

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

export interface TypeSource {
  /** The last three digits of the type code. */
  model: string;
  /** What tells the type from others of its family: a sort, or how it is connected. */
  variant?: Text;
  icon?: string;
  /** Members that differ from those of the family. */
  config?: SourceMap;
  presets?: readonly SourceMap[];
  /** Newer forms of the page's readings and of the chart. */
  dashboard?: SourceMap;
  graphView?: SourceMap;
  /** Models of the same equipment on other controller lines: "006-00B 01B". */
  lines?: string;
  /** The same for programmes of lines that know fewer of them, by the name of the generation. */
  generations?: Readonly<Record<string, string>>;
}

export interface FamilySource {
  /** The type codes' digits before the model. */
  code: number;
  class: string;
  name: { singular: Text; plural: Text };
  icon: string;
  /** What all types of the family have in common. */
  config: SourceMap;
  presets?: readonly SourceMap[];
  types: readonly TypeSource[];
}

export const family = (source: FamilySource) => source;
