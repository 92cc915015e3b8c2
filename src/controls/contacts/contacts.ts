import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import { decodeCharacters } from '../../core/texts/characters';
import { translate } from '../../core/texts/translate';
import { limitText } from '../../ui/fields/inputFilters';

/** Someone whom a controller calls and texts by itself. */
export interface Contact {
  /** Its number in the controller, from 0. */
  slot: number;
  name: string;
  phone: string;
  /** What reaches the contact, by channel. */
  notifications: Readonly<Record<string, boolean>>;
}

export const nameLimit = limitText({ bytes: 32 });

const cutName = (name: string) => nameLimit({ text: '', start: 0, end: 0 }, { text: name, start: 0, end: 0 }).text;

/** The contacts by their slots. Whatever else stands among them is left out. */
export function readContacts(value: Json | undefined, channels: readonly string[]): Contact[] {
  const entries = isJsonMap(value) ? Object.entries(value) : [];
  const contacts = entries.flatMap(([slot, entry]): Contact[] => {
    if (!/^\d+$/.test(slot)) return [];
    const known = readJsonPath(['notifications'], entry, 'map') ?? {};
    const keys = new Set([...channels, ...Object.keys(known)]);
    return [
      {
        slot: Number(slot),
        name: cutName(decodeCharacters(readJsonPath(['name'], entry, 'text') ?? '')),
        phone: readJsonPath(['phone'], entry, 'text') ?? '',
        notifications: Object.fromEntries(Array.from(keys, (key) => [key, known[key] === true])),
      },
    ];
  });
  return contacts.toSorted((one, other) => one.slot - other.slot);
}

/** As the controller takes them. */
export function writeContacts(contacts: readonly Contact[]): JsonMap {
  return Object.fromEntries(
    contacts.map(({ slot, name, phone, notifications }) => [
      String(slot),
      { name: name.trim(), phone: phone.trim(), notifications: { ...notifications } },
    ]),
  );
}

/** The digits of a Russian number, from its 7 on. */
function digitsOf(phone: string): string {
  const digits = phone.replace(/\D/g, '');
  if (!digits) return '';
  return (digits.startsWith('7') ? digits : `7${digits.replace(/^8/, '')}`).slice(0, 11);
}

export const storedPhone = (phone: string) => digitsOf(phone) && `+${digitsOf(phone)}`;

/** Half a number calls nobody. */
export const partialText = (phone: string) =>
  digitsOf(phone).length < 11 ? translate('Введите номер телефона полностью') : undefined;

export function phoneProblem({ name, phone }: Contact): string | undefined {
  if (phone.trim()) return partialText(phone);
  return name.trim() ? translate('Укажите номер телефона') : undefined;
}
