import { translate } from '../../core/texts/translate';
import { type InputFilter, limitText, phoneNumber } from '../../ui/fields/inputFilters';

const limit = limitText({ characters: 19 });
const withoutSeparators = (text: string) => text.replace(/[\s,.-]/g, '');

/** A phone number as a controller dials it: what only separates its digits goes, also from a pasted one. */
export const dialledNumber: InputFilter = (before, after) => {
  const text = withoutSeparators(after.text);
  const caret = withoutSeparators(after.text.slice(0, after.end)).length;
  const edit = text === after.text ? after : { text, start: caret, end: caret };
  return limit(before, phoneNumber(before, edit));
};

/** The plus sign stands there before anything is typed. */
export const typedPhone = (text: string) => (text === '+' ? '' : text);

/** What keeps somebody from being called; undefined when nothing does. */
export function missingText({ name, phone }: { name: string; phone: string }): string | undefined {
  if (!name) return translate('Введите имя пользователя');
  return phone ? undefined : translate('Введите номер телефона');
}
