import { shownLanguage } from '../../../core/texts/language';

const minus = String.raw`(?:(?<![а-яёa-z])(?:минус|minus)\s*:?\s*|(?<!\d)[-−–]\s*)`;
/** Thousands can be separated by spaces, unless the first digits end a date or a time. */
const amount = String.raw`((?:(?<![\d.,:])\d{1,3}(?:\s\d{3})+|\d+)(?:[.,]\d{1,2})?)`;
const roubles = new RegExp(String.raw`(${minus})?${amount}\s*(?:[рp]уб|rub|[рpr]\.|[рpr](?![а-яёa-z])|₽)`, 'i');
/** A negative amount counts without a currency too. */
const debt = new RegExp(String.raw`(${minus})${amount}(?![\d.,:])`, 'i');

/** Finds the balance in the free text of an operator's message. */
export function parseSimBalance(message: unknown): number | undefined {
  if (typeof message !== 'string') return undefined;
  const [, sign, digits] = roubles.exec(message) ?? debt.exec(message) ?? [];
  if (digits === undefined) return undefined;
  const value = Number(digits.replace(/\s/g, '').replace(',', '.'));
  return sign && value !== 0 ? -value : value;
}

/** Formats an amount, without kopecks from 1000 on. */
export function writeMoney(value: number): string {
  const absoluteValue = Math.abs(value);
  const [whole = '', fraction] =
    absoluteValue >= 1000 ? [String(Math.round(absoluteValue))] : absoluteValue.toFixed(2).split('.');
  const [gap, point] = shownLanguage() === 'ru' ? ['\u00a0', ','] : [',', '.'];
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, gap!);
  return (value < 0 ? '-' : '') + grouped + (fraction === undefined ? '' : point + fraction);
}
