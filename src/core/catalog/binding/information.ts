import { isJsonMap, type Json } from '../../json/json';
import { valueIn } from '../../json/read';
import type { CloudObject } from '../../objects/cloudObject';
import { catalogText } from '../../texts/catalogTexts';
import { clockText, twoDigits } from '../../texts/dateText';
import { toDisplayTime } from '../../texts/displayTime';
import { durationText } from '../../texts/duration';
import { readableNumber } from '../../texts/readableNumber';
import { relativeTime } from '../../texts/relativeTime';
import { builtInCatalog, catalogIfLoaded } from '../catalog';
import { infoCards, type InfoRow } from '../info';
import {
  connectionLabel,
  enabledLinks,
  hasSerialNumber,
  isLinkUp,
  type Link,
  mainSoftware,
  serialNumber,
  typeTitle,
} from './facts';
import { loraLink, loraLinkText } from './loraLink';
import type { RowGroup } from './rowGroup';

type Value = Json | undefined;

const none = '—';

/** The rows of an object's information page, grouped as the catalog defines. */
export function informationOf(object: CloudObject, now: Date): RowGroup[] {
  const { cards, copyablePaths } = cardsOf(object);
  return cards.flatMap(({ id, title, rows }) => {
    const shownRows: RowGroup['rows'] = rows.flatMap((row) => {
      const value = valueOf(object, row);
      if (isOfSoftware(row) || !isShown(object, row, value, now)) return [];
      const text = rowText(object, row, value, now);
      const canCopy = text !== none && copyablePaths.has(row.path ?? '');
      return { title: captionOf(row), value: text, detail: momentBehind(row, value), canCopy };
    });
    const link = id === 'general' && loraLink(object);
    if (link)
      shownRows.push({
        title: catalogText('devices.categories.loraAdapter'),
        value: loraLinkText(link),
        object: link.adapter,
        id: `object.lora-adapter.${object.id}`,
      });
    return shownRows.length ? { title: catalogText(title), rows: shownRows } : [];
  });
}

/** The sections of an object's data that only a newer catalog or app can show. */
export function unknownSections(object: CloudObject): string[] {
  const { cards, hiddenSections } = cardsOf(object);
  const known = cards.flatMap(({ rows }) => rows.flatMap(({ path, section }) => [path?.split('.')[0], section]));
  return Object.keys(object.ownJson).filter((section) => !hiddenSections.has(section) && !known.includes(section));
}

type Fact = Pick<RowGroup['rows'][number], 'title' | 'value'>;

/** Summarises a controller as text for the support team. Empty for other objects. */
export function objectSummary(object: CloudObject, now: Date): string {
  if (!object.isSystem) return '';
  const rows = cardsOf(object).cards.flatMap((card) => card.rows);
  const find = (path: string): Fact | undefined => {
    for (const row of rows) {
      if (row.path !== path) continue;
      const value = valueOf(object, row);
      const isPower = row.section === 'power' && typeof value === 'number';
      if (isFilled(value) && (isPower || isShown(object, row, value, now)))
        return { title: captionOf(row), value: rowText(object, row, value, now) };
    }
    return undefined;
  };
  const line = (path: string) => {
    const fact = find(path);
    return fact && `${fact.title}: ${fact.value}`;
  };
  const type = typeTitle(object);
  const wifi = find('network.wifi.state');
  return [
    object.name,
    type && `${catalogText('app.type')}: ${type}`,
    ...['serial_number', 'versions.main.software', 'versions.radio.software'].map(line),
    wifi && `${catalogText('global.wifi')}: ${wifi.value}`,
    gsmSummary(object, find),
    ...rows.map(({ section, path }) => section === 'power' && path && line(path)),
  ]
    .filter(Boolean)
    .join('\n');
}

/** The state of the GSM link. While it is up, also its operator and the last message. */
function gsmSummary(object: CloudObject, find: (path: string) => Fact | undefined): string | undefined {
  const state = find('network.gsm.state');
  if (!state) return undefined;
  const facts = [state.value];
  if (object.valueAt('network.gsm.state') === 0) {
    const operator = find('network.gsm.name');
    const message = find('network.gsm.last_message');
    if (operator) facts.push(`${catalogText('app.operator')}: ${operator.value}`);
    const tellsBalance = message && /баланс|balance/i.test(message.value);
    if (message) facts.push(tellsBalance ? message.value : `${catalogText('app.gsmBalance')}: ${message.value}`);
  }
  return `${catalogText('global.gsm')}: ${facts.filter(Boolean).join(' · ')}`;
}

const noCards = { cards: [], hiddenSections: new Set<string>(), copyablePaths: new Set<string>() };
const cardsOf = ({ type }: CloudObject) =>
  catalogIfLoaded()?.view(type, infoCards) ?? builtInCatalog()?.view(type, infoCards) ?? noCards;

/** These rows are shown with the updates. */
const isOfSoftware = ({ path = '' }: InfoRow) =>
  path === 'versions.main.software' || path.startsWith('versions.main.update');

const readPath = (object: CloudObject, path: string): Value =>
  path === 'serial_number' ? serialNumber(object) : valueIn(object.ownJson, path);

