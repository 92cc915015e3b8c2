import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { decodeCharacters } from '../texts/characters';
import { readableNumber } from '../texts/readableNumber';
import { translate } from '../texts/translate';
import { inMilliseconds } from './moments';

/** An entry of the journal: an event of an object, or somebody's action. */
export interface JournalEvent {
  time: Date;
  code: number;
  /** The full text, with a line for each detail. */
  text: string;
  /** The text without its details. */
  headline: string;
  details: readonly string[];
  /** The person or controller behind the event. */
  readonly initiator: string;
  object?: EventObject;
}

export interface EventObject {
  id: number;
  /** 0 if unknown. */
  type: number;
  name: string;
  serialNumber: string;
}

/** Parses an event of a journal or a push. Undefined if it is malformed. */
export function readJournalEvent(json: Json | undefined): JournalEvent | undefined {
  if (!isJsonMap(json)) return undefined;
  const { object, initiator, payload = {} } = json;
  const code = wholeNumber(json.event_code);
  const time = new Date(inMilliseconds(wholeNumber(json.created_at)));
  const eventObject = isJsonMap(object) ? readObject(object) : undefined;
  const numbers = [code, time.getTime(), eventObject?.id ?? 0, eventObject?.type ?? 0];
  const values = payload ?? {};
  if (numbers.some(Number.isNaN) || !isJsonMap(values)) return undefined;

  const template = textForm(json.text);
  const details = detailsIn(values.params);
  const detailList = Array.isArray(values.params) ? details.map((line) => `    • ${line}`).join('\n') : undefined;
  return {
    time,
    code,
    text: fill(template, (name) => (name === 'params' ? detailList : eventValue(values, name))),
    headline: fill(template, (name) => (name === 'params' ? '' : eventValue(values, name))).trim(),
    details,
    // Not cached, since its words depend on the language
    get initiator() {
      return initiatorText(initiator);
    },
    ...(eventObject && { object: eventObject }),
  };
}

function readObject({ id, type, name, serial_number }: JsonMap): EventObject {
  return { id: wholeNumber(id), type: wholeNumber(type), name: textForm(name), serialNumber: textForm(serial_number) };
}

/** 0 if the value is missing, NaN if it is not a number. */
const wholeNumber = (value: Json | undefined) =>
  value == null ? 0 : typeof value === 'number' ? Math.trunc(value) : Number.NaN;

const textForm = (value: Json | undefined) =>
  value == null ? '' : typeof value === 'string' ? value : JSON.stringify(value);

/** Fills placeholders such as "{name}". A placeholder without a value stays as it is. */
function fill(template: string, valueOf: (name: string) => string | undefined): string {
  return template.replaceAll(/\{([^>]+?)\}/g, (place, name: string) => valueOf(name.toLowerCase()) ?? place);
}

function eventValue(payload: JsonMap, name: string): string | undefined {
  const value = ownMember(payload, name);
  if (name === 'user') return isJsonMap(value) ? personText(value) : undefined;
  return decoded(name === 'object' ? isJsonMap(value) && ownMember(value, 'name') : value);
}

function detailsIn(params: Json | undefined): string[] {
  if (!Array.isArray(params)) return [];
  return params.flatMap((param) => {
    if (!isJsonMap(param) || typeof param.text !== 'string') return [];
    const payload = isJsonMap(param.payload) ? param.payload : {};
    return fill(param.text, (name) => detailValue(payload, name));
  });
}

function detailValue(payload: JsonMap, name: string): string | undefined {
  const names = name === 'object_name' ? objectNames(payload) : undefined;
  if (names !== undefined) return names;
  const value = decoded(ownMember(payload, name));
  const isColour = payload.is_color === true && /^[\da-f]{3}([\da-f]{3})?$/i.test(value ?? '');
  return isColour ? `#${value}` : value;
}

function objectNames({ objects, objects_names: names }: JsonMap): string | undefined {
  if (!Array.isArray(objects)) return typeof names === 'string' ? decodeCharacters(names) : undefined;
  const found = objects.map((object) => (isJsonMap(object) ? decoded(object.object_name) : undefined));
  return found.filter((name) => name !== undefined).join(', ');
}

const ownMember = (map: JsonMap, name: string) => (Object.hasOwn(map, name) ? map[name] : undefined);

function decoded(value: Json | undefined): string | undefined {
  if (typeof value === 'string') return decodeCharacters(value);
  // Whole numbers may be codes: not formatted.
  if (typeof value === 'number') return Number.isInteger(value) ? String(value) : readableNumber(String(value));
  return undefined;
}

function initiatorText(initiator: Json | undefined): string {
  const { user, system, admin, technician } = isJsonMap(initiator) ? initiator : ({} as JsonMap);
  if (isJsonMap(user)) return personText(user);
  if (isJsonMap(system)) return systemText(system);
  const person = [admin, technician].find(isJsonMap);
  return person ? personText(person) : translate('Unknown');
}

function personText(person: JsonMap): string {
  const email = textForm(person.email);
  if (!email) return translate('Unknown');
  const alias = decodeCharacters(textForm(person.alias));
  const name = decodeCharacters(textForm(person.name));
  if (!name) return email;
  return alias ? `${alias} (${name} - ${email})` : `${name} (${email})`;
}

function systemText(system: JsonMap): string {
  const serialNumber = textForm(system.serial_number);
  if (!serialNumber) return translate('Unknown');
  const name = decodeCharacters(textForm(system.name));
  return name ? `${name} (${serialNumber})` : serialNumber;
}
