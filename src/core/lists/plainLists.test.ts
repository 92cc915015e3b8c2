import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../json/json';
import { versions } from '../realtime/testStreams';
import { accountJournal, Journal } from './journal';
import { Telemetry } from './telemetry';
import { startLists } from './testLists';

const now = Date.UTC(2026, 2, 1, 12);

beforeEach(() => void vi.useFakeTimers({ now }));
afterEach(() => void vi.useRealTimers());

/** Returns these answers one after the other, and records the requests. */
function answering(...answers: JsonMap[]) {
  const asked: JsonMap[] = [];
  const request = async (params: JsonMap) => {
    asked.push(params);
    return answers[asked.length - 1]!;
  };
  return { asked, request };
}

test.each(versions)('%s: telemetry and journal load page by page', async (version) => {
  const { cloud, newCabinet } = startLists(version);
  const telemetry = new Telemetry(33, (params) => newCabinet.v3Call('telemetry', 'GET', params));
  await telemetry.refresh();
  expect([telemetry.items.length, telemetry.hasMore]).toEqual([50, true]);
  while (telemetry.hasMore) await telemetry.loadMore();
  const times = telemetry.rows.map(({ time }) => time.getTime());
  expect([times[0], times.at(-1)]).toEqual([now, now - 24 * 3_600_000]);
  expect(new Set(times).size).toBe(times.length);
  await telemetry.setQuery({ lines: [2, 1], isOldestFirst: true, to: new Date(now - 3_600_000) });
  expect(telemetry.period).toEqual({ from: new Date(now - 25 * 3_600_000), to: new Date(now - 3_600_000) });
  expect(cloud.calls.at(-1)!.params).toMatchObject({ line_index: '1,2', order: 'asc', page: '1' });

  const journal = new Journal(accountJournal(newCabinet), { objectIds: [33, 91] });
  await journal.refresh();
  await journal.loadMore();
  expect([journal.items.length, journal.period?.to]).toEqual([100, new Date(now)]);
  expect(cloud.missed).toEqual([]);
});

test('points of one moment stand in one row, also across pages; a damaged point fails the page', async () => {
  const point = (created_at: number, line_index: number) => ({ created_at, line_index, value: null, status: 7.9 });
  const full = Array.from({ length: 50 }, (_, i) => point(100 - Math.floor(i / 2), i));
  const { request } = answering({ points: full }, { points: [point(76, 50)] }, { points: [{ created_at: 5 }] });
  const telemetry = new Telemetry(33, request);
  await telemetry.refresh();
  expect(telemetry.hasMore).toBe(true);
  await telemetry.loadMore();
  expect(telemetry.rows.at(-1)).toEqual({
    time: new Date(76_000),
    points: [48, 49, 50].map((line) => ({ time: new Date(76_000), line, value: undefined, status: 7 })),
  });
  expect([telemetry.rows.length, telemetry.hasMore]).toEqual([25, false]);
  await telemetry.refresh();
  expect([telemetry.rows.length, String(telemetry.failure)]).toEqual([
    25,
    'FormatFailure: A point without time or line',
  ]);
});

test('the journal’s period has the time zone of its events', async () => {
  const end = now / 1000;
  const page = (newest: number): JsonMap => ({
    content: {
      journal: [{ created_at: newest }, { created_at: newest - 50 }],
      time_range: { begin: end - 100, end },
      pagination: { pages: { current: 1, quantity: 2 } },
    },
  });
  const cases: [number, number][] = [
    [3 * 3600 - 1, 3],
    [3 * 3600 - 2, 0],
    [-5 * 3600, -5],
  ];
  for (const [difference, hours] of cases) {
    const { request } = answering(page(end + difference), page(end), page(end + difference));
    const journal = new Journal(request);
    await journal.refresh();
    expect(journal.period?.to).toEqual(new Date(now + hours * 3_600_000));
    await journal.loadMore();
    expect(journal.period?.to).toEqual(new Date(now + hours * 3_600_000));
    await journal.setQuery({ from: new Date(5_999) });
    expect(journal.period?.to).toEqual(new Date(now));
  }
  const inMilliseconds = { journal: [{ created_at: now + 3_600_000 }], time_range: { begin: end - 100, end } };
  const precise = new Journal(answering(inMilliseconds).request);
  await precise.refresh();
  expect(precise.period?.to).toEqual(new Date(now + 3_600_000));

  const { request, asked } = answering({});
  const person = { id: 7, isTechnician: true };
  await new Journal(request, { from: new Date(5_999), person, isOldestFirst: true, text: 'leak' }).refresh();
  expect(asked).toEqual([{ page: 1, per_page: 50, time_range_begin: 5, technician_id: 7, sort: 'asc', text: 'leak' }]);
});

test('the journal shows an event once, even if newer ones have moved it to the next page', async () => {
  const page = (current: number, times: number[]): JsonMap => ({
    journal: times.map((created_at) => ({ created_at })),
    pagination: { pages: { current, quantity: 3 } },
  });
  const journal = new Journal(answering(page(1, [9, 8, 7]), page(2, [8, 7, 6]), page(3, [5])).request);
  await journal.refresh();
  await journal.loadMore();
  await journal.loadMore();
  expect(journal.items.map(({ time }) => time.getTime() / 1000)).toEqual([9, 8, 7, 6, 5]);
});

test('the late answer to an earlier query doesn’t shift the journal’s period', async () => {
  const [begin, end] = [now / 1000 - 100, now / 1000];
  const pending: ((answer: JsonMap) => void)[] = [];
  const answer = (index: number, newest: number) =>
    pending[index]!({
      journal: [{ created_at: newest }],
      time_range: { begin, end },
      pagination: { pages: { current: 1, quantity: 2 } },
    });
  const journal = new Journal(() => new Promise((resolve) => pending.push(resolve)));
  const loads = [journal.refresh(), journal.setQuery({ from: new Date(5_999) })];
  answer(1, end);
  answer(0, end + 3 * 3600);
  await Promise.all(loads);
  const next = journal.loadMore();
  answer(2, end);
  await next;
  expect(journal.period?.to).toEqual(new Date(now));
});
