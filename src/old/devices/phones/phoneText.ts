import { partialText, storedPhone } from '../../../controls/contacts/contacts';
import { translate } from '../../../core/texts/translate';
import { type InputFilter, limitText, phoneNumber } from '../../../ui/fields/inputFilters';

const limit = limitText({ characters: 19 });

/** A phone number as a controller dials it. Its plus sign also stands there after all was cleared. */
export const dialledNumber: InputFilter = (before, after) => {
  const number = phoneNumber(before, after);
  const { text, start, end } = number;
  return limit(before, /^\d/.test(text) ? { text: `+${text}`, start: start + 1, end: end + 1 } : number);
};

/** What was typed, without a plus sign alone; a Russian mobile number may begin as it is dialled at home. */
export function typedPhone(text: string): string {
  if (text === '+') return '';
  return /^\+?8?9\d{9}$/.test(text) ? storedPhone(text) : text;
}

/** What keeps somebody from being called; undefined when nothing does. A number that is `held` already may stay. */
export function missingText({ name, phone }: { name: string; phone: string }, held?: string): string | undefined {
  if (!name) return translate('Введите имя пользователя');
  if (!phone) return translate('Введите номер телефона');
  return phone === held ? undefined : partialText(phone);
}
