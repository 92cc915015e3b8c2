import { observable, observableRef } from 'mobx';
import { expect, onTestFinished, test, vi } from 'vitest';
import { catalog } from '../../../cloud/catalog';
import { ann } from '../../../tests/device';
import { openHome } from '../../../tests/home';
import type { App } from '../../core/app';
import { runCatalog } from '../../core/catalog/catalog';
import type { Hub } from '../../core/hub';
import { listFilters } from '../../core/lists/filters';
import type { ObjectList } from '../../core/lists/objectLists';
import { newDevice, startLists } from '../../core/lists/testLists';
import { programmeKind, typeCode } from '../../core/model/typeCode';
import { CloudObject } from '../../core/objects/cloudObject';
import { StoredObject } from '../../core/objects/storedObject';
import { AppContext, HubContext } from '../../ui/appContext';
import { Selection } from '../../ui/lists/selection';
import { draw, press, step, texts } from '../../ui/navigation/testStage';
import type { AccountList } from './accountList';
import { FilterMenu, GroupMenu } from './FilterMenus';
import { FlatList } from './FlatList';
import ProgrammesPage from './ProgrammesPage';
import { Tree } from './Tree';

const app = { theme: { isDark: false } } as App;
const hub = { lists: { systemStates: () => ({ controllers: [], isOffline: () => false }) } } as unknown as Hub;

/** Collects the ids of drawn objects: each view reads its object's id. */
function followReads(): Set<number> {
  const drawnIds = new Set<number>();
  const { get } = Object.getOwnPropertyDescriptor(StoredObject.prototype, 'id')!;
  const spy = vi.spyOn(StoredObject.prototype, 'id', 'get').mockImplementation(function (this: StoredObject) {
    drawnIds.add(get!.call(this));
    return get!.call(this);
  });
  onTestFinished(() => spy.mockRestore());
  return drawnIds;
}

test.each([
  ['flat list', 7],
  ['tree', 7],
  ['tree', 412],
])('in a %s an update redraws only the row of its object', async (form, id) => {
  const house = new CloudObject({ id: 412, type: 0x1001006, name: 'House', state: { status: 3 } });
  const devices = Array.from({ length: 200 }, (_, at) => new CloudObject(newDevice(at)));
  const flat = { kind: 'devices', items: devices, hasMore: false } as unknown as ObjectList;
  const selection = new Selection(() => devices);
  const tree = {
    items: [house],
    openIds: new Set([412]),
    childrenOf: (object: CloudObject) => (object === house ? devices : []),
    branchOf: () => ({ state: 'loaded' }),
  };
  await draw(
    <AppContext value={app}>
      <HubContext value={hub}>
        {form === 'tree' ? (
          <Tree list={{ kind: 'devices', tree, selection, state: {} } as unknown as AccountList} onOpen={() => {}} />
        ) : (
          <FlatList list={flat} selection={selection} onOpen={() => {}} />
        )}
      </HubContext>
    </AppContext>,
  );
  const drawnIds = followReads();
  const changed = [house, ...devices].find((object) => object.id === id)!;
  drawnIds.clear();
  await step(() => changed.patch([{ jsonpath: 'name', value: 'Boiler' }]));
  expect(texts('button').filter((text) => text?.startsWith('Boiler'))).toHaveLength(1);
  expect([...drawnIds]).toEqual([id]);
  // So does selecting the object.
  await step(() => selection.begin());
  drawnIds.clear();
  await step(() => selection.toggle(changed));
  expect(texts('[data-selected]')).toHaveLength(1);
  expect([...drawnIds]).toEqual([id]);
});

test('a device that joins a flat list draws only its own row, and each row has its position', async () => {
  const drawn: number[] = [];
  const states = { controllers: [], isOffline: ({ id }: CloudObject) => !drawn.push(id) };
  const devices = Array.from({ length: 30 }, (_, at) => new CloudObject(newDevice(at + 1)));
  const list = observable({ kind: 'devices', items: devices, hasMore: false }, { items: observableRef });
  const selection = new Selection(() => devices);
  await draw(
    <AppContext value={app}>
      <HubContext value={{ lists: { systemStates: () => states } } as unknown as Hub}>
        <FlatList list={list as unknown as ObjectList} selection={selection} onOpen={() => {}} />
      </HubContext>
    </AppContext>,
  );
  drawn.length = 0;
  await step(() => void (list.items = [new CloudObject(newDevice(31)), ...devices]));
  expect(drawn).toEqual([31]);
  const rows = [...document.querySelectorAll('li')];
  const places = rows.map((row) => `${row.getAttribute('aria-posinset')} of ${row.getAttribute('aria-setsize')}`);
  expect(places).toEqual(rows.map((_, at) => `${at + 1} of 31`));
});

