import { createAtom } from 'mobx';
import { fontFamily } from './fontFamily';

/** Changes when fonts have loaded, and with them all widths. */
const fonts = createAtom('fonts');
const widths = new Map<string, number>();
/** Limits the cache, since readings keep bringing new texts. */
const maxCachedWidths = 5000;
let pen: CanvasRenderingContext2D | null | undefined;

/**
 * Returns the width of a text at the font size 1, without letter spacing. It is measured without a layout pass, and
 * cached. Observers are redrawn when the font has loaded.
 */
export function textWidth(text: string, weight = 600, family = 'Manrope'): number {
  fonts.reportObserved();
  const font = `${weight} 100px ${fontFamily(family)}`;
  const key = font + text;
  const cachedWidth = widths.get(key);
  if (cachedWidth !== undefined) return cachedWidth;
  pen ??= makePen();
  if (!pen) return 0.6 * text.length;
  pen.font = font;
  const width = pen.measureText(text).width / 100;
  if (widths.size >= maxCachedWidths) widths.clear();
  widths.set(key, width);
  return width;
}

/** Returns the width of a text's longest word at the font size 1, with a margin so that it never breaks. */
export const wordWidth = (text: string, weight?: number, family?: string): number =>
  Math.max(...text.split(/[^\S\u{a0}]/u).map((word) => textWidth(word, weight, family))) + 0.1;

function makePen(): CanvasRenderingContext2D | null {
  document.fonts?.addEventListener('loadingdone', () => {
    widths.clear();
    fonts.reportChanged();
  });
  return document.createElement('canvas').getContext('2d');
}
