import { expect, onTestFinished, test, vi } from 'vitest';
import { loseAnswer, openHome } from '../../../tests/home';
import type { App } from '../../core/app';
import type { JsonMap } from '../../core/json/json';
import { Notices } from '../../core/notices';
import { setTimezone } from '../../core/texts/displayTime';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { press, step, texts, type } from '../../ui/navigation/testStage';
import { AnalyticsList } from './analyticsList';
import AnalyticsPage from './AnalyticsPage';
import { TemplateRecord } from './analyticsRecord';
import { readReport, percentText, spentText } from './report';

async function open() {
  const { app, cloud, navigator } = await openHome();
  await step(() => void navigator.push(AnalyticsPage, {}));
  await expect.poll(() => texts('[data-testid="analytics.open.1"]')).toHaveLength(1);
  const sent = () =>
    cloud.calls
      .filter(({ path, method }) => path.includes('/analytics/') && method !== 'GET')
      .map(({ method, path, params }) => [method, path.split('/analytics/')[1], params]);
  return { app, cloud, navigator, sent };
}

const field = (id: string) => document.querySelector<HTMLInputElement>(`[data-testid="${id}"]`)!;
const isOff = (id: string) => field(id).matches('[disabled], [data-disabled]');

test('a new template leads through its setup, and the limits of a zone are sent as numbers', async () => {
  const { sent, cloud } = await open();
  await press('analytics.create');
  await expect.poll(() => texts('p').join()).toContain('First add zones');
  await press('analytics.zone.add');
  await type(field('analytics.zone.name'), ' Warm ');
  await step(() => field('analytics.zone.max').focus());
  expect(field('analytics.zone.max').selectionStart).toBe(0);
  await type(field('analytics.zone.min'), '30');
  await type(field('analytics.zone.max'), '20');
  expect([isOff('analytics.zone.save'), texts('[role=alert]')]).toEqual([true, ['“From” must be less than “To”']]);
  await type(field('analytics.zone.min'), '12,5');
  cloud.fail('POST analytics/analytics/:id/zones', { error: 13022 });
  await press('analytics.zone.save');
  await expect.poll(() => texts('[role=alert]')).toEqual(['Value zone ranges overlap']);
  expect(field('analytics.zone.min').value).toBe('12,5');
  await press('analytics.zone.save');
  await expect.poll(() => texts('p').join()).toContain('Now add objects');
  expect(sent().at(-1)).toEqual([
    'POST',
    'analytics/2/zones',
    { name: 'Warm', zone_type: 1, color: '9575cd', settings: { min: 12.5, max: 20 } },
  ]);
});

test('a failed refresh is shown above the list, and a failed next page only at its end', async () => {
  const { app, cloud } = await open();
  const names = Array.from({ length: 25 }, (_, at) => `Room ${at}`);
  await Promise.all(names.map((name) => app.newCabinet.v3Call('analytics/analytics', 'POST', { name })));
  await press('analytics.refresh');
  await expect.poll(() => texts('[data-testid="analytics.more"]')).toHaveLength(1);
  cloud.fail('GET analytics/analytics', { error: 1002 });
  await press('analytics.refresh');
  await expect.poll(() => texts('[data-testid="analytics.retry"]')).toHaveLength(1);
  expect(isOff('analytics.create')).toBe(true);
  expect(texts('[role=alert]')).toHaveLength(1);

  await press('analytics.retry');
  await expect.poll(() => texts('[data-testid="analytics.more"]')).toHaveLength(1);
  cloud.fail('GET analytics/analytics', { error: 1002 });
  await press('analytics.more');
  await expect.poll(() => texts('[role=alert]')).toHaveLength(1);
  expect(texts('[data-testid="analytics.retry"]')).toEqual([]);
});

test('saving a zone keeps what another phone has changed in the meantime', async () => {
  const { app } = await open();
  const [here, elsewhere] = [new TemplateRecord(app, 1), new TemplateRecord(app, 1)];
  await Promise.all([here.loading.load(), elsewhere.loading.load()]);
  const zone = here.loading.value!.zones[0]!;
  await elsewhere.saveZone({ ...zone, max: zone.max! - 1 }, zone);
  await here.saveZone({ ...zone, name: 'Cosy' }, zone);
  expect(here.loading.value!.zones[0]).toEqual({ ...zone, name: 'Cosy', max: zone.max! - 1 });
});

test('a report covers whole days of the chosen time zone, and is saved as a file', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 2, 9, 22) });
  setTimezone(3);
  onTestFinished(() => {
    setTimezone(undefined);
    vi.useRealTimers();
  });
  const { sent, app } = await open();
  const saveFile = vi.spyOn(app.platform, 'saveFile');
  await press('analytics.open.1');
  await expect.poll(() => texts('[data-testid="analytics.report.create"]')).toHaveLength(1);
  await press('analytics.report.create');
  await press('analytics.period.7');
  await press('analytics.period.create');
  await expect
    .poll(() => sent().at(-1)?.[2])
    .toEqual({
      period_raraz: Date.UTC(2026, 2, 2, 21),
      period_end: Date.UTC(2026, 2, 10, 21) - 1,
    });
  await expect.poll(() => texts('[data-testid^="analytics.tick."]').length).toBe(2);
  await press('analytics.all');
  await press('analytics.export');
  await press('docx');
  await expect.poll(() => saveFile.mock.calls.map(([{ name }]) => name)).toEqual(['reports.docx']);
});