test('a group of states is ticked once all its states are, and "Reset" keeps filters that the tree does not show', async () => {
  runCatalog(catalog);
  const filters = listFilters(startLists('v4').lists, 'devices');
  const { id, codes } = catalog.stateGroups.find((group) => group.codes.length > 1)!;
  const [one, other] = codes.map(String) as [string, string];
  Object.assign(filters, { options: { systems: [97, 412], statuses: [one, other], types: { 4097: 2 } } });
  const list = { filters, state: { isFlat: false } } as unknown as AccountList;
  const tap = async (name: string) => {
    await step(() => document.querySelector<HTMLElement>(`[data-testid="${name}"]`)!.click());
    return document.querySelector(`[data-testid="${name}"]`)?.getAttribute('aria-checked');
  };
  filters.select('systems', ['97']);
  filters.select('statuses', [one]);
  await draw(
    <HubContext value={hub}>
      <GroupMenu list={list} />
      <FilterMenu list={list} />
    </HubContext>,
  );
  await tap('lists.groups.trigger');
  expect(document.querySelector(`[data-testid="lists.groups.${id}"]`)!.getAttribute('aria-checked')).toBe('false');
  expect(await tap(`lists.groups.${id}`)).toBe('true');
  expect(filters.query()).toEqual({ system_ids: ['97'], state_statuses: [one, other] });

  await tap('lists.filters.trigger');
  const titles = [...document.querySelectorAll('header')].map(({ textContent }) => textContent);
  expect(titles.slice(-2)).toEqual(['statuses', 'lists.types']);
  await tap('lists.filters.clear');
  expect(filters.query()).toEqual({ system_ids: ['97'] });
});

test('the filters show the serial numbers of controllers with equal names', async () => {
  runCatalog(catalog);
  const controllers = [97, 412].map(
    (id) => new CloudObject({ id, type: 0x1001006, name: 'House', serial_number: `QC${id}` }),
  );
  const filters = listFilters(startLists('v4').lists, 'devices');
  Object.assign(filters, { options: { systems: [97, 412] } });
  await draw(
    <HubContext value={{ lists: { systemStates: () => ({ controllers }) } } as unknown as Hub}>
      <FilterMenu list={{ filters, state: { isFlat: true } } as unknown as AccountList} />
    </HubContext>,
  );
  await step(() => document.querySelector<HTMLElement>('[data-testid="lists.filters.trigger"]')!.click());
  expect(texts('[data-testid^="lists.filters.systems"]')).toEqual(['House QC97', 'House QC412']);
});

test('a branch is shown once it has loaded completely, and stays while it reloads', async () => {
  const house = new CloudObject({ id: 412, type: 0x1001006, name: 'House' });
  const devices = [1, 2, 3].map((id) => new CloudObject(newDevice(id)));
  const branch = observable({ state: 'loading', found: devices.slice(1) }, { found: observableRef });
  const tree = {
    items: [house],
    openIds: new Set([412]),
    childrenOf: (object: CloudObject) => (object === house ? branch.found : []),
    branchOf: () => ({ state: branch.state }),
  };
  await draw(
    <AppContext value={app}>
      <Tree
        list={{ kind: 'devices', tree, selection: new Selection(() => []), state: {} } as unknown as AccountList}
        onOpen={() => {}}
      />
    </AppContext>,
  );
  const rowsAfter = async (change: Partial<typeof branch>) => {
    await step(() => Object.assign(branch, change));
    return texts('li li').length;
  };
  expect(await rowsAfter({})).toBe(0);
  expect(await rowsAfter({ state: 'loaded', found: [] })).toBe(0);
  expect(texts('li p')).toEqual(['lists.nothingElse']);
  expect(await rowsAfter({ state: 'loaded', found: devices })).toBe(3);
  expect(await rowsAfter({ state: 'loading', found: [] })).toBe(3);
  expect(await rowsAfter({ state: 'loaded', found: devices.slice(1) })).toBe(2);
});

test.each([
  ['hierarchy', '\u00a0'],
  ['flat', 'Loaded: 0'],
])('a list without programmes doesn’t claim that there are no controllers: %s', async (display_type, count) => {
  const { cloud, navigator } = await openHome();
  const { objects } = cloud.account(ann.email, 'new')!.home;
  for (const [id, { type }] of objects) if (typeCode(Number(type)).kind === programmeKind) objects.delete(id);
  await step(() => void navigator.push(ProgrammesPage, { query: { display_type } }));
  await expect.poll(() => document.body.textContent).toContain('Add a program');
  expect(document.querySelector('h1 + p')!.textContent).toBe(count);
});

test('the second tap on a button of the selection doesn’t reach the row that moves up', async () => {
  const { navigator } = await openHome();
  await step(() => void navigator.push(ProgrammesPage, { query: { display_type: 'flat' } }));
  const row = () => document.querySelector('[data-testid^="object."]');
  await expect.poll(row).not.toBeNull();
  await step(() => row()!.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true })));
  await expect.poll(() => texts('[data-testid="lists.batch.favorite"]').length).toBe(1);
  const { contentChanges } = navigator;
  await press('lists.batch.favorite');
  await expect.poll(() => texts('[data-testid="lists.batch.favorite"]').length).toBe(0);
  expect(navigator.contentChanges).toBe(contentChanges + 1);
});
