import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../json/json';
import { settle, versions } from '../realtime/testStreams';
import { HealthSource } from './health';
import { startLists } from './testLists';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const link = (bars: number | null, state: number | null = 0): JsonMap => ({ state, level: { bars, dbm: -70 } });

test.each(versions)('%s: lists devices with a weak link or battery, worst first', async (version) => {
  const { cloud, home, feeds } = startLists(version);
  for (const object of home.objects.values()) Object.assign(object, { network: null, power: null });
  const add = (name: string, members: JsonMap) => {
    const id = 6000 + home.objects.size;
    home.objects.set(id, { id, type: 0x100c001, name, system_id: 412, state: { status: 7 }, ...members });
    return id;
  };
  add('Wi-Fi, 2 bars', { network: { wifi: link(2) } });
  const weak = add('LoRa, 1 bar', { network: { lora: link(1) } });
  const broken = add('Broken', { network: { wifi: link(4, 3) } });
  add('Best link counts', { network: { wifi: link(1), lora: link(3) } });
  add('No bars', { network: { gsm: link(null) } });
  add('Low', { power: { batteries: { 1: { level: 3 }, 2: { level: 1 }, 3: null } } });
  add('Half', { power: { batteries: [{ level: 2 }] } });
  add('away', { network: { lora: link(3) }, state: { status: 0 } });
  add('No data', { state: { status: 0 } });
  home.set(412, 'network', { wifi: link(1), gsm: link(4) });
  const health = new HealthSource(feeds);
  await health.refresh();
  const names = () => health.problems.map(({ object }) => object.name);
  expect(names()).toEqual(['away', 'Broken', 'Low', 'LoRa, 1 bar']);
  expect(health.problems[3]).toMatchObject({ isWeak: true, isOffline: false, links: [{ kind: 'lora', bars: 1 }] });
  home.set(weak, 'network.lora.level.bars', 3);
  await settle();
  expect(names()).toEqual(['away', 'Broken', 'Low']);
  // Its good GSM link is switched off, which the lists of v3 don't report.
  home.set(412, 'settings.link', { priority: 2 });
  await settle();
  expect(names().includes('House')).toBe(version === 'v4');
  if (version === 'v4') return;
  const send = (type: string, body: JsonMap) => [...cloud.streams.open].at(-1)!.send(type, body);
  const instance = { root: 'objects' };
  send('update', { updates: [{ instance, jsonpath: `${weak}.network.lora.level.bars`, value: 1 }] });
  send('delete', { objects: [broken] });
  await settle();
  expect(names()).toEqual(['away', 'Low', 'LoRa, 1 bar']);
});

test('a controller that the account reports late is judged by the links in use', async () => {
  const { cloud, home, feeds } = startLists('v4');
  for (const object of home.objects.values()) Object.assign(object, { network: null, power: null });
  home.set(412, 'network', { wifi: link(1), gsm: link(4) });
  home.set(412, 'settings.link', { priority: 2 });
  cloud.fail('sse/session', { status: 502 });
  const health = new HealthSource(feeds);
  await Promise.all([health.refresh(), settle()]);
  expect(health.problems.map(({ object }) => object.name)).toEqual(['House']);
});
