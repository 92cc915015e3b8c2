import { fontFamily } from './fontFamily';

/** Those of the first tiles. */
const fonts = [`400 1em ${fontFamily('Dezoru')}`, `600 1em ${fontFamily('Dezoru')}`, `1em ${fontFamily('Manrope')}`];

/** Left alone, the browser asks for a font when it first draws with it, and lays out the page anew once it is there. */
export function askForFonts(language: string): void {
  const letters = language === 'ru' ? 'Aж' : 'A';
  // One that fails is asked for again when it is drawn with.
  for (const font of fonts) document.fonts?.load(font, letters).catch(() => undefined);
}
