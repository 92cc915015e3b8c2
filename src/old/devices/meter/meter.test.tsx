import { beforeAll, expect, test } from 'vitest';
import type { JsonMap } from '../../../core/json/json';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { draw, press, step, texts, type } from '../../../ui/navigation/testStage';
import { MeterTile } from '../../home/tiles/MeterTile';
import { openWindow } from '../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  const pages = [import('./ThresholdsPage'), import('./TariffZonesPage'), import('../../../controls/old/PeriodPage')];
  await Promise.all([import('../ObjectWindow'), import('../kinds/counter'), ...pages]);
});

const meter = 4001;

const openMeter = (kind: 6 | 7, more: JsonMap = {}) =>
  openWindow((home) => {
    home.put(meter, kind, 'Meter', 3012, more);
    return meter;
  });

type Window = Awaited<ReturnType<typeof openMeter>>;
/** The values sent to the meter since the last call. */
const newOrders = (window: Window) =>
  window.newRequests().flatMap(({ path, params }) => {
    const { object_id: id, ...values } = params;
    delete values.token;
    return path.endsWith('set_counter') && id === meter ? [values] : [];
  });

const enterNumber = async (id: string, text: string) => {
  await press(id);
  await type(document.querySelector('input[inputmode]')!, text);
  await press('editor.done');
};

test('a meter shows its one phase, or all three and their sum', async () => {
  const cells = () => texts('tbody td');
  const phase = (current: number, power: number): JsonMap => ({ current_value: current, power_value: power });
  const { holder } = await openMeter(6, { 'state.phase_a': { ...phase(0, 0.5), voltage_value: 229.96 } });
  expect(cells()).toEqual(['0 A', '230.0 V', '0.50 kW']);
  await draw(<MeterTile holder={holder} />);
  expect(texts('dl').slice(1)).toEqual(['Current0.0Voltage230.0Power0.50']);
  document.body.replaceChildren();

  await openMeter(7, { 'state.phase_b': phase(12.34, 2.8), 'state.total_power_value': 3 });
  expect(cells().slice(3)).toEqual(['12.3 A', '-- V', '2.80 kW', '-- A', '-- V', '-- kW', '3.00 kW']);
});

test('the limits of a phase are powers, and the lower one stays below the upper one', async () => {
  const window = await openMeter(7, { 'config.phase_a': { max: 0.5 }, 'config.phase_b': { min: 10, max: 50 } });
  await press('meter.notices');
  const upperLimits = texts('main span').filter((title) => title?.startsWith('Upper limit'));
  expect(upperLimits).toEqual(['Upper limit, kWh', ...Array<string>(3).fill('Upper limit, kW')]);
  window.newRequests();
  await press('meter.phase_c.notice');
  await enterNumber('meter.phase_b.min', '200');
  expect(newOrders(window)).toEqual([{ phase_c: { notifications: true } }, { phase_b: { min: 49 } }]);
  await enterNumber('meter.phase_b.min', '10');
  await enterNumber('meter.phase_b.max', '3');
  expect(newOrders(window)).toEqual([{ phase_b: { min: 10 } }, { phase_b: { max: 11 } }]);
  await enterNumber('meter.month_expense.max', '12.5');
  expect(newOrders(window)).toEqual([{ month_expense: { max: 12.5 } }]);
  expect(document.querySelector('[data-testid="meter.phase_a.min"][data-dimmed]')).not.toBeNull();
});

