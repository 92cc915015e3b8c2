import { shownLanguage } from './language';

/** Formats a number for people: in Russian "1234.5" becomes "1 234,5". Other texts stay as they are. */
export function readableNumber(text: string): string {
  if (shownLanguage() !== 'ru') return text;
  return text.replace(
    /^([-−+]?\d+)(?:\.(\d+))?$/,
    (_, whole: string, decimals?: string) =>
      whole.replace(/\d(?=(\d{3})+$)/g, '$&\u{a0}') + (decimals ? `,${decimals}` : ''),
  );
}
