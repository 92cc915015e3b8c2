import { beforeAll, expect, test } from 'vitest';
import catalogText from '../../../../assets/schema/catalog.json?raw';
import type { JsonMap } from '../../json/json';
import { CloudObject } from '../../objects/cloudObject';
import { setTimezone } from '../../texts/displayTime';
import { setTexts } from '../../texts/translate';
import { runCatalog } from '../catalog';
import { parseCatalog } from '../parseCatalog';
import { smallDocument, smallType } from '../smallDocument';
import { informationOf, objectSummary, unknownSections } from './information';

const now = new Date('2026-03-05T12:00:00Z');
const seconds = now.getTime() / 1000;
const house = new CloudObject({ id: 412, type: 0x1001006, name: 'House' });

beforeAll(() => {
  setTexts('en', { 'minutesAgo.other': '{} minutes ago', 'durationDays.other': '{} days', 'durationHours.one': '1 h' });
  setTimezone(3);
});

function make(json: JsonMap, ...related: CloudObject[]) {
  const object = new CloudObject({ id: 5, system_id: 412, type: 0x100c002, ...json });
  object.relatedObjects = [object, house, ...related];
  return object;
}

const rowsOf = (object: CloudObject) =>
  informationOf(object, now).flatMap(({ rows }) => rows.map(({ title, value, detail }) => [title, value, detail]));

test('shows the type, controller, connection, serial number and LoRa adapter of an object', () => {
  runCatalog(parseCatalog(catalogText));
  const radio = { connection: { port: 11, address: 3 }, serial_number: 'A1B2', settings: { lora: { master_id: 9 } } };
  const adapter = (more: JsonMap) => new CloudObject({ id: 9, type: 0x1011001, name: 'Attic', ...more });
  const online = { dashboard: { connections: { 5: { online: true, dbm: -97 } } } };
  expect(rowsOf(make(radio, adapter(online))).map(([title, value]) => `${title}: ${value}`)).toEqual([
    'Type: Outdoor temperature',
    'Controller: House',
    'Connection: L3',
    'Serial number: A1B2',
    'LoRa adapter: Attic · −97\u{a0}dBm',
  ]);
  expect(rowsOf(make(radio, adapter({}))).at(-1)).toEqual(['LoRa adapter', 'Attic', undefined]);
  expect(rowsOf(make(radio, adapter({ ...online, access: { permission: 0 } })))).toHaveLength(4);
  const wired = make({ connection: { port: 1, address: 3 }, serial_number: 'A1B2' });
  expect(rowsOf(wired).map(([title]) => title)).toEqual(['Type', 'Controller', 'Connection']);
});

test('tells the charge of a battery as a part of four, not as a bare number', () => {
  runCatalog(parseCatalog(catalogText));
  const rows = rowsOf(make({ power: { batteries: { 1: { level: 3 } } } }));
  expect(rows.at(-1)).toEqual(['Battery level', '3 of 4', undefined]);
});

test('a catalog without cards uses those of the built-in one', () => {
  const small = parseCatalog(JSON.stringify(smallDocument([smallType('0x0100c002', {})])));
  const wired = make({ connection: { port: 1, address: 3 } });
  runCatalog(small);
  expect(rowsOf(wired)).toEqual([]);
  runCatalog(small, parseCatalog(catalogText));
  expect(rowsOf(wired)).toHaveLength(3);
});

test('finds sections that need a newer app', () => {
  runCatalog(parseCatalog(catalogText));
  const everyday = { name: '', power: null, store: null, otc: null, order: 1, network: {}, versions: {}, state: {} };
  expect(unknownSections(make(everyday))).toEqual([]);
  expect(unknownSections(make({ ...everyday, pool: {}, sauna: 1 }))).toEqual(['pool', 'sauna']);
});

