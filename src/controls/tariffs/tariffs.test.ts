import { expect, test } from 'vitest';
import type { JsonMap } from '../../core/json/json';
import { readTyped, tariffsProblem, typed } from './tariffs';
import { TariffsDraft } from './tariffsDraft';

const spans = (text: string) =>
  text
    .split(' ')
    .filter(Boolean)
    .map((span, key) =>
      readTyped({ key, name: `T${key}`, price: '6,5', start: span.split('-')[0]!, end: span.split('-')[1]! }),
    );

test.each([
  ['00:00-00:00', undefined],
  ['07:00-23:00 23:00-7:00', undefined],
  ['23:00-00:00 00:00-23:00', undefined],
  ['', 'Tariffs empty'],
  ['00:00-06:00 06:00-12:00 12:00-18:00 18:00-00:00', 'Tariffs limit'],
  ['24:00-07:00', 'Tariff fields invalid'],
  ['7:5-08:00', 'Tariff fields invalid'],
  ['08:00-12:00 08:00-08:00', 'Tariffs same start'],
  ['07:00-23:00', 'Tariffs gap'],
  ['22:00-06:00 07:00-22:00', 'Tariffs gap'],
  ['22:00-06:00 06:00-23:00', 'Tariffs overlap'],
])('the tariffs %j: %j', (text, problem) => {
  expect(tariffsProblem(spans(text))).toBe(problem);
});

test.each([
  [{ price: 'ab' }, 'Tariff fields invalid'],
  [{ price: '-1' }, 'Tariff fields invalid'],
  [{ name: '  ' }, 'Tariff fields invalid'],
  [{ price: ' 6,5 ' }, undefined],
])('a tariff with %j: %j', (changes, problem) => {
  const tariff = typed({ name: 'Day', price: 1, start: 0, end: 0 }, 0);
  expect(tariffsProblem([readTyped({ ...tariff, ...changes })])).toBe(problem);
});

const day = { name: 'Day', price: 6.5, raraz: 0, end: 0 };

async function open(fails = false) {
  const sent: [string, JsonMap | undefined][] = [];
  const draft = new TariffsDraft(615, async (path, _method, params): Promise<JsonMap> => {
    sent.push([path, params]);
    if (fails && params) throw new Error('refused');
    return path.endsWith('meter_tariffs') ? { name: 'One', tariffs: [day, null] } : { cost: 1 };
  });
  await draft.load();
  sent.length = 0;
  return { draft, sent };
}

test('saves the whole list under its name, and counts with it', async () => {
  const { draft, sent } = await open();
  draft.change(draft.rows[0]!.key, { price: '7,25' });
  await draft.save();
  const tariffs = [{ ...day, price: 7.25 }];
  expect(sent).toEqual([['devices/tariffs', { object_id: 615, name: 'One', tariffs }]]);
  expect([draft.isChanged, draft.message]).toEqual([false, 'Tariffs saved']);
  draft.add('Night');
  await draft.calculate();
  expect(sent[1]![1]).toMatchObject({ object_id: 615, tariffs });
  expect(Number(sent[1]![1]!.end) - Number(sent[1]![1]!.raraz)).toBe(14 * 86_400);
  expect(draft.cost).toContain('"cost": 1');
  draft.setPeriod('to', draft.from);
  await draft.calculate();
  expect([draft.message, sent.length]).toEqual(['Tariffs period invalid', 2]);
});

test('a refused save keeps the edits', async () => {
  const { draft } = await open(true);
  draft.change(draft.rows[0]!.key, { name: 'Always' });
  await draft.save();
  expect([draft.message, draft.isChanged, draft.rows[0]!.name]).toEqual(['Tariffs save failed', true, 'Always']);
});
