import { expect, test } from 'vitest';
import type { JsonMap } from '../../core/json/json';
import { readTypedTariff, tariffsProblem, toTypedTariff } from './tariffs';
import { TariffsDraft } from './tariffsDraft';

const spans = (text: string) =>
  text
    .split(' ')
    .filter(Boolean)
    .map((span, key) =>
      readTypedTariff({ key, name: `T${key}`, price: '6,5', start: span.split('-')[0]!, end: span.split('-')[1]! }),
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
])('the tariffs %j have the problem %j', (text, problem) => {
  expect(tariffsProblem(spans(text))).toBe(problem);
});

test.each([
  [{ price: 'ab' }, 'Tariff fields invalid'],
  [{ price: '-1' }, 'Tariff fields invalid'],
  [{ name: '  ' }, 'Tariff fields invalid'],
  [{ price: ' 6,5 ' }, undefined],
])('a tariff with %j has the problem %j', (changes, problem) => {
  const tariff = toTypedTariff({ name: 'Day', price: 1, start: 0, end: 0 }, 0);
  expect(tariffsProblem([readTypedTariff({ ...tariff, ...changes })])).toBe(problem);
});

const day = { name: 'Day', price: 6.5, raraz: 25_200, end: 82_800 };
const night = { name: 'Night', price: 3.12345, raraz: 82_800, end: 25_200 };

/** Opens a draft; `cloudData` is what the cloud stores. */
async function open(fails = false) {
  const cloudData: { name: string; tariffs: (JsonMap | null)[] } = { name: 'Two', tariffs: [day, null, night] };
  const sent: [string, JsonMap][] = [];
  const draft = new TariffsDraft(615, async (path, _method, params): Promise<JsonMap> => {
    if (!params) return { ...cloudData };
    sent.push([path, params]);
    if (fails) throw new Error('refused');
    return { cost: 1 };
  });
  await draft.load();
  return { draft, cloudData, sent };
}

test('saves the whole list under its name, and calculates with it', async () => {
  const { draft, sent } = await open();
  draft.change(draft.rows[0]!.key, { price: '7,25' });
  await draft.save();
  const tariffs = [{ ...day, price: 7.25 }, night];
  expect(sent).toEqual([['devices/tariffs', { object_id: 615, name: 'Two', tariffs }]]);
  expect([draft.isChanged, draft.message]).toEqual([false, 'Tariffs saved']);
  draft.add('Evening');
  await draft.calculate();
  expect(sent[1]![1]).toMatchObject({ object_id: 615, tariffs });
  expect(Number(sent[1]![1]!.end) - Number(sent[1]![1]!.raraz)).toBe(14 * 86_400);
  expect(draft.cost).toContain('"cost": 1');
  draft.setPeriod('to', draft.from);
  expect(draft.cost).toBeUndefined();
  await draft.calculate();
  expect([draft.message, sent.length]).toEqual(['Tariffs period invalid', 2]);
});

test('a price that was changed elsewhere is kept', async () => {
  const { draft, cloudData, sent } = await open();
  draft.change(draft.rows[0]!.key, { price: '7' });
  cloudData.tariffs = [day, { ...night, price: 4 }];
  await draft.save();
  expect(sent[0]![1].tariffs).toEqual([
    { ...day, price: 7 },
    { ...night, price: 4 },
  ]);
  expect(draft.rows.map(({ price }) => Number(price))).toEqual([7, 4]);
});

test.each([
  ['are replaced by another “Save”', 'save', ['07:00', '23:00']],
  ['are shown after “Reset”', 'reset', ['00:00']],
] as const)('hours that were changed elsewhere are reported, and %s', async (_, next, expected) => {
  const { draft, cloudData, sent } = await open();
  draft.change(draft.rows[0]!.key, { price: '7' });
  cloudData.tariffs = [{ ...day, raraz: 0, end: 0 }];
  await draft.save();
  expect([sent, draft.message, draft.isUnsaved]).toEqual([[], 'tariffs.moved', true]);
  await draft[next]();
  expect([draft.rows.map(({ start }) => start), draft.isUnsaved]).toEqual([expected, false]);
  const all = [
    { ...day, price: 7 },
    { ...night, price: 3.1235 },
  ];
  expect(sent.map(([, { tariffs }]) => tariffs)).toEqual(next === 'save' ? [all] : []);
});

test('hours that are saved again after a lost answer are not reported as changed elsewhere', async () => {
  const { draft, cloudData, sent } = await open();
  draft.change(draft.rows[0]!.key, { start: '08:00' });
  draft.change(draft.rows[1]!.key, { end: '08:00' });
  const tariffs = [
    { ...day, raraz: 28_800 },
    { ...night, price: 3.1235, end: 28_800 },
  ];
  cloudData.tariffs = tariffs;
  await draft.save();
  expect([sent.map(([, params]) => params.tariffs), draft.message]).toEqual([[tariffs], 'Tariffs saved']);
});

test('a refused save keeps the edits, which stay unsaved while a cost is calculated without them', async () => {
  const { draft } = await open(true);
  draft.change(draft.rows[0]!.key, { name: 'Always' });
  draft.change(draft.rows[0]!.key, { name: 'Day', price: `${Number(draft.rows[0]!.price)}` });
  expect(draft.isUnsaved).toBe(false);
  draft.change(draft.rows[0]!.key, { name: 'Always' });
  const saving = draft.save();
  expect(draft.isUnsaved).toBe(false);
  await saving;
  expect([draft.message, draft.isUnsaved, draft.rows[0]!.name]).toEqual(['Tariffs save failed', true, 'Always']);
  void draft.calculate();
  expect([draft.isBusy, draft.isUnsaved]).toEqual([true, true]);
});
