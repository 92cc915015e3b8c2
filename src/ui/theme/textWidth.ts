import { createAtom } from 'mobx';
import { fontFamily } from './fontFamily';

/** The fonts have changed, and every width with them. */
const fonts = createAtom('fonts');
const widths = new Map<string, number>();
/** Readings bring new texts for as long as the app runs. */
const mostWidths = 5000;
let pen: CanvasRenderingContext2D | null | undefined;

/**
 * How wide a text is at the font size 1, without letter spacing. Nothing is laid out for it, and each text is measured
 * once. An observer draws again when the font has loaded.
 */
export function textWidth(text: string, weight = 600, family = 'Manrope'): number {
  fonts.reportObserved();
  const font = `${weight} 100px ${fontFamily(family)}`;
  const key = font + text;
  const known = widths.get(key);
  if (known !== undefined) return known;
  pen ??= makePen();
  if (!pen) return 0.6 * text.length;
  pen.font = font;
  const width = pen.measureText(text).width / 100;
  if (widths.size >= mostWidths) widths.clear();
  widths.set(key, width);
  return width;
}

/** How wide the longest word of a text is at the font size 1, with a little air. Letters of that size never break it. */
export const wordWidth = (text: string, weight?: number, family?: string): number =>
  Math.max(...text.split(/[^\S\u{a0}]/u).map((word) => textWidth(word, weight, family))) + 0.1;

function makePen(): CanvasRenderingContext2D | null {
  document.fonts?.addEventListener('loadingdone', () => {
    widths.clear();
    fonts.reportChanged();
  });
  return document.createElement('canvas').getContext('2d');
}
