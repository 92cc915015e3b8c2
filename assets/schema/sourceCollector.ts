import { glyphs } from '../../src/core/catalog/glyphs';
import type { Json } from '../../src/core/json/json';
import { Text } from './source/source';

/** Collects the texts and icons of the sources, and replaces texts with their keys. */
export class SourceCollector {
  readonly texts: Record<string, { ru: string; en: string }> = {};
  readonly icons: Record<string, { glyph: string }> = {};
  /** The file that has defined a text or type. */
  private readonly definingFiles = new Map<string, string>();

  replaceTexts(file: string, source: unknown): Json {
    if (source instanceof Text) return this.addText(file, source);
    if (Array.isArray(source)) return source.map((item) => this.replaceTexts(file, item));
    if (typeof source !== 'object' || source === null) return source as Json;
    const members = Object.entries(source).filter(([, value]) => value !== undefined);
    return Object.fromEntries(members.map(([name, value]) => [name, this.replaceTexts(file, value)]));
  }

  useIcon(file: string, glyph: string): void {
    if (!glyphs.has(glyph)) throw new Error(`${file}: unknown glyph "${glyph}"`);
    this.icons[glyph] = { glyph };
  }

  /** Throws if another file has defined the same already. */
  define(file: string, name: string): void {
    const otherFile = this.definingFiles.get(name);
    if (otherFile) throw new Error(`${file}: ${name} is already defined in ${otherFile}`);
    this.definingFiles.set(name, file);
  }

  private addText(file: string, { key, ru, en }: Text): string {
    if (!ru || !en) throw new Error(`${file}: text "${key}" has no ${ru ? 'English' : 'Russian'}`);
    const existing = this.texts[key];
    if (existing && (existing.ru !== ru || existing.en !== en))
      throw new Error(`${file}: text "${key}" differs from that in ${this.definingFiles.get(key)}`);
    this.texts[key] = { ru, en };
    this.definingFiles.set(key, file);
    return key;
  }
}
