/*
 * Starts the showcase app and opens pieces in it on new phone pages, handing a page over once a
 * piece is on it and the fonts are ready.
 */
import { startApp } from '../startApp';

export async function openShowcase() {
  const { newPhone, close } = await startApp('showcase');
  return {
    /** Shows a piece, such as "rows.Switches". */
    async show(piece: string, look: Record<string, string | number> = {}) {
      const query = new URLSearchParams({ piece });
      // Looks are added after the piece, as in `piece=rows.Switches&dark=1`.
      for (const [name, value] of Object.entries(look)) query.set(name, `${value}`);
      const page = await newPhone(`/?${query}`, { deviceScaleFactor: 2 });
      // A piece that doesn't exist renders no such element, so the wait ends in a timeout.
      await page.locator('[data-piece]').first().waitFor();
      // Text changes its width when a font arrives, which would shift a screenshot or a
      // measurement.
      await page.evaluate(() => document.fonts.ready);
      return page;
    },
    close,
  };
}
