import { reaction, when } from 'mobx';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeClients } from '../../core/api/testClients';
import { Notices } from '../../core/notices';
import { makeStore } from '../../core/objects/testStore';
import { Settings } from '../../core/settings/appSettings';
import { ListFilters } from '../../core/settings/listFilters';
import { memoryPreferences } from '../../platform/preferences';
import { ListView } from './listView';

/** The list of devices; each call is a start of the app on the same phone. */
function onePhone() {
  const { cloud, oldCabinet, told } = makeClients('old');
  const { store: objects } = makeStore('v3');
  const preferences = memoryPreferences();
  async function start() {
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
    await when(() => view.list.isLoaded && view.systemChoices.length > 0);
    return view;
  }
  return { cloud, told, home: cloud.account('ann@home.test', 'old')!.oldHome, start };
}

const names = ({ items }: ListView) => items.map(({ name }) => name);

test('a filter of the sheet holds after a restart, a tap on a controller doesn’t', async () => {
  const { home, start } = onePhone();
  // Some controllers don't say that they belong to themselves.
  home.set(3013, 'id_system', null);
  const view = await start();
  const all = names(view);
  expect(view.systemChoices).toEqual(['all', 3012, 3013]);
  view.showSystem(3013);
  expect([names(view), view.system]).toEqual([['Workshop'], 3013]);

  const [types, ...others] = view.groups;
  const onlySystems = types!.cases.map((one, at) => ({ ...one, isOn: at === 0 }));
  view.filter([{ ...types!, isEnabled: true, cases: onlySystems }, ...others]);
  const next = await start();
  expect([names(next), next.system]).toEqual([['Cottage', 'Workshop'], 'all']);

  next.reset();
  expect(names(await start())).toEqual(all);
});

test('a controller that is added elsewhere can be chosen, one that is removed no longer', async () => {
  const { cloud, home, told, start } = onePhone();
  const view = await start();
  home.put(3014, 14727, 'Barn', 3014);
  await view.reload();
  expect(view.systemChoices).toEqual(['all', 3012, 3013, 3014]);
  home.remove(3013);
  for (let times = 0; times < 3; times++) {
    cloud.fail('objects/list_systems', 'drop');
    await view.reload();
    expect(view.systemChoices).toEqual(['all', 3012, 3013, 3014]);
  }
  // The page says by itself what it can't load.
  expect(told.notices).toEqual([]);
  view.showSystem(3013);
  await view.reload();
  expect(view.systemChoices).toEqual(['all', 3012, 3014]);
  expect([view.system, names(view)]).toEqual(['all', expect.arrayContaining(['Cottage', 'Barn'])]);
});

test('controllers of the same name are chosen each by itself', async () => {
  const { home, start } = onePhone();
  home.set(3013, 'config.name', 'Cottage');
  const view = await start();
  const systems = view.groups.at(-1)!;
  expect(systems.cases.slice(0, 2).map(({ title }) => title)).toEqual(['Cottage 000030125VR0', 'Cottage 000030135VR0']);
  const onlySecond = systems.cases.map((one, at) => ({ ...one, isOn: at === 1 }));
  view.filter(view.groups.with(-1, { ...systems, isEnabled: true, cases: onlySecond }));
  const next = await start();
  expect(next.items.map(({ id }) => id)).toEqual([3013]);

  // Another one takes its place.
  home.remove(3013);
  home.put(3014, 14727, 'Cottage', 3014);
  await next.reload();
  expect(next.items.map(({ id }) => id)).toEqual([3014]);
});

test('controllers of one name are told apart by their numbers', async () => {
  const { home, start } = onePhone();
  home.set(3012, 'system_name', 'Cottage');
  const view = await start();
  expect(view.controllers.get(3012)).toBe('Cottage');
  // Also if they are of others, and no list of controllers has them.
  for (const id of [5001, 5002])
    home.put(id, 1889, 'Hall', id + 100, { system_name: 'House', system_ident: `VR${id}` });
  await view.reload();
  expect([...view.controllers.values()]).toEqual(expect.arrayContaining(['Cottage', 'House VR5001', 'House VR5002']));
});

test('the list changes when rows come or go, not with every copy', async () => {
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

test('a list is searched by name, and sorted as the phone keeps it', async () => {
  const { cloud, start } = onePhone();
  const view = await start();
  view.find(' cott');
  expect(names(view)).toEqual(['Cottage']);
  await view.sortBy(view.sorting.map((option, at) => ({ ...option, isOn: at === 3 })));
  const next = await start();
  expect(next.sorting.map(({ isOn }) => isOn)).toEqual([false, false, false, true, false]);
  const sorts = cloud.calls.flatMap(({ path, params }) => (path.endsWith('objects/list') ? [params.sort] : []));
  expect([sorts[0], sorts.at(-1)]).toEqual([['system'], ['no_connection_first']]);
});
