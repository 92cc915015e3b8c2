import { autorun } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { catalog } from '../../../cloud/catalog';
import { runCatalog } from '../catalog/catalog';
import { settle, versions } from '../realtime/testStreams';
import { setTexts } from '../texts/translate';
import { filterLabel } from './filterLabels';
import { accountSystems, listFilters } from './filters';
import { startLists } from './testLists';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(versions)('%s: options follow the account, and the selection becomes a query', async (version) => {
  const { cloud, home, lists } = startLists(version);
  const filters = listFilters(lists, 'programs');
  const systems = accountSystems(lists);
  const seen: unknown[] = [];
  const stop = autorun(() => seen.push(systems.ids));
  await filters.refresh();
  await settle();
  expect(filters.valuesOf('systems')).toEqual(['412', '97', '230']);
  expect(filters.names[97]).toMatchObject({ name: 'Greenhouse', type: 0x1001006 });
  expect(filters.valuesOf('nothing')).toEqual([]);
  filters.select('types', ['33579009']);
  filters.select('statuses', ['7', '8']);
  filters.select('statuses', ['8'], false);
  filters.select('systems', ['97']);
  filters.clear(['systems']);
  filters.select('other', ['x']);
  expect(filters.query()).toEqual({ types: ['33579009'], state_statuses: ['7'], other: ['x'] });
  expect(filters.isSelected('statuses', '8')).toBe(false);
  filters.clear();
  expect(filters.query()).toEqual({});

  home.set(33, 'state.value', 5);
  home.add({ id: 5, type: 0x1001006, name: 'Sauna', system_id: 5, order: 90, state: { status: 3 } });
  await settle(2_000);
  stop();
  expect(seen).toEqual([undefined, [412, 97, 230], [412, 97, 230, 5]]);
  expect(cloud.missed).toEqual([]);
});

test('several changes cause one load, and a load that is overtaken ends with the newer one', async () => {
  const { cloud, lists } = startLists('v3');
  const filters = listFilters(lists, 'devices');
  const asked = () => cloud.calls.length;
  cloud.fail('sse/devices/filters', { status: 502 });
  await expect(filters.refresh()).rejects.toMatchObject({ details: { http_status: 502 } });
  await settle(5_000);
  expect([asked(), filters.valuesOf('systems').length]).toEqual([2, 3]);
  const ended: string[] = [];
  void filters.refresh().then(() => ended.push('first'));
  const second = filters.refresh().then(() => ended.push('second'));
  expect(ended).toEqual([]);
  await second;
  expect([asked(), ended]).toEqual([4, ['first', 'second']]);
  for (let i = 0; i < 3; i++) {
    [...cloud.streams.open].at(-1)!.send('update', '');
    await settle(300);
  }
  await settle(1_000);
  expect(asked()).toBe(5);
  [...cloud.streams.open].at(-1)!.send('create', { filters: { types: { 1: 1 } } });
  await settle();
  expect([filters.valuesOf('systems'), accountSystems(lists).ids?.length]).toEqual([[], 3]);
  const last = filters.refresh();
  filters.close();
  await expect(last).rejects.toThrow('too late');
});

test('controllers that the cloud refuses fail the load, and are requested again', async () => {
  const { cloud, lists } = startLists('v4');
  const filters = listFilters(lists, 'devices');
  cloud.fail('objects/sse/add', { status: 403 });
  await expect(filters.refresh()).rejects.toMatchObject({ details: { http_status: 403 } });
  await filters.refresh();
  expect(Object.keys(filters.names)).toHaveLength(3);
});

test('the values of filters have labels', () => {
  runCatalog(catalog);
  const label = (section: string, value: string) => filterLabel(section, value, { 97: { name: 'Greenhouse' } });
  const cases = [
    ['systems', '97', 'Greenhouse'],
    ['systems', '98', '98'],
    ['categories', '9', 'Смесители'],
    ['types', String(0x1004000), 'Датчики уровня'],
    ['statuses', '7', 'Норма'],
    ['statuses', 'x', 'x'],
    ['connections', '7', 'ТОК'],
    ['connections', '13', '13'],
    ['constructor', '1', '1'],
  ] as const;
  expect(cases.map(([section, value]) => label(section, value))).toEqual(cases.map(([, , text]) => text));
  setTexts('en', { 'Подключение системы к серверу': 'Connection to the server' });
  expect(label('connections', '12')).toBe('Connection to the server');
});
