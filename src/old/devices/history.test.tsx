import { beforeAll, expect, test } from 'vitest';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { press, step, texts } from '../../ui/navigation/testStage';
import { openWindow } from './testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  await Promise.all([import('./ObjectWindow'), import('./kinds/boilerAdapter'), import('./history/HistoryChart')]);
  await Promise.all([import('../../controls/old/PeriodPage'), import('../../features/billing/PremiumOffer')]);
});

const boiler = 3103;
const stored = '/api/v1/history/static_charts_val';
const legend = () => texts('[data-testid^="history.line."]').join();
const period = () => texts('[data-testid="history.time"] ~ div').join();

test('a history loads only on request, stores its period, and says when it fails', async () => {
  const { cloud, newRequests, holder } = await openWindow(() => boiler);
  expect(newRequests().filter(({ path }) => path === stored)).toEqual([]);
  cloud.fail('v1/history/static_charts_val', { error: 5 });
  await press('history.show');
  await expect.poll(() => texts('[data-testid="history.message"]')).toEqual(['Could not load the chart']);
  await press('history.retry');
  await expect.poll(legend).toMatch(/Coolant[\d.]+,DHW[\d.]+/);
  expect(period()).toContain('20 min');

  newRequests();
  await press('history.time');
  expect(texts('[data-locked]')).toEqual(['1 month', '90 days', '1 year']);
  await press('period.8');
  await expect.poll(() => texts('h1,h2').join()).toContain('Premium');
  await press('Not now');
  await press('period.3');
  expect(document.querySelector('[data-testid="period.3"]')!.getAttribute('aria-pressed')).toBe('true');
  newRequests();
  const requests: ReturnType<typeof newRequests> = [];
  await press('editor.save');
  const requestedCharts = () =>
    requests.push(...newRequests()) && requests.map(({ params }) => params.mobile_config ?? params.charts);
  await expect.poll(requestedCharts).toEqual(expect.arrayContaining([{ scale: 3 }, [{ object_id: boiler }]]));
  expect([holder.record.scale, period()]).toEqual([3, expect.stringContaining('12 hours')]);
});

test('a range of days can be saved once both of its ends are chosen', async () => {
  const { newRequests } = await openWindow(() => boiler);
  await press('history.time');
  await press('period.days');
  const isOff = () => document.querySelector<HTMLButtonElement>('[data-testid="picker.save"]')!.disabled;
  const today = () =>
    [...document.querySelectorAll<HTMLElement>('[role=gridcell] [role=button]:not([aria-disabled])')].at(-1)!;
  await expect.poll(() => document.querySelector('[data-testid="picker.save"]')).toBeTruthy();
  expect(isOff()).toBe(true);
  await step(() => today().click());
  expect(isOff()).toBe(true);
  await step(() => today().click());
  newRequests();
  await press('picker.save');
  await expect.poll(() => newRequests().map(({ path }) => path)).toEqual([stored]);
  const now = new Date();
  const day = [now.getDate(), now.getMonth() + 1, now.getFullYear() % 100].map((part) => String(part).padStart(2, '0'));
  expect(period()).toContain(`${day.join('.')} - ${day.join('.')}`);
});
