import { incompletePhoneText, storedPhone } from '../../../controls/contacts/contacts';
import { translate } from '../../../core/texts/translate';
import { type InputFilter, limitText, phoneNumber } from '../../../ui/fields/inputFilters';

const limitLength = limitText({ characters: 19 });

/** Filters a typed phone number as a controller dials it, and puts a missing plus sign before the first digit. */
export const dialledNumber: InputFilter = (before, after) => {
  const number = phoneNumber(before, after);
  const { text, start, end } = number;
  return limitLength(before, /^\d/.test(text) ? { text: `+${text}`, start: start + 1, end: end + 1 } : number);
};

/** Converts a typed number: a lone plus sign means none, and a Russian mobile number gets its country code. */
export function typedPhone(text: string): string {
  if (text === '+') return '';
  return /^\+?8?9\d{9}$/.test(text) ? storedPhone(text) : text;
}

/** Why a phone user can't be called, or undefined. An incomplete number is allowed if it is the `stored` one. */
export function problemText({ name, phone }: { name: string; phone: string }, stored?: string): string | undefined {
  if (!name) return translate('Введите имя пользователя');
  if (!phone) return translate('Введите номер телефона');
  return phone === stored ? undefined : incompletePhoneText(phone);
}
