import { runInAction } from 'mobx';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { parseObjectRecord } from '../../core/model/old/records/parse';
import { type HolderServices, ObjectHolder } from '../../core/objects/old/objectHolder';
import { setTimezone } from '../../core/texts/displayTime';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { press, step, texts } from '../../ui/navigation/testStage';
import { openWindow } from './testWindow';

const journal = () => import('../../features/journals/old/RecordJournalPage');

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  const pages = [
    journal(),
    import('../../features/journals/old/HistoryFiltersPage'),
    import('../../controls/old/PeriodPage'),
  ];
  await Promise.all([...pages, import('./ObjectWindow'), import('./kinds/discreteSensor')]);
});

const sensor = 4401;
const hour = 3_600_000;

async function open() {
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe() {}
      disconnect() {}
    },
  );
  const window = await openWindow((home) => {
    home.put(sensor, 1441, 'Door', 3012, { 'config.flags': { journal: 0 } });
    return sensor;
  });
  window.newRequests();
  const newQueries = () =>
    window
      .newRequests()
      .flatMap(({ path, params: { token: _token, list_raraz: _from, list_amount: _amount, ...query } }) =>
        path.includes('/history/') ? [query] : [],
      );
  return { ...window, newQueries };
}

test('a journal is requested by the clock of the controller, and shows its events by it', async () => {
  setTimezone(5);
  onTestFinished(() => setTimezone(undefined));
  const { holder, newQueries, home } = await open();
  const clock = Number(holder.record.json.system_time);
  home.journal.report(3012, { text: 'Door: open', objectId: sensor });
  await press('object.journal');
  const [query] = newQueries();
  expect(query).toMatchObject({ system_id: 3012, device_ids: [sensor] });
  expect(Number(query!.timestamp_end) - Number(query!.timestamp_raraz)).toBe(hour);
  expect(texts('p').join()).toContain('switched off');
  const time = () => texts('[data-testid="journal.time"] ~ *').join();
  expect(time()).toContain('1 hour');
  const shown = new Date(clock).toISOString().slice(11, 14);
  await expect.poll(() => texts('section > div > *').join()).toMatch(new RegExp(`Door: open.* ${shown}`));

  // The request carries the times that the wheels show, whatever the time zone.
  await press('journal.period');
  await press('period.days');
  await press('feed.period.today');
  const [today] = newQueries();
  const midnight = new Date(Date.now() + 5 * hour).setUTCHours(0, 0, 0, 0);
  expect(today).toMatchObject({ timestamp_raraz: midnight, timestamp_end: midnight + 24 * hour });
  expect(time()).toMatch(/ 00:00 – .* 00:00/);

  await press('journal.period');
  await press('period.days');
  await press('feed.period.reset');
  await press('editor.save');
  expect(time()).toContain('1 hour');
});

test('a journal left open overnight shows the night once the app returns to the foreground', async () => {
  const { app, newQueries } = await open();
  await press('object.journal');
  const evening = Number(newQueries()[0]!.timestamp_end);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 9 * hour });
  onTestFinished(() => void vi.useRealTimers());
  for (const isActive of [false, true]) await step(() => runInAction(() => (app.foreground.isActive = isActive)));
  await expect
    .poll(() => newQueries().map(({ timestamp_end: end }) => Number(end) - evening >= 9 * hour))
    .toEqual([true]);
});

test.each([
  [1, 20],
  [0, 9000],
])('with the connection status %i a journal ends at the last contact with its controller', async (status, silence) => {
  const { app, navigator, home, newQueries } = await open();
  home.set(3012, 'system_connection_status', status);
  home.set(3012, 'system_connection_time', Math.floor(Date.now() / 1000) - silence);
  const record = parseObjectRecord(home.get(3012)!);
  const { default: RecordJournalPage } = await journal();
  const holder = new ObjectHolder(record, app as unknown as HolderServices);
  await step(() => void navigator.push(RecordJournalPage, { holder, hasFilters: true }));
  const latest = Number(record.json.system_time) - silence * 1000;
  const end = Number(newQueries()[0]!.timestamp_end);
  expect([end >= latest, end < latest + hour / 20]).toEqual([true, true]);
});

test('the user can choose which events of a controller the journal shows', async () => {
  const { app, navigator, home, newQueries } = await open();
  const { default: RecordJournalPage } = await journal();
  const holder = new ObjectHolder(parseObjectRecord(home.get(3012)!), app as unknown as HolderServices);
  await step(() => void navigator.push(RecordJournalPage, { holder, hasFilters: true }));
  expect(newQueries()).toMatchObject([{ system_id: 3012, call_sms: [1, 2, 3, 4], mail: [1], system_event: [1, 2] }]);
  await press('journal.filters');
  await press('journal.filters.callSms.2');
  await expect.poll(() => texts('[data-testid^="journal.filters.device."]').length).toBeGreaterThan(1);
  await press('journal.filters.device.3102');
  await press('journal.filters.apply');
  expect(newQueries()).toMatchObject([{ call_sms: [1, 3, 4], mail: [1], system_event: [1, 2], device_ids: [3102] }]);
});