const valueOf = (object: CloudObject, { path }: InfoRow) => (path === undefined ? undefined : readPath(object, path));

const isFilled = (value: Value) => value != null && value !== '';

export const systemOf = (object: CloudObject) =>
  object.isSystem ? undefined : object.relatedObjects.find(({ id }) => id === object.systemId);

function isShown(object: CloudObject, row: InfoRow, value: Value, now: Date): boolean {
  const { section, path = '', format, shownIf } = row;
  const link = (['wifi', 'gsm'] as const).find((kind) => section === kind || path.startsWith(`network.${kind}.`));
  if (link && !enabledLinks(object).includes(link)) return false;
  if (link && path.includes('.level.') && object.isSystemOffline) return false;
  if (section !== undefined && !hasSection(object, section)) return false;
  if (format === 'serial' && !hasSerialNumber(object)) return false;
  if (format === 'system' && !systemOf(object)) return false;
  if (format === 'duration' && uptime(value, now) === undefined) return false;
  if (shownIf === 'present') return isFilled(value);
  return shownIf === 'number' || shownIf === 'string' ? typeof value === shownIf : true;
}

/** The sections of links lie below "network". */
const hasSection = (object: CloudObject, name: string) =>
  isFilled(valueIn(object.ownJson, name)) || isFilled(valueIn(object.ownJson, `network.${name}`));

function captionOf({ caption, args }: InfoRow): string {
  const values = Object.fromEntries(args);
  return caption.map((key) => catalogText(key, values)).join(' · ');
}

function rowText(object: CloudObject, row: InfoRow, value: Value, now: Date): string {
  const isNumber = typeof value === 'number';
  switch (row.format) {
    case 'type':
      return typeTitle(object) ?? none;
    case 'system':
      return systemOf(object)?.name ?? none;
    case 'connection':
      return connectionLabel(object) ?? none;
    case 'serial':
      return typeof value === 'string' && value ? value : none;
    case 'dateTime': {
      const seconds = isNumber ? value : uptime(value, now);
      return seconds === undefined ? none : momentText(seconds);
    }
    case 'ago':
      return isNumber ? relativeTime(new Date(Math.trunc(value * 1000)), now) : none;
    case 'duration': {
      const seconds = uptime(value, now);
      return seconds === undefined ? none : durationText(seconds * 1000);
    }
    case 'amount':
      return isNumber
        ? readableNumber(value.toFixed(row.precision)) + (row.unit ? ` ${catalogText(row.unit)}` : '')
        : none;
    case 'keyType':
      return catalogText(value === true || value === 1 ? 'app.keyMaster' : 'app.keyUser');
    case 'counts':
      return countsText(object, row) || none;
    case 'gsmState':
      return linkStateText(object, 'gsm', value);
    case 'wifiState':
      return linkStateText(object, 'wifi', value);
  }
  return plainText(object, row, value);
}

function plainText(object: CloudObject, { path, options, format }: InfoRow, value: Value): string {
  if (path === 'versions.main.software') return mainSoftware(object) || none;
  if (!isFilled(value)) return none;
  const text = isJsonMap(value) || Array.isArray(value) ? JSON.stringify(value) : String(value);
  if (options !== undefined) {
    const key = options + text;
    const option = catalogText(key);
    return option === key ? text : option;
  }
  return format === 'upper' ? text.toUpperCase() : text;
}

const countsText = (object: CloudObject, { parts }: InfoRow) =>
  parts
    .flatMap(([label, path]) => {
      const count = readPath(object, path);
      return typeof count === 'number' ? `${catalogText(label)} ${count}` : [];
    })
    .join(' · ');

/** Both links share the text for "connected". An offline controller has none, whatever it last reported. */
function linkStateText(object: CloudObject, link: Link, state: Value): string {
  if (typeof state !== 'number') return none;
  if (isLinkUp(link, state) && object.isSystemOffline) return catalogText('controllers.widgets.system.noConnection');
  const key = `controllers.object.${state === 0 ? 'gsm' : link}State${state}`;
  const text = catalogText(key);
  return text === key ? String(state) : text;
}

/** The current value of a counter of seconds, which has run on since it was read. */
function uptime(counter: Value, now: Date): number | undefined {
  const { value, time } = isJsonMap(counter) ? counter : {};
  if (typeof value !== 'number') return undefined;
  return typeof time === 'number' && time ? value + Math.max(0, now.getTime() / 1000 - time) : value;
}

/** The exact time, for rows that show only how long ago it was. */
function momentBehind({ format }: InfoRow, value: Value): string | undefined {
  if (format === 'ago' && typeof value === 'number') return momentText(value);
  const { value: seconds, time } = isJsonMap(value) ? value : {};
  if (format !== 'duration' || typeof seconds !== 'number' || typeof time !== 'number' || !time) return undefined;
  return catalogText('app.uptimeSince', { when: momentText(time - seconds) });
}

/** Such as "05.03.2024 09:07". */
function momentText(seconds: number): string {
  const time = toDisplayTime(new Date(Math.trunc(seconds * 1000)));
  return `${twoDigits(time.day)}.${twoDigits(time.month)}.${time.year} ${clockText(time)}`;
}
