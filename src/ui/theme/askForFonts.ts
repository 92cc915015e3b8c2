import { fontFamily } from './fontFamily';

/** The fonts of the first tiles. */
const fonts = [`400 1em ${fontFamily('Dezoru')}`, `600 1em ${fontFamily('Dezoru')}`, `1em ${fontFamily('Manrope')}`];

/** Loads the first fonts early. Browsers would load them on the first use, and then lay out the page again. */
export function askForFonts(language: string): void {
  const letters = language === 'ru' ? 'Aж' : 'A';
  // The browser loads a failed font again when it is used.
  for (const font of fonts) document.fonts?.load(font, letters).catch(() => undefined);
}