test('tariffs are saved together with changes from other phones, and a refusal means that they leave a gap', async () => {
  const zone = { price: 4.567, raraz: 0, end: 1439 };
  const window = await openMeter(6, { lk_settings: { amount_tariffs: 2, tariff_1: zone, tariff_2: { price: 2 } } });
  const { cloud, home, noticeTitles, holder, lifecycle } = window;
  const canSave = () => !document.querySelector<HTMLButtonElement>('[data-testid="editor.save"]')!.disabled;
  await press('meter.tariffs');
  expect([canSave(), texts('h2').filter((title) => title === 'Price of 1 kWh')]).toMatchObject([false, { length: 2 }]);
  for (const end of ['start', 'end']) {
    await press(`meter.tariff.2.${end}`);
    const hours = document.querySelector('[data-testid="picker.hour"]')!;
    await step(() => hours.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true })));
    await press('picker.save');
  }
  await enterNumber('meter.tariff.2.price', '3');
  expect(canSave()).toBe(true);
  home.set(meter, 'lk_settings.tariff_1.price', 5);

  window.newRequests();
  cloud.fail('v1/task/set_counter', { error: 5000010013 });
  await press('editor.save');
  await expect.poll(() => noticeTitles).toEqual(['Together the tariffs must cover all 24 hours.']);
  cloud.fail('v1/task/set_counter', 'drop');
  await press('editor.save');
  await expect.poll(() => noticeTitles).toHaveLength(2);
  expect(noticeTitles[1]).not.toContain('24 hours');
  expect(texts('h1')).toContain('Tariffs');
  cloud.fail('objects/get_object', { late: 100 });
  await press('editor.save');
  expect(document.querySelector('[inert] [data-testid="meter.tariff.2.price"]')).not.toBeNull();
  await step(() => (lifecycle.isActive = false));
  await expect.poll(() => texts('h1')).toEqual(['Meter']);
  const { raraz, end } = holder.valueAt('lk_settings.tariff_2') as JsonMap;
  const saved = (...prices: number[]) => ({
    tariffs: [
      { number: 1, ...zone, price: prices[0] },
      { number: 2, price: prices[1], raraz, end },
    ],
  });
  expect(newOrders(window)).toEqual([saved(5, 3)]);

  // The cloud's copy doesn't have the saved tariffs yet, but has a newer change from another phone.
  home.set(meter, 'lk_settings.tariff_1.price', 6);
  await step(() => (lifecycle.isActive = true));
  await press('meter.tariffs');
  await enterNumber('meter.tariff.2.price', '4');
  await press('editor.save');
  await expect.poll(() => texts('h1')).toEqual(['Meter']);
  expect(newOrders(window)).toEqual([saved(6, 4)]);
});

test('going back from changed tariffs asks whether to save them, and updates the cost', async () => {
  const window = await openMeter(6, { lk_settings: { amount_tariffs: 1, tariff_1: { price: 5, raraz: 0, end: 0 } } });
  let cost = 5;
  window.cloud.oldCabinet('v1/task/counter_expenses', () => ({ period_price: cost }));
  for (const [price, answer] of [['5'], ['6', 'unsaved.drop'], ['7', 'unsaved.save']] as const) {
    await press('meter.tariffs');
    await enterNumber('meter.tariff.1.price', price);
    await press('nav.back');
    cost = Number(price);
    if (answer) await press(answer);
    await expect.poll(() => texts('h1')).toEqual(['Meter']);
  }
  await expect.poll(() => texts('dl dd')).toEqual(['-- kWh', '7.00 ₽']);
  expect(newOrders(window)).toEqual([{ tariffs: [{ number: 1, price: 7, raraz: 0, end: 0 }] }]);
});

test('choosing another period requests its consumption and cost', async () => {
  const { cloud, newRequests, holder } = await openMeter(7, { 'mobile_config.scale': 4 });
  const newPeriods = () =>
    newRequests().flatMap(({ path, params }) => (path.includes('expenses') ? [params.period] : []));
  const figures = () => texts('dl dd');
  expect(newPeriods()).toEqual([1440]);
  cloud.oldCabinet('v1/task/counter_expenses', () => ({ period_expense: 12 }));
  const choose = async (scale: number) => {
    await press('meter.period');
    await press(`period.${scale}`);
    await press('editor.save');
  };
  await choose(10);
  await expect.poll(figures).toEqual(['12.00 kWh', '-- ₽']);
  expect([newPeriods(), holder.valueAt('mobile_config.scale')]).toEqual([[365 * 1440], 10]);

  cloud.fail('v1/task/counter_expenses', { status: 502 });
  await choose(0);
  await expect.poll(() => texts('[role=alert] p')).toHaveLength(1);
  await press('Refresh');
  await expect.poll(figures).toEqual(['12.00 kWh', '-- ₽']);
});
