import { glyphs } from '../../src/core/catalog/glyphs';
import type { Json } from '../../src/core/json/json';
import { Text } from './source/source';

/** Collects the texts and icons of the sources, and replaces texts with their keys. */
export class SourceCollector {
  readonly texts: Record<string, { ru: string; en: string }> = {};
  readonly icons: Record<string, { glyph: string }> = {};
  private readonly owners = new Map<string, string>();

  take(file: string, source: unknown): Json {
    if (source instanceof Text) return this.addText(file, source);
    if (Array.isArray(source)) return source.map((item) => this.take(file, item));
    if (typeof source !== 'object' || source === null) return source as Json;
    const members = Object.entries(source).filter(([, value]) => value !== undefined);
    return Object.fromEntries(members.map(([name, value]) => [name, this.take(file, value)]));
  }

  useIcon(file: string, glyph: string): void {
    if (!glyphs.has(glyph)) throw new Error(`${file}: unknown glyph "${glyph}"`);
    this.icons[glyph] = { glyph };
  }

  /** Throws if another file has defined the same already. */
  claim(file: string, what: string): void {
    const owner = this.owners.get(what);
    if (owner) throw new Error(`${file}: ${what} is already defined in ${owner}`);
    this.owners.set(what, file);
  }

  private addText(file: string, { key, ru, en }: Text): string {
    if (!ru || !en) throw new Error(`${file}: text "${key}" has no ${ru ? 'English' : 'Russian'}`);
    const known = this.texts[key];
    if (known && (known.ru !== ru || known.en !== en))
      throw new Error(`${file}: text "${key}" differs from that in ${this.owners.get(key)}`);
    this.texts[key] = { ru, en };
    this.owners.set(key, file);
    return key;
  }
}
