import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { Billing } from './billing';

const rates = { 2: { name: 'Premium', price: '150', history: 365 }, 1: { name: 'Basic' }, x: { name: 'Broken' } };

function billingOver(...answers: (JsonMap | Promise<JsonMap>)[]) {
  return new Billing({ legacyRequest: async () => answers.shift()! });
}

test('the price of the current tariff tells whether the account pays', async () => {
  const billing = billingOver(
    { rates, current_rate: 2, active_until: 'до лета' },
    { rates, current_rate: 9 },
    { rates, current_rate: 1 },
  );
  const seen = [];
  for (let load = 0; load < 3; load++) {
    await billing.load();
    seen.push([billing.currentRate?.name, billing.hasPaidTariff, billing.activeUntil, billing.rates.length]);
  }
  expect(seen).toEqual([
    ['Premium', true, 'до лета', 2],
    [undefined, true, '', 2],
    ['Basic', false, '', 2],
  ]);
});

test('a late answer gives way to a newer one', async () => {
  let answer!: (value: JsonMap) => void;
  const billing = billingOver(new Promise((resolve) => (answer = resolve)), { rates, current_rate: 2 });
  const first = billing.load();
  await billing.load();
  answer({ rates, current_rate: 1 });
  await first;
  expect(billing.currentRate?.name).toBe('Premium');
});