test('a deletion begins during a refresh too, and a failed one does not stop the others', async () => {
  const calls: string[] = [];
  const reports = Object.fromEntries([1, 2, 3].map((id) => [id, { id, name: `Report ${id}` }]));
  const v3Call = async (path: string, method: string): Promise<JsonMap> => {
    calls.push(`${method} ${path}`);
    if (path.endsWith('/2')) throw new Error('refused');
    return { reports };
  };
  const list = new AnalyticsList({ newCabinet: { v3Call }, notices: new Notices() }, 7);
  await list.pages.refresh();
  // A new report may be ready while the user is asked whether to delete.
  void list.pages.refresh();
  expect(await list.delete([1, 2, 3])).toBe(false);
  expect(calls.slice(2)).toEqual([...[1, 2, 3].map((id) => `DELETE analytics/reports/${id}`), 'GET analytics/reports']);
  expect(String(list.work.failure)).toBe('Error: refused');
});

test('a report finished between two page loads is listed first, and no report twice', async () => {
  const calls: string[] = [];
  let pages = [[3, 2], [1]];
  const v3Call = async (path: string, method: string, params?: JsonMap): Promise<JsonMap> => {
    calls.push(`${method} ${path}`);
    const ids = pages[Number(params?.page) - 1] ?? [];
    const reports = ids.map((id) => [`r${id}`, { id, name: `Report ${id}`, created_at: id }]);
    return { reports: Object.fromEntries(reports), pagination: { pages: { quantity: pages.length } } };
  };
  const list = new AnalyticsList({ newCabinet: { v3Call }, notices: new Notices() }, 7);
  await list.pages.refresh();
  pages = [
    [4, 3],
    [2, 1],
  ];
  await list.pages.loadMore();
  expect(calls).toHaveLength(3);
  expect(list.entries.map(({ id }) => id)).toEqual([4, 3, 2, 1]);
  list.tick([3], true);
  await list.delete([3]);
  expect(calls.filter((call) => call.startsWith('DELETE'))).toEqual(['DELETE analytics/reports/3']);
  expect(list.ticked).toEqual([3]);
  pages = [[4]];
  await list.pages.refresh();
  pages = [[4, 3]];
  await list.pages.refresh();
  expect([list.entries.length, list.ticked]).toEqual([2, []]);
});

/** Presses a button and leaves the page before the cloud responds. */
async function leaveEarly({ newCabinet }: App, navigator: AppNavigator, pressed: string) {
  let answer = () => {};
  const isLeft = new Promise<void>((resolve) => (answer = resolve));
  const call = newCabinet.v3Call.bind(newCabinet);
  const calls = vi
    .spyOn(newCabinet, 'v3Call')
    .mockImplementationOnce((...request) => isLeft.then(() => call(...request)));
  await press(pressed);
  await step(() => navigator.back());
  answer();
  return calls;
}

test('a user who has left the page is told of a failure, and no new template opens', async () => {
  const { app, cloud, navigator } = await open();
  const name = document.querySelector('[data-testid="analytics.tick.1"] input')!.getAttribute('aria-labelledby')!;
  expect(document.getElementById(name)?.textContent).toBe('Warm enough?');
  await press('analytics.open.1');
  await expect.poll(() => texts('[data-testid="analytics.rename"]')).toHaveLength(1);
  cloud.fail('DELETE analytics/analytics/:id/bindings', { error: 13022 });
  await press('analytics.tab.objects');
  const calls = await leaveEarly(app, navigator, 'analytics.bind.33.1');
  await expect.poll(() => app.notices.current?.title).toBe('Warm enough?: Value zone ranges overlap');

  await expect.poll(() => isOff('analytics.create')).toBe(false);
  calls.mockRestore();
  const { mock } = await leaveEarly(app, navigator, 'analytics.create');
  await expect.poll(() => mock.calls.map(([, method]) => method)).toEqual(['POST', 'GET']);
  await Promise.all(mock.results.map(({ value }) => value));
  await step(() => {});
  expect(navigator.entries).toHaveLength(0);
});

test('the list shows a new name even if the user has gone back before the cloud’s answer', async () => {
  const { app, navigator } = await open();
  await press('analytics.open.1');
  await expect.poll(() => texts('[data-testid="analytics.rename"]')).toHaveLength(1);
  await press('analytics.rename');
  await type(field('analytics.name.text'), 'Cosy');
  await leaveEarly(app, navigator, 'analytics.name.apply');
  await expect.poll(() => texts('#analytics-1')).toEqual(['Cosy']);
});

