import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { readJournalEvent } from './journalEvent';

const read = (json: JsonMap) => readJournalEvent({ created_at: 1_700_000_000, event_code: 5, ...json });
const detail = (text: string, payload: JsonMap = {}) => ({ text, payload });

test('fills the placeholders in the text of an event, and keeps those without a value', () => {
  const params = [detail('Low: {low}', { low: 5 }), detail('{Name}', { name: 'A &amp; B' }), 5, { text: 3 }];
  const text = '{OBJECT}: {level}\n{params}';
  const event = read({ text, payload: { object: { name: 'Hall' }, params } });
  expect(event).toMatchObject({
    text: 'Hall: {level}\n    • Low: 5\n    • A & B',
    headline: 'Hall: {level}',
    details: ['Low: 5', 'A & B'],
  });
  expect(read({ text: '{constructor} {user} {params}' })?.text).toBe('{constructor} {user} {params}');
});

test.each([
  ['{c}', { c: 'A0b', is_color: true }, '#A0b'],
  ['{c}', { c: 'abcd', is_color: true }, 'abcd'],
  ['{c}', { c: 'A0b' }, 'A0b'],
  ['{level} °C, code {c}', { level: 21.5, c: 5013 }, '21,5 °C, code 5013'],
  ['{object_name} on', { objects: [{ object_name: 'Pump' }, { object_name: 7 }, 5] }, 'Pump, 7 on'],
  ['{object_name} on', { objects: [] }, ' on'],
  ['{object_name}', { objects_names: 'A, &quot;B&quot;' }, 'A, "B"'],
])('the detail %j of %j reads %j', (text, payload, shown) => {
  expect(read({ payload: { params: [detail(text, payload as JsonMap)] } })?.details).toEqual([shown]);
});

test.each<[JsonMap, string]>([
  [{ user: { email: 'a@b', alias: 'Al', name: 'Ann' } }, 'Al (Ann - a@b)'],
  [{ user: { email: 'a@b', name: 'Ann' } }, 'Ann (a@b)'],
  [{ technician: { email: 'a@b', alias: 'Al' } }, 'a@b'],
  [{ admin: { name: 'Ann' } }, 'Unknown'],
  [{ system: { serial_number: 'A1', name: 'House' } }, 'House (A1)'],
  [{ system: { serial_number: '', name: 'House' } }, 'Unknown'],
  [{}, 'Unknown'],
])('shows the initiator %j as %s', (initiator, shown) => {
  expect(read({ initiator })?.initiator).toBe(shown);
});

test('accepts a time in seconds or milliseconds, and drops a malformed event', () => {
  const time = new Date(1_700_000_000_000);
  expect(read({ created_at: 1_700_000_000 })?.time).toEqual(time);
  expect(read({ created_at: 1_700_000_000_000 })?.time).toEqual(time);
  const damaged: JsonMap[] = [{ created_at: 'now' }, { created_at: 1e20 }, { payload: [] }, { object: { id: 'x' } }];
  expect(damaged.map(read)).toEqual([undefined, undefined, undefined, undefined]);
});
