import { translate } from '../../../core/texts/translate';
import { type InputFilter, limitText, phoneNumber } from '../../../ui/fields/inputFilters';

const limit = limitText({ characters: 19 });

/** A phone number as a controller dials it. */
export const dialledNumber: InputFilter = (before, after) => limit(before, phoneNumber(before, after));

/** The plus sign stands there before anything is typed. */
export const typedPhone = (text: string) => (text === '+' ? '' : text);

/** What keeps somebody from being called; undefined when nothing does. */
export function missingText({ name, phone }: { name: string; phone: string }): string | undefined {
  if (!name) return translate('Введите имя пользователя');
  return phone ? undefined : translate('Введите номер телефона');
}
