import { beforeAll, expect, test } from 'vitest';
import catalogFile from '../../../assets/schema/catalog.json?raw';
import { openTestObject } from '../../core/catalog/binding/testObject';
import { runCatalog } from '../../core/catalog/catalog';
import { parseCatalog } from '../../core/catalog/parseCatalog';
import { sampleObject } from '../../core/catalog/samples/sampleObject';
import type { JsonMap } from '../../core/json/json';
import { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { setTexts } from '../../core/texts/translate';
import { contentsOf } from './contents';
import { defaultTab, firstTab, type ObjectTab, objectTabs, tabKey, tabNamed } from './tabs';

beforeAll(() => setTexts('en', {}));

const section = (id: string, kind = 'toggle') => ({
  id,
  caption: 'one',
  groups: [[{ id, kind, path: id, command: 0 }]],
});
const tab = (id: string, flags: JsonMap = {}) => ({ id, caption: 'one', sections: [id], ...flags });
const week = {
  ...section('week', 'schedule'),
  groups: [[{ id: 'week', kind: 'schedule', path: 'week', options: [] }]],
};
const graph = { panels: [{ series: [{ line: 1 }] }] };
const sensors = { sensorsGraph: { path: 'settings.sensors' } };
const controller = 0x1001006;

const everything = {
  settings: [...['both', 'start', 'late', 'plain', 'economy', 'other'].map((id) => section(id)), week],
  sectionTabs: [
    tab('late', { afterSchedule: true }),
    tab('both', { first: true, afterSchedule: true }),
    tab('plain'),
    tab('start', { first: true }),
  ],
  modeSelect: { path: 'mode', payloadKey: 'mode', command: 34 },
  objectTabs: [{ id: 'keys', path: 'dashboard.keys' }],
  children: true,
  backups: {},
  ...sensors,
};

test.each<[string, number, JsonMap, string]>([
  [
    'a device with every possible tab',
    0x1018001,
    everything,
    'graph children both start modes schedule plain settings keys late journal information access backup',
  ],
  ['a programme without modes', 0x2005001, { settings: [week, section('a')] }, 'settings schedule journal access'],
  ['a sensor with charts', 0x100c001, { graph }, 'graph telemetry information access'],
  ['a schedule', 0x2003001, { settings: [week], ...sensors }, 'schedule graph journal access'],
  ['a camera', 0x1020001, { photos: true, journal: false, ...sensors }, 'photos information access'],
  ['a controller', controller, sensors, 'graph scheme journal information access'],
  ['the first controller model, which has no charts', 0x1001001, sensors, 'scheme journal information access'],
  ['the block of a boiler line', 0x1029001, { buderus: true }, 'modules settings journal information access'],
  ['a module of such a block', 0x1028002, { buderus: true }, 'state settings journal information access'],
])('%s has its tabs in order', (_, type, config, ids) => {
  const { object } = openTestObject(config, { type });
  const tabs = objectTabs(object).map(({ id }) => id);
  expect(tabs.join(' ')).toBe(ids);
});

test('the settings tab of a programme with circuits is named after their cascade', () => {
  const titleOf = (config: JsonMap) =>
    objectTabs(openTestObject({ settings: [section('a')], ...config }).object).find(({ id }) => id === 'settings')
      ?.title;
  expect([titleOf({}), titleOf({ circuits: {} })]).toEqual(['Settings', catalogText('controllers.object.cascade')]);
});

test('a controller has no charts while it is being updated', () => {
  const { object } = openTestObject(sensors, { type: controller, state: { status: 21 } });
  const hasCharts = () => objectTabs(object).some(({ id }) => id === 'graph');
  expect(hasCharts()).toBe(false);
  object.patch([{ jsonpath: '$.state.status', operation: 'update', value: 7 }]);
  expect(hasCharts()).toBe(true);
});

test('the service tab is shown if it has actions, some of which need the debug mode', () => {
  const { object } = openTestObject({ service: [{ id: 'update-firmware', caption: 'one' }] });
  const isThere = (isDebugging: boolean) => objectTabs(object, isDebugging).some(({ id }) => id === 'service');
  expect([false, true].map(isThere)).toEqual([false, true]);
});

test('objects open with the tab that the user has chosen for their type, as long as it exists', () => {
  const { object } = openTestObject(everything);
  const opened = (choice?: string) => firstTab(object, { firstTab: () => choice })?.id;
  expect([opened(), opened('keys'), opened('gone')]).toEqual([defaultTab(object)?.id, 'keys', defaultTab(object)?.id]);
  expect(tabNamed(object, 'modes')?.id).toBe('modes');
});

test('some tabs have other names in links and settings', () => {
  const { object } = openTestObject(everything);
  const keys = ['graph', 'telemetry', 'information', 'backup', 'modes'].map((id) => tabKey(object, { id, title: '' }));
  expect(keys).toEqual(['timeline', 'journal', 'info', 'backups', 'modes']);
  const { object: plain } = openTestObject({ graph });
  expect(tabKey(plain, { id: 'graph', title: '' })).toBe('overview');
  // Both open the charts, whichever the type has.
  for (const charts of [sensors, { graph }]) {
    const { object: programme } = openTestObject({ ...charts, circuits: {} });
    expect(['overview', 'timeline'].map((name) => tabNamed(programme, name)?.id)).toEqual(['graph', 'graph']);
  }
});

test('every tab of the catalog’s objects has a component', () => {
  const catalog = parseCatalog(catalogFile);
  runCatalog(catalog);
  const objects = [...catalog.types.keys()].map((type) => new CloudObject(sampleObject(type, catalog)));
  // The built-in catalog has no tab with this source.
  const ofData: ObjectTab = { id: 'keys', title: '', source: 'data' };
  const withoutPage = [...objects.flatMap((object) => objectTabs(object)), ofData].filter((tab) => !contentsOf(tab));
  expect(new Set(withoutPage.map(({ id }) => id))).toEqual(new Set());
});
