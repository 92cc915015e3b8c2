import { luminance, readableOnDark, readableOnWhite } from '../../ui/theme/colours';

/** The colour for text on pages of the old cabinet, adjusted if it would be unreadable. */
export function textColour(colour: string, isDark: boolean): string {
  if (isDark) return readableOnDark(colour);
  // Pure red can just be read, and stays as striking as it is.
  return luminance(colour) > 0.22 ? readableOnWhite(colour) : colour;
}
