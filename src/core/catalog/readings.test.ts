import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { settingsLayout } from './pageTabs';
import { parseCatalog } from './parseCatalog';
import { pageMetrics, tileMetrics } from './readings';
import { smallDocument, smallType } from './smallDocument';
import { statusInfo, statusTable } from './statuses';

const type = 0x1001001;
const read = (config: JsonMap, more: JsonMap = {}) =>
  parseCatalog(JSON.stringify(smallDocument([smallType('0x1001001', config, more)])));

test('reads the metrics of a type, with their marks for tiles', () => {
  const metrics = read({
    widget: { metrics: ['a', 'b'] },
    metrics: [
      { path: 'a', text: true, precision: 2 },
      { path: 'b', maxPath: 'c', unit: 'one' },
      { path: 'd', labels: [{ value: 1, label: 'one' }] },
    ],
    modes: [{ path: ['e', 'f'], icon: 'burner' }],
  }).view(type, tileMetrics);
  expect(metrics.map(({ kind, isOnTile }) => [kind, isOnTile])).toEqual([
    ['text', true],
    ['range', false],
    ['labels', false],
    ['icons', false],
  ]);
  expect(metrics[0]).toMatchObject({ precision: undefined });
  expect(metrics[3]).toMatchObject({ paths: ['e', 'f'], icons: [{ icon: 'flame' }] });
});

test('the metrics of a page inherit paths from the config, but no texts', () => {
  const dashboard: JsonMap = {
    metrics: [
      { path: 'a', whenEmpty: 'не показывается' },
      { path: 'b', caption: { key: 'new', ru: 'новое' }, whenEmpty: { text: 'one' }, target: { path: 't' } },
    ],
    icons: [{ paths: ['m'], icon: 'dhw' }],
  };
  const config = {
    metrics: [{ path: 'a', addPath: 'plus', caption: 'one', unit: 'one' }],
    modes: [{ path: 'm', icon: 'dhw', equals: 2 }],
  };
  const [first, second, icons] = read(config, { dashboard }).view(type, pageMetrics);
  expect(first).toMatchObject({ addPath: 'plus', caption: '', unit: undefined, hideOnNull: true });
  expect(second).toMatchObject({ caption: 'новое', missing: 'one по-русски', targetPath: 't', hideOnNull: false });
  expect(icons).toMatchObject({ icons: [{ icon: 'faucet', equals: 2 }] });
  const malformed = read(config, { dashboard: { metrics: ['a'] } });
  expect(malformed.view(type, pageMetrics)).toEqual(malformed.view(type, tileMetrics));
});

test('knows which states carry a reading and which the user may rename', () => {
  const rename = { id: 'name', kind: 'text', path: 'customization.name.12' };
  const catalog = read({
    value: { unit: 'units.percent', precision: 1 },
    statusesWithValue: [7],
    settings: [{ id: 'a', groups: [[rename]] }],
  });
  const statuses = catalog.view(type, statusTable);
  expect([...statuses.keys()]).toEqual([0, 7, 12]);
  expect([statuses.get(7), statuses.get(12)]).toMatchObject([
    { label: 'states.7 по-русски', hasReading: true, isCustomizable: false },
    { label: '12', hasReading: false, isCustomizable: true },
  ]);
  expect(catalog.view(type, statusInfo)).toMatchObject({ unitKind: 'percent', hasCustomNames: true, precision: 1 });
});

test('spreads the sections of a type over the tabs of its page', () => {
  const entry = (id: string, more: JsonMap = {}) => ({ id, kind: 'toggle', path: id, ...more });
  const schedule = (id: string) => entry(id, { kind: 'schedule' });
  const section = (id: string, ...entries: JsonMap[]) => ({ id, groups: [entries] });
  const layout = read({
    modeSelect: { path: 'mode', payloadKey: 'mode', command: 34 },
    settings: [
      section('week', schedule('week')),
      section('economy', entry('a'), schedule('later')),
      section('comfort', entry('b')),
      section('name', entry('name')),
      section('rest', entry('c')),
      { ...section('hidden', entry('d')), hidden: true },
    ],
    sectionTabs: [
      { id: 'tab', caption: 'one', sections: ['comfort', 'gone'], views: [{ id: 'v', sections: ['rest'] }] },
      { id: 'empty', caption: 'one', sections: ['hidden'] },
    ],
  }).view(type, settingsLayout);
  const ids = (sections: readonly { id: string }[]) => sections.map(({ id }) => id);
  expect([ids(layout.sectionTabs), ids(layout.modeSections), ids(layout.otherSections)]).toEqual([
    ['tab'],
    ['economy'],
    ['rest'],
  ]);
  expect([layout.schedule?.id, layout.sectionTabs[0]?.views]).toEqual(['week', []]);
});