test('retrying a template also loads its reports', async () => {
  const { cloud } = await open();
  for (const route of ['analytics/:id', 'reports']) cloud.fail(`GET analytics/${route}`, { status: 502 });
  await press('analytics.open.1');
  await expect.poll(() => texts('[data-testid="analytics.retry"]')).toHaveLength(1);
  await press('analytics.retry');
  await expect.poll(() => texts('[data-testid="analytics.rename"]')).toHaveLength(1);
  await expect.poll(() => texts('[data-testid="analytics.tick.1"]'), { timeout: 5000 }).toHaveLength(1);
});

test('a change shows even if the response to it was lost', async () => {
  const { app, cloud } = await open();
  for (const call of ['DELETE analytics/analytics/1', 'GET analytics/analytics']) cloud.fail(call, { status: 502 });
  await press('analytics.tick.1');
  await press('analytics.delete');
  await press('analytics.delete.confirm');
  await expect.poll(() => texts('[data-testid="analytics.retry"]')).toHaveLength(1);
  expect(texts('[role=alert]')).toHaveLength(1);
  await press('analytics.retry');
  await expect.poll(() => isOff('analytics.create')).toBe(false);

  loseAnswer(app);
  await press('analytics.create');
  await expect.poll(() => texts('[data-testid="analytics.open.2"]')).toHaveLength(1);
  expect(texts('[role=alert]').join()).toContain('it may be there already');

  await press('analytics.open.1');
  await expect.poll(() => texts('[data-testid="analytics.tab.objects"]')).toHaveLength(1);
  await press('analytics.tab.objects');
  const isBound = () => field('analytics.bind.33.1').getAttribute('aria-pressed');
  expect(isBound()).toBe('true');
  loseAnswer(app);
  await press('analytics.bind.33.1');
  await expect.poll(isBound).toBe('false');

  // Another phone binds the object first, so the cloud refuses.
  await expect.poll(() => isOff('analytics.bind.33.1')).toBe(false);
  const bindings = [{ zone_id: 1, object_id: 33 }];
  await app.newCabinet.v3Call('analytics/analytics/1/bindings', 'POST', { bindings });
  cloud.fail('POST analytics/analytics/:id/bindings', { error: 13022 });
  await press('analytics.bind.33.1');
  await expect.poll(isBound).toBe('true');

  await expect.poll(() => isOff('analytics.report.create')).toBe(false);
  await press('analytics.report.create');
  loseAnswer(app);
  await press('analytics.period.create');
  await press('analytics.tab.reports');
  await expect.poll(() => texts('[data-testid^="analytics.tick."]')).toHaveLength(2);

  await press('analytics.tab.zones');
  await press('analytics.zone.add');
  await type(field('analytics.zone.name'), 'Hot');
  loseAnswer(app);
  await press('analytics.zone.save');
  await expect.poll(() => texts('[role=alert]').join()).toContain('it may be there already');
});

test('a report gives shares of its period, and lists time outside the zones with the zones of the same channel', () => {
  const value = (zone_id: number, index: number, value_seconds: number) => ({
    object_id: 5,
    zone_id,
    index,
    value_seconds,
  });
  const json = {
    id: 1,
    period: { raraz: 0, end: 3_600_000 },
    objects: { 5: { id: 5, name: 'Room', system_id: 9 }, 9: { id: 9, name: 'House' } },
    zones: { 3: { id: 3, name: 'Warm', zone_type: 1, color: 'red;x' } },
    values: [value(-1, 2, 600), value(-2, 2, 1200), value(3, 2, 1800), value(-1, 1, 3600)],
  };
  const [room] = readReport(json).objects;
  expect([room!.system, [...room!.shares.keys()]]).toEqual(['House', [1]]);
  const shares = room!.shares.get(1)!;
  expect(shares.map(({ zone, percent, colour }) => [zone, percentText(percent), colour])).toEqual([
    [3, '50.00%', 'bdbdbd'],
    [-2, '33.33%', '999999'],
    [-1, '16.66%', 'bdbdbd'],
  ]);
  expect(() => readReport({ ...json, values: [{ object_id: 5, zone_id: 'x' }] })).toThrow('zone_id');
});

test.each([
  ['the type that all zones share', [1, 1], 1],
  ['no type if they differ', [1, 2], 0],
])('an object that was always outside its zones is reported under %s', (_, types, type) => {
  const [room] = readReport({
    id: 1,
    period: { raraz: 0, end: 3_600_000 },
    objects: { 5: { id: 5, name: 'Room' } },
    zones: Object.fromEntries(types.map((zone_type, id) => [id, { id, zone_type }])),
    values: [
      { object_id: 5, zone_id: -1, index: 1, value_seconds: 3600 },
      { object_id: 5, zone_id: -2, index: 2, value_seconds: 3600 },
    ],
  }).objects;
  const told = [...room!.shares].flatMap(([key, list]) => list.map(({ label, percent }) => [key, label, percent]));
  expect(told).toEqual([[type, 'Outside the zones', 100]]);
});

test.each([
  [59, '59 s'],
  [1800, '30 min 0 s'],
  [86_400, '1 d 0 h'],
  [90_061, '1 d 1 h'],
])('%d seconds read "%s"', (seconds, text) => expect(spentText(seconds)).toBe(text));
