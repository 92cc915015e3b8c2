import { afterEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../src/core/json/json';
import { valueIn } from '../src/core/json/read';
import { makeClient } from './testClient';

const noon = Date.UTC(2026, 0, 14, 9);
const hour = 3_600_000;
const livingRoom = 33;

async function start() {
  vi.useFakeTimers({ now: noon });
  const { request, ...client } = makeClient('my');
  const send = async (method: string, path: string, body?: JsonMap) =>
    (await (await request(method, `analytics/${path}`, body)).json()) as JsonMap;
  return { ...client, request, send };
}
afterEach(() => void vi.useRealTimers());

test('a report has the time that an object spent in each zone, and the time without data', async () => {
  const { home, send } = await start();
  await send('POST', 'analytics/1/reports', { period_raraz: noon - 23 * hour, period_end: noon + hour });
  await vi.advanceTimersByTimeAsync(3000);
  const { reports } = await send('GET', 'reports?analytics_template_id=1&page=1&per_page=25');
  expect(Object.keys(reports as JsonMap)).toHaveLength(2);
  const { values } = (await send('GET', 'reports/2')) as { values: JsonMap[] };
  const times = new Map(
    values.filter(({ object_id: id }) => id === livingRoom).map((one) => [one.zone_id, Number(one.value_seconds)]),
  );
  const room = home.objects.get(livingRoom)!;
  let comfortable = 0;
  for (let time = noon - 23 * hour; time < noon; time += 60_000) {
    const value = home.past.valueAt(room, 2, time);
    if (value !== undefined && value >= 20 && value < 24) comfortable += 60;
  }
  expect(Math.abs(times.get(1)! - comfortable)).toBeLessThan(180);
  expect(times.get(-1)).toBeGreaterThanOrEqual(3590);
  expect([...times.values()].reduce((sum, time) => sum + time)).toBe(24 * 3600);
});

test('overlapping zones are refused, and nothing changes', async () => {
  const { send } = await start();
  const zone = (min: number, max: number) => ({ name: 'Warm', zone_type: 1, color: 'ff0000', settings: { min, max } });
  const code = async (...sent: Parameters<typeof send>) => valueIn(await send(...sent), 'error');
  expect(await code('POST', 'analytics/1/zones', zone(30, 20))).toBe(5010);
  const { id } = await send('POST', 'analytics/1/zones', zone(23, 30));
  const binding = { bindings: [{ zone_id: id!, object_id: livingRoom }] };
  expect(await code('POST', 'analytics/1/bindings', binding)).toBe(13022);
  expect(await code('PUT', `analytics/1/zones/${String(id)}`, zone(24, 30))).toBeUndefined();
  expect(await code('POST', 'analytics/1/bindings', binding)).toBeUndefined();
  expect(await code('PUT', `analytics/1/zones/${String(id)}`, zone(23, 30))).toBe(13022);
  const { zones } = await send('GET', 'analytics/1');
  expect(valueIn(zones, `${String(id)}.settings.min`)).toBe(24);
});

test('a file has the format of its name, and the content of the report', async () => {
  const { request } = await start();
  for (const [format, begin, text] of [
    ['pdf', '%PDF', 'Comfortable'],
    ['docx', 'PK', 'Comfortable'],
    ['xlsx', 'PK', 'Living room'],
  ] as const) {
    const answer = await request('GET', `analytics/reports/download?ids=1&format=${format}`);
    expect(answer.headers.get('content-disposition')).toContain(`report-1.${format}`);
    const content = Buffer.from(await answer.arrayBuffer()).toString();
    expect([content.startsWith(begin), content.includes(text)]).toEqual([true, true]);
  }
});
