import { fontFamily } from '../theme/fontFamily';
import { textWidth } from '../theme/textWidth';

/** The styles for the canvas, which can't use a style sheet. */
export interface PlotLook {
  ink: string;
  soft: string;
  line: string;
  surface: string;
  textScale: number;
}

export function readLook(host: Element): PlotLook {
  const style = getComputedStyle(host);
  const read = (name: string) => style.getPropertyValue(name).trim();
  return {
    ink: read('--ink'),
    soft: read('--soft'),
    line: read('--line'),
    surface: read('--card'),
    textScale: Number(read('--text-scale')) || 1,
  };
}

export const fontOf = (size: number) => `600 ${size}px ${fontFamily('Manrope')}`;
export const widthOf = (text: string, size: number) => size * textWidth(text);