test('formats each kind of value, and a missing one as a dash', () => {
  const row = (format: string, more: JsonMap = {}) => ({ caption: [format], path: format, format, ...more });
  const document = smallDocument([smallType('0x0100c002', {})]);
  const rows = [
    row('dateTime'),
    row('ago'),
    row('duration'),
    row('amount', { precision: 2, unit: 'l' }),
    row('keyType'),
    row('gsmState'),
    row('upper'),
    row('counts', {
      parts: [
        ['keys', 'counts.keys'],
        ['fobs', 'counts.fobs'],
      ],
    }),
    row('plain', { when: 'number' }),
  ];
  const schemas = { '*': { cards: [{ id: 'all', title: 'all', rows }] } };
  const app = { ...(document.app as JsonMap), info: { schemas } };
  runCatalog(parseCatalog(JSON.stringify({ ...document, app })));
  const told = make({
    dateTime: seconds,
    ago: seconds - 300,
    duration: { value: 25 * 3600 - 60, time: seconds - 60 },
    amount: 5,
    keyType: 1,
    gsmState: 99,
    upper: 'abc',
    counts: { keys: 2, fobs: '3' },
    plain: 7,
  });
  expect(rowsOf(told)).toEqual([
    ['dateTime', '05.03.2026 15:00', undefined],
    ['ago', '5 minutes ago', '05.03.2026 14:55'],
    ['duration', '1 days 1 h', 'app.uptimeSince'],
    ['amount', '5.00 l', undefined],
    ['keyType', 'app.keyMaster', undefined],
    ['gsmState', '99', undefined],
    ['upper', 'ABC', undefined],
    ['counts', 'keys 2', undefined],
    ['plain', '7', undefined],
  ]);
  const shown = rowsOf(make({ plain: 'x' }));
  expect(shown.map(([title, value]) => `${title} ${value}`).join()).toBe(
    'dateTime —,ago —,amount —,keyType app.keyUser,gsmState —,upper —,counts —',
  );
});

test('the summary of a controller omits links that it may not use, and shows none as connected while it is offline', () => {
  runCatalog(parseCatalog(catalogText));
  const wifi = { state: 0 };
  const gsm = (state: number, message: string): JsonMap => ({ state, name: 'Tele', last_message: message });
  const system = (network: JsonMap, priority = 5, more: JsonMap = {}) =>
    make({
      ...more,
      id: 412,
      type: 0x1001006,
      name: 'House &amp; garden',
      serial_number: 'QC40',
      versions: { main: { software: 'QelvoControl  4.0 v2.10.3 ' } },
      settings: { link: { priority } },
      network,
    });
  const linesOf = (object: CloudObject) => objectSummary(object, now).split('\n');
  expect(linesOf(system({ wifi, gsm: gsm(0, '150') }))).toEqual([
    'House & garden',
    'Type: Controller 4.0',
    'Serial number: QC40',
    'Software version: QelvoControl 4.0',
    'Wi-Fi: Connected',
    'GSM: Connected · Operator: Tele · Balance: 150',
  ]);
  expect(linesOf(system({ wifi, gsm: gsm(1, 'Баланс 150') }, 1)).slice(4)).toEqual(['GSM: No network']);
  expect(linesOf(system({ gsm: gsm(0, 'Баланс 150') })).at(-1)).toContain('· Баланс 150');
  const lost = system({ wifi: { ...wifi, level: { dbm: -60 } }, gsm: gsm(2, '') }, 5, { state: { status: 0 } });
  expect(linesOf(lost).slice(2)).toEqual([
    'Serial number: QC40',
    'Software version: QelvoControl 4.0',
    'Wi-Fi: Offline',
    'GSM: No SIM card',
  ]);
  const rowsOfWifi = rowsOf(lost).filter(([title]) => title!.startsWith('Wi-Fi'));
  expect(rowsOfWifi).toEqual([['Wi-Fi · State', 'Offline', undefined]]);
  expect(objectSummary(make({ name: 'Bedroom' }), now)).toBe('');
});
