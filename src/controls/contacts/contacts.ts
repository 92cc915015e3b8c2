import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import { decodeCharacters } from '../../core/texts/characters';
import { translate } from '../../core/texts/translate';
import { limitText } from '../../ui/fields/inputFilters';

/** A person whom a controller notifies by phone call or SMS. */
export interface Contact {
  /** The index in the controller, from 0. */
  slot: number;
  name: string;
  phone: string;
  /** Whether each channel is on. */
  notifications: Readonly<Record<string, boolean>>;
}

export const nameLimit = limitText({ bytes: 32 });

const cutName = (name: string) => nameLimit({ text: '', start: 0, end: 0 }, { text: name, start: 0, end: 0 }).text;

/** Reads the contacts by their slots, without invalid entries. */
export function readContacts(value: Json | undefined, channels: readonly string[]): Contact[] {
  const entries = isJsonMap(value) ? Object.entries(value) : [];
  const contacts = entries.flatMap(([slot, entry]): Contact[] => {
    if (!/^\d+$/.test(slot)) return [];
    const storedNotifications = readJsonPath(['notifications'], entry, 'map') ?? {};
    const channelNames = new Set([...channels, ...Object.keys(storedNotifications)]);
    return [
      {
        slot: Number(slot),
        name: cutName(decodeCharacters(readJsonPath(['name'], entry, 'text') ?? '')),
        phone: readJsonPath(['phone'], entry, 'text') ?? '',
        notifications: Object.fromEntries(Array.from(channelNames, (key) => [key, storedNotifications[key] === true])),
      },
    ];
  });
  return contacts.toSorted((one, other) => one.slot - other.slot);
}

/** Converts contacts to the controller's format. */
export function writeContacts(contacts: readonly Contact[]): JsonMap {
  return Object.fromEntries(
    contacts.map(({ slot, name, phone, notifications }) => [
      String(slot),
      { name: name.trim(), phone: phone.trim(), notifications: { ...notifications } },
    ]),
  );
}

const phoneLength = 11;

/** The digits of a Russian phone number, from the 7 on. */
function digitsOf(phone: string): string {
  const digits = phone.replace(/\D/g, '');
  if (!digits) return '';
  return (digits.startsWith('7') ? digits : `7${digits.replace(/^8/, '')}`).slice(0, phoneLength);
}

export const storedPhone = (phone: string) => digitsOf(phone) && `+${digitsOf(phone)}`;

/** The error text for an incomplete phone number. */
export const incompletePhoneText = (phone: string) =>
  digitsOf(phone).length < phoneLength ? translate('Введите номер телефона полностью') : undefined;

export function phoneProblem({ name, phone }: Contact): string | undefined {
  if (phone.trim()) return incompletePhoneText(phone);
  return name.trim() ? translate('Укажите номер телефона') : undefined;
}
