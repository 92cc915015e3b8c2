import { afterEach, expect, test } from 'vitest';
import menuTexts from '../../../../assets/translations/source/controls.picker.json';
import filterTexts from '../../../../assets/translations/source/core.lists.old.json';
import { memoryPreferences } from '../../../platform/preferences';
import type { JsonMap } from '../../json/json';
import { parseObjectRecord } from '../../model/old/records/parse';
import { SystemRecord } from '../../model/old/records/systems';
import { ListFilters } from '../../settings/listFilters';
import { setTexts } from '../../texts/translate';
import { deviceSort } from './deviceSorting';
import { FilterPanel } from './filterPanel';
import { deviceFilters, programmeFilters } from './objectFilters';

afterEach(() => setTexts('ru', {}));

const row = (cloud_type: number, more: JsonMap = {}) => parseObjectRecord({ id: 1, cloud_type, id_system: 5, ...more });
const systems = [new SystemRecord({ id: 5, id_system: 5, cloud_type: 14727, name: 'Cottage' })];
const block = (system_type: number | null) => row(1891, { info: { type: { system_type } } });

/** The names of the cases in a group that match a device. */
const fitting = (group: number, record: ReturnType<typeof row>) =>
  deviceFilters(systems)
    [group]!.cases.filter((one) => one.accepts(record))
    .map(({ name }) => name);

test.each([
  [0, systems[0]!, ['Systems']],
  [0, row(321), ['Analog sensors']],
  [0, row(1473), ['Discrete sensors']],
  [0, block(1002), ['Analog sensors', 'Измерительный блок 8К']],
  [0, block(3001), ['Discrete sensors', 'Измерительный блок 8К']],
  [0, block(0), ['Измерительный блок 8К']],
  [0, block(null), ['Analog sensors', 'Измерительный блок 8К']],
  [0, row(1493), ['Boiler adapters']],
  [0, row(1409), []],
  [0, parseObjectRecord({ id: 1, type: 1889 }), ['Analog sensors']],
  [
    0,
    parseObjectRecord({ id: 1, type: 1891, info: { type: { system_type: 3001 } } }),
    ['Discrete sensors', 'Измерительный блок 8К'],
  ],
  [1, row(385, { info: { iface: { group: 4 } } }), ['Embedded']],
  [2, row(385), ['Connected']],
  [2, row(385, { connection: 0 }), ['Disconnected']],
  [2, row(385, { state: { state: { val: 255 } } }), ['Disconnected']],
  [2, row(6944, { state: { state: { val: 1 } } }), ['Disconnected']],
  [2, systems[0]!, []],
  [3, row(385), ['Cottage']],
  [3, row(385, { id_system: 6 }), ['Foreign systems']],
])('group %i of the filters of devices fits %o as %j', (group, record, names) => {
  expect(fitting(group, record)).toEqual(names);
});

test('only enabled groups count, each by its own rule', () => {
  const devices = new FilterPanel(deviceFilters(systems));
  const sensor = row(385);
  const clear = (panel: typeof devices, group: number) =>
    panel.choices[group]!.cases.forEach((_, place) => panel.choose(group, place, false));
  for (const group of [0, 1, 2, 3]) clear(devices, group);
  expect(devices.accepts(sensor)).toBe(true);
  const seen = [0, 1, 2, 3].map((group) => {
    devices.enable(group, true);
    const isShown = devices.accepts(sensor);
    devices.enable(group, false);
    return isShown;
  });
  expect(seen).toEqual([true, true, false, false]);
  devices.enable(0, true);
  devices.choose(0, 2, true);
  expect([devices.accepts(sensor), devices.accepts(row(1473))]).toEqual([false, true]);

  const programmes = new FilterPanel(programmeFilters(systems));
  programmes.enable(0, true);
  programmes.choose(0, 4, false);
  expect([32772, 32770, 28501].map((type) => programmes.accepts(row(type)))).toEqual([false, true, true]);
});

test('choices are stored, and hold for controllers that come later', async () => {
  const filters = new ListFilters(memoryPreferences());
  const panel = new FilterPanel(deviceFilters(systems));
  panel.enable(3, true);
  panel.choose(3, 0, false);
  await filters.write('Devices', [...panel.choices]);
  const next = new FilterPanel(deviceFilters([]));
  next.restore(await filters.read('Devices'));
  next.choose(0, 1, false);
  next.setGroups(deviceFilters(systems));
  expect([next.accepts(row(385)), next.accepts(row(385, { id_system: 6 }))]).toEqual([false, true]);
  expect([next.choices[0]!.cases[1]!.value, next.choices[3]!.isEnabled]).toEqual([0, true]);
});

test.each([
  ['ru', 'По системам', 'Системы', 'Чужие системы'],
  ['en', 'By system', 'Systems', 'Systems of others'],
] as const)(
  'choices that were stored under former names still apply (%s)',
  async (language, bySystem, own, foreign) => {
    const filters = new ListFilters(memoryPreferences());
    const entries = Object.entries({ ...filterTexts, ...menuTexts }).map(([key, text]) => [key, text[language]]);
    const texts = Object.fromEntries(entries);
    setTexts(language, { ...texts, 'By System': bySystem, Systems: own, 'Foreign systems': foreign });
    const panel = new FilterPanel(deviceFilters(systems));
    // If no kind of device is ticked, all are shown.
    panel.choices[0]!.cases.forEach((_, place) => panel.choose(0, place, false));
    panel.choose(3, 1, false);
    for (const group of [0, 3]) panel.enable(group, true);
    await filters.write('Devices', [...panel.choices]);

    setTexts(language, texts);
    const next = new FilterPanel(deviceFilters(systems));
    next.restore(await filters.read('Devices'));
    expect([next.accepts(row(385)), next.accepts(row(385, { id_system: 6 }))]).toEqual([true, false]);
  },
);

test('devices are sorted in the cloud’s order of importance', () => {
  const off = { deviceSortSystemsFirst: false, deviceSortAlarmFirst: false, deviceSortByType: false };
  const settings = { ...off, deviceSortBySystem: true, deviceSortDisconnectedFirst: true };
  expect(deviceSort(settings)).toEqual(['no_connection_first', 'system']);
});
