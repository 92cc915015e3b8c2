import { beforeAll, expect, test } from 'vitest';
import catalogFile from '../../../../../assets/schema/catalog.json?raw';
import type { JsonMap } from '../../../json/json';
import { CloudObject } from '../../../objects/cloudObject';
import { setTexts } from '../../../texts/translate';
import { runCatalog } from '../../catalog';
import { parseCatalog } from '../../parseCatalog';
import { blockModules, moduleFaults, slotsOf } from './modules';
import { blockFaults, blockSummary, heatSources, rangesText } from './overview';
import { settingsGroups } from './settings';
import { stateGroups } from './state';
import { blockTone } from './tone';

beforeAll(() => {
  setTexts('en', {});
  runCatalog(parseCatalog(catalogFile));
});

const [block, adapter, boiler, dhw, fm458, circuit] = [
  0x1029001, 0x1028001, 0x1028002, 0x1028003, 0x1028004, 0x1028005,
];

const module = (type: number, dashboard: JsonMap, more: JsonMap = {}) =>
  new CloudObject({ id: type, type, name: `M${type & 7}`, state: { status: 7 }, dashboard, ...more });

/** A cascade of boilers, some of them blocked. */
const cascade = (count: number, ...blocked: number[]): JsonMap => {
  const items = Array.from({ length: count }, (_, index) => [
    index + 1,
    { power: 40, flags: { blocked: blocked.includes(index + 1), two_stage: 1 } },
  ]);
  const dashboard = { boilers: { active: 1, available: count, items: Object.fromEntries(items) } };
  return { id: 4, type: fm458, name: 'FM &amp; 458', state: { status: 7 }, dashboard };
};

function summedUp(status: number, ...modules: JsonMap[]) {
  const object = module(block, { children: modules }, { state: { status } });
  const known = blockModules(object);
  const faults = blockFaults(object, known);
  return { object, known, faults, texts: faults.map(({ text }) => text), tone: blockTone(object) };
}

test('an installation names its blocked boilers, and turns red only when none is left', () => {
  const { faults, tone, object, known } = summedUp(7, cascade(4, 2, 3));
  expect(faults).toEqual([
    {
      module: 'FM & 458',
      text: 'Boilers 2, 3 have faults',
      detail: 'FM & 458\nBoiler 2: blocked\nBoiler 3: blocked',
    },
  ]);
  expect([tone, blockSummary(object, known)]).toEqual(['other', '1 of 4 boilers running']);
  const all = summedUp(7, cascade(4, 1, 2, 3, 4));
  expect([all.texts, all.tone]).toEqual([['Boilers 1–4 have faults'], 'alarm']);
  expect(summedUp(7, cascade(2)).tone).toBeUndefined();
  expect(rangesText([8, 1, 2, 3, 5, 6])).toBe('1–3, 5, 6, 8');
});

test('an offline installation shows no faults of its modules', () => {
  const { texts, tone, object, known } = summedUp(0, cascade(2, 1, 2));
  expect([texts, tone]).toEqual([[], 'offline']);
  expect(heatSources(object, known).map(({ error }) => error)).toEqual([undefined, undefined]);
});

test('one working boiler keeps an installation from turning red', () => {
  const single = (id: number, status: number): JsonMap => ({ id, type: boiler, name: `B${id}`, state: { status } });
  expect(summedUp(7, single(1, 66)).tone).toBe('alarm');
  const { tone, object, known } = summedUp(7, single(1, 66), single(2, 7));
  expect(tone).toBe('other');
  expect(heatSources(object, known).map(({ key, error }) => [key, !!error])).toEqual([
    ['boiler-1', true],
    ['boiler-2', false],
  ]);
});

test('shows the modules in the slots of an adapter, and their faults', () => {
  const slots = {
    1: { module: 1 },
    2: { module: 23, error: 9 },
    4: { module: 0, error: 0 },
    a: { module: 22, error: 4 },
  };
  const object = module(adapter, { slots });
  expect(slotsOf(object).map(({ label, module: name, error }) => `${label} ${name} ${error ?? ''}`)).toEqual([
    '1 Free ',
    '2 Module 23 error 9',
    '3 — ',
    '4 Defective ',
    'A FM458 the module does not answer',
  ]);
  expect(moduleFaults(object).map(({ caption }) => caption)).toEqual([
    'Slot 2: error 9',
    'Slot A: the module does not answer',
  ]);
});

const rowsOf = (groups: ReturnType<typeof stateGroups>) =>
  Object.fromEntries(groups.flatMap(({ rows }) => rows.map(({ title, value, detail }) => [title, detail ?? value])));

test('shows what a module does, with a dash for missing values, never 0', () => {
  const input = { flags: { manual2: true, load_limit: true, sequence_change: 1 } };
  const items = {
    1: { supply: 58.25, power: 55, flags: { blocked: true } },
    2: { power: 40, flags: { two_stage: true } },
    3: 'x',
  };
  const rows = rowsOf(
    stateGroups(module(fm458, { input, power: { source: 13 }, burner: { setpoint: '65' }, boilers: { items } })),
  );
  expect(rows).toMatchObject({
    Inputs: 'Boiler 2: manual · External power limit',
    'Power is set by': '—',
    'Target power': '—',
    'Boiler sequence': 'No. —',
    'Boiler 1': 'blocked',
    'Boiler 2': 'two-stage burner · 40 %',
  });
  expect(rows['Boiler 3']).toBeUndefined();
  expect(rowsOf(stateGroups(module(dhw, { mode: { reload: true }, heating: { reload: true } })))).toEqual({
    Heating: 'Reheating',
  });
  expect(rowsOf(stateGroups(module(circuit, { curve: { minus10: 58 }, pump: { state: 1 } })))).toEqual({
    Pump: 'Stopped',
    'Mixing valve': '—',
    'At −10 °C outside': '58 °C',
  });
  expect(rowsOf(stateGroups(module(boiler, {})))).toMatchObject({
    Burner: 'Unknown',
    'Additional sensor': 'No sensor',
  });
});

test('names the codes of settings, and omits those that depend on a switch that is off', () => {
  const settings = { mode: 3, disinfection: { enabled: false, day: 7 }, dhw: { setpoint: -5 } };
  const rows = rowsOf(settingsGroups(module(dhw, {}, { settings })));
  expect(rows).toMatchObject({ Mode: 'Code 3', 'Highest temperature': '—', 'Start optimization': 'Off' });
  expect(rows).not.toHaveProperty('Day');
  const count = (boilers: number) =>
    settingsGroups(module(fm458, {}, { settings: { boilers: { count: boilers } } }))
      .flatMap((group) => group.rows)
      .filter(({ title }) => title.startsWith('Supply of boiler')).length;
  expect([count(12), count(0)]).toEqual([8, 0]);
});
