import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { Foreground } from '../../../core/api/foreground';
import type { App } from '../../../core/app';
import { openTestObject } from '../../../core/catalog/binding/testObject';
import { Charts } from '../../../core/charts/charts';
import type { Hub } from '../../../core/hub';
import type { Json, JsonMap } from '../../../core/json/json';
import type { StreamListener } from '../../../core/realtime/eventStream';
import { ChartChoices } from '../../../core/settings/chartChoices';
import { setTexts } from '../../../core/texts/translate';
import { memoryPreferences } from '../../../platform/preferences';
import { AppContext, HubContext } from '../../../ui/appContext';
import { AppNavigator } from '../../../ui/navigation/navigator';
import { NavigatorContext } from '../../../ui/navigation/page';
import { draw, press, step, texts } from '../../../ui/navigation/testStage';
import { ObjectChart } from './ObjectChart';

const minute = 60;
const states = (from: number) => ({
  time: { begin: from, end: from + 20 * minute },
  step: 1,
  graphs: { 5: { 1: { intervals: { time: [0, 600, 300], types: [1, 1, 1], statuses: [7, 6, 7] } } } },
});

async function show(graph: JsonMap, answer: (query: JsonMap) => Json | Promise<Json>) {
  const { object } = openTestObject({ graph });
  const requests: JsonMap[] = [];
  let listener: StreamListener | undefined;
  const charts = new Charts({
    newCabinet: {
      v3Call: async (_path: string, _method: string, query: JsonMap) => {
        requests.push(query);
        return answer(query);
      },
    },
    streams: { open: () => ({ isLost: false, follow: (given: StreamListener) => (listener = given), stop: vi.fn() }) },
    chartChoices: new ChartChoices(memoryPreferences()),
  } as never);
  setTexts('en', { 'Chart duration minutes': '{} min', 'stateTimes.one': '{} time' });
  const app = { theme: { isDark: false }, foreground: new Foreground({ isActive: true }) } as App;
  await draw(
    <AppContext value={app}>
      <HubContext value={{ charts } as unknown as Hub}>
        <NavigatorContext value={new AppNavigator()}>
          <ObjectChart object={object} />
        </NavigatorContext>
      </HubContext>
    </AppContext>,
  );
  const sendHistory = (history: Json) =>
    step(() => listener!.event({ id: undefined, type: 'create', data: JSON.stringify(history) }));
  const choose = async (menu: string, entry: string) => {
    await press(menu);
    await act(() => vi.dynamicImportSettled());
    await step(() => document.querySelector<HTMLElement>(`[data-testid="${entry}"]`)!.click());
    await act(() => vi.dynamicImportSettled());
  };
  return { requests, sendHistory, choose };
}

const state = () => document.querySelector<HTMLElement>('[data-testid="graph.field.5"]')!.dataset.state;

test('a chart starts live, then shows the selected period, and says if loading fails', async () => {
  const panels = [{ unit: '°C', precision: 1, series: [{ line: 2, caption: 'many' }] }];
  let isDown = true;
  const { requests, sendHistory, choose } = await show({ panels }, ({ raraz, end }) => {
    if (isDown) throw new Error('down');
    const intervals = { types: [1, 0, 1], avg: [2050, 2150] };
    return { time: { begin: Number(raraz), end: Number(end) }, step: 60, graphs: { 5: { 2: { intervals } } } };
  });
  expect([state(), texts('[data-testid="periodChart.periodButton"]')]).toEqual(['loading', ['Online']]);
  await act(() => new Promise((resolve) => setTimeout(resolve, 350)));
  const begin = Math.trunc(Date.now() / 1000) - 600;
  const values = { intervals: { time: [0, 60], types: [1, 1], values: [2000, 2240] } };
  await sendHistory({ time: { begin, end: begin + 60 }, graphs: { 5: { 2: values } } });
  expect([state(), texts('[data-testid="periodChart.legend.2"]')]).toEqual(['data', ['many in English22.4 °C']]);

  await choose('periodChart.periodButton', 'periodChart.period.12 hours');
  expect([state(), texts('[data-testid="graph.message"]')]).toEqual(['failed', ['Chart load failed']]);
  isDown = false;
  await press('graph.retry');
  expect([state(), texts('[data-testid="periodChart.legend.2"]')]).toEqual(['data', ['many in English21.5 °C']]);
  expect(requests.map(({ raraz, end }) => Number(end) - Number(raraz))).toEqual([43_200, 43_200]);

  // The line is hidden in the live chart too.
  await press('periodChart.legend.2');
  await choose('periodChart.periodButton', 'periodChart.period.online');
  expect(document.querySelector('[data-testid="periodChart.legend.2"]')!.getAttribute('aria-pressed')).toBe('false');
});

test('while the chart loads, its period button is disabled but keeps the focus', async () => {
  const { choose } = await show({ panels: [{ series: [{ line: 2, caption: 'many' }] }] }, () => new Promise(() => {}));
  await choose('periodChart.periodButton', 'periodChart.period.12 hours');
  const button = document.querySelector<HTMLButtonElement>('[data-testid="periodChart.periodButton"]')!;
  expect([state(), button.disabled, button.getAttribute('aria-disabled')]).toEqual(['loading', false, 'true']);
});

test('a chart with only states can show their summary', async () => {
  const { choose } = await show({ bands: [{ line: 1, caption: 'one' }] }, ({ end }) => states(Number(end) - 1200));
  await choose('periodChart.periodButton', 'periodChart.period.1 hour');
  await choose('periodChart.options.trigger', 'periodChart.options.stateSummary');
  expect(texts('[data-testid="periodChart.summary.1"] button')).toEqual(['states.7 in English15 min75%', '65 min25%']);
  await step(() => document.querySelector<HTMLElement>('[data-testid="periodChart.summary.1"] button')!.click());
  expect(texts('[role="dialog"]').join()).toContain('1 time');
});
