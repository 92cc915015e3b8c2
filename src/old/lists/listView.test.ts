import { reaction, when } from 'mobx';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeClients } from '../../core/api/testClients';
import { Notices } from '../../core/notices';
import { makeStore } from '../../core/objects/testStore';
import { Settings } from '../../core/settings/appSettings';
import { ListFilters } from '../../core/settings/listFilters';
import { memoryPreferences } from '../../platform/preferences';
import { ListView } from './listView';

/** A phone. `open` opens the list of devices; `start` restarts the app before, and waits for the list. */
function onePhone() {
  const { cloud, oldCabinet, told } = makeClients('old');
  const { store: objects } = makeStore('v3');
  const preferences = memoryPreferences();
  async function open() {
    const settings = new Settings(preferences, new Notices());
    await settings.load();
    const removal = { onDeleted: () => () => {} };
    const view = new ListView(
      'devices',
      { oldCabinet, settings, listFilters: new ListFilters(preferences) },
      { objects, removal },
    );
    view.open();
    onTestFinished(() => view.close());
    return view;
  }
  async function start() {
    objects.resetObjectStore();
    const view = await open();
    await when(() => view.list.isLoaded && view.filters.systemChoices.length > 0);
    return view;
  }
  return { cloud, told, home: cloud.account('ann@home.test', 'old')!.oldHome, objects, open, start };
}

const names = ({ items }: ListView) => items.map(({ name }) => name);

test('a filter from the sheet survives a restart, a controller chosen by a tap doesn’t', async () => {
  const { home, start } = onePhone();
  // Some controllers come without `id_system`, which would be their own id.
  home.set(3013, 'id_system', null);
  const view = await start();
  const all = names(view);
  expect(view.filters.systemChoices).toEqual(['all', 3012, 3013]);
  view.filters.showSystem(3013);
  expect([names(view), view.filters.system]).toEqual([['Workshop'], 3013]);

  const [types, ...others] = view.filters.groups;
  const onlySystems = types!.cases.map((one, at) => ({ ...one, isOn: at === 0 }));
  view.filters.filter([{ ...types!, isEnabled: true, cases: onlySystems }, ...others]);
  const next = await start();
  expect([names(next), next.filters.system]).toEqual([['Cottage', 'Workshop'], 'all']);

  next.filters.reset();
  expect(names(await start())).toEqual(all);
});

test('a controller that was added elsewhere can be chosen, one that was removed can’t', async () => {
  const { cloud, home, told, start } = onePhone();
  const view = await start();
  home.put(3014, 14727, 'Barn', 3014);
  await view.reload();
  expect(view.filters.systemChoices).toEqual(['all', 3012, 3013, 3014]);
  home.remove(3013);
  for (let times = 0; times < 3; times++) {
    cloud.fail('objects/list_systems', 'drop');
    await view.reload();
    expect(view.filters.systemChoices).toEqual(['all', 3012, 3013, 3014]);
  }
  // The page itself shows the failure.
  expect(told.notices).toEqual([]);
  view.filters.showSystem(3013);
  await view.reload();
  expect(view.filters.systemChoices).toEqual(['all', 3012, 3014]);
  expect([view.filters.system, names(view)]).toEqual(['all', expect.arrayContaining(['Cottage', 'Barn'])]);
});

test('a list has the controllers at once if a page of the account has loaded them', async () => {
  const { objects, open, start } = onePhone();
  await start();
  expect((await open()).filters.systemChoices).toEqual(['all', 3012, 3013]);
  // As when the account changes.
  objects.resetObjectStore();
  expect((await open()).filters.systemChoices).toEqual([]);
});

test('controllers of the same name can be chosen separately', async () => {
  const { home, start } = onePhone();
  home.set(3013, 'config.name', 'Cottage');
  const view = await start();
  const systems = view.filters.groups.at(-1)!;
  expect(systems.cases.slice(0, 2).map(({ title }) => title)).toEqual(['Cottage 000030125VR0', 'Cottage 000030135VR0']);
  const onlySecond = systems.cases.map((one, at) => ({ ...one, isOn: at === 1 }));
  view.filters.filter(view.filters.groups.with(-1, { ...systems, isEnabled: true, cases: onlySecond }));
  const next = await start();
  expect(next.items.map(({ id }) => id)).toEqual([3013]);

  // Another controller of the same name replaces it.
  home.remove(3013);
  home.put(3014, 14727, 'Cottage', 3014);
  await next.reload();
  expect(next.items.map(({ id }) => id)).toEqual([3014]);
});

test('controllers of the same name are shown with their serial numbers', async () => {
  const { home, start } = onePhone();
  home.set(3012, 'system_name', 'Cottage');
  const view = await start();
  expect(view.controllers.get(3012)).toBe('Cottage');
  // Also controllers of other users, which no list of controllers has.
  for (const id of [5001, 5002])
    home.put(id, 1889, 'Hall', id + 100, { system_name: 'House', system_ident: `VR${id}` });
  await view.reload();
  expect([...view.controllers.values()]).toEqual(expect.arrayContaining(['Cottage', 'House VR5001', 'House VR5002']));
});

test('the list changes when rows are added or removed, not with every reload', async () => {
  const { home, start } = onePhone();
  const view = await start();
  const changed = vi.fn();
  onTestFinished(reaction(() => view.items, changed));
  home.set(3101, 'state.value', 11.5);
  await view.reload();
  expect(changed).not.toHaveBeenCalled();
  home.remove(3101);
  await view.reload();
  expect(changed).toHaveBeenCalledOnce();
});

test('a list can be searched by name, and its order is stored on the phone', async () => {
  const { cloud, start } = onePhone();
  const view = await start();
  view.setSearch(' cott');
  expect(names(view)).toEqual(['Cottage']);
  await view.sortBy(view.sorting.map((option, at) => ({ ...option, isOn: at === 3 })));
  const next = await start();
  expect(next.sorting.map(({ isOn }) => isOn)).toEqual([false, false, false, true, false]);
  const sorts = cloud.calls.flatMap(({ path, params }) => (path.endsWith('objects/list') ? [params.sort] : []));
  expect([sorts[0], sorts.at(-1)]).toEqual([['system'], ['no_connection_first']]);
});
