import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { LiveDocument, serveLiveDocument } from '../../../cloud/liveDocuments';
import { isJsonMap, type JsonMap } from '../json/json';
import { applyPatch } from '../json/patches';
import { settle, versions } from '../realtime/testStreams';
import { ListedObjects } from './listedObjects';
import { toListRequest } from './listRequest';
import { startLists } from './testLists';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(versions)('%s: a tree begins with its systems, and loads the children of opened ones', async (version) => {
  const { cloud, home, feeds } = startLists(version);
  const objects = new ListedObjects();
  const types: string[] = [];
  const feed = feeds.open({ domain: 'devices', tree: true }, (type, body) => {
    types.push(type);
    objects.apply(type, body);
  });
  const ids = () => objects.all.map(({ id }) => id);
  await feed.load();
  expect([types, ids()]).toEqual([['create'], [412, 97, 230]]);
  await Promise.all([feed.open(97), settle()]);
  const children = ids().slice(3);
  expect(objects.all.slice(3).map(({ parentId }) => parentId)).toEqual(children.map(() => 97));
  home.remove(230);
  home.add({ id: 7, type: 0x1001006, name: 'Sauna', system_id: 7, parent_id: null });
  await settle();
  expect(ids().sort()).toEqual([412, 97, ...children, 7].sort());
  expect(cloud.missed).toEqual([]);
});

/** The state of a list that has applied all events of a snapshot. */
function follow(state: Record<string, JsonMap>, type: string, body: JsonMap) {
  for (const [name, section] of Object.entries(body)) {
    if (type === 'create' && isJsonMap(section)) state[name] = section;
    if (type === 'add') Object.assign((state[name] ??= {}), section);
    if (type === 'remove') for (const id of section as number[]) delete state[name]![id];
  }
  for (const update of type === 'update' && Array.isArray(body.updates) ? (body.updates as JsonMap[]) : []) {
    const { root, id } = update.instance as { root: string; id: number };
    if (state[root]?.[id]) applyPatch(state[root][id], update);
  }
}

test.each(versions)('%s: a board loads the objects that its tiles show, and no others', async (version) => {
  const { cloud, home, feeds } = startLists(version);
  const picture = new LiveDocument(['projects', 'tiles']);
  picture.add('projects', [{ id: 5, name: 'Plan' }]);
  picture.add('tiles', [
    { id: 1, object_id: 33 },
    { id: 2, object_id: 9999 },
  ]);
  serveLiveDocument(cloud, 'projects/:id', () => picture);
  const state: Record<string, JsonMap> = {};
  const types: string[] = [];
  const feed = feeds.open({ path: 'projects/5/' }, (type, body) => {
    types.push(type);
    follow(state, type, body);
  });
  await feed.load();
  expect([types, Object.keys(state.objects!)]).toEqual([['create'], ['33', '412']]);
  expect(state).toMatchObject({ projects: { 5: { name: 'Plan' } }, tiles: { 1: { object_id: 33 } }, commands: {} });

  picture.change('tiles', [{ id: 1, object_id: 91 }]);
  await settle();
  expect(Object.keys(state.objects!)).toEqual(['91', '97']);
  expect(state.tiles![1]).toMatchObject({ object_id: 91 });
  home.set(33, 'state.value', 1);
  home.set(91, 'state.value', 77);
  picture.remove({ tiles: [2] });
  await settle();
  expect(state.objects![91]).toMatchObject({ state: { value: 77 } });
  expect(Object.keys(state.tiles!)).toEqual(['1']);

  types.length = 0;
  home.runCommand({ objectId: 91, code: 0, payload: { name: 'Beds' } });
  await settle(1_000);
  expect([types.at(0), types.at(-1)]).toEqual(['update', 'delete']);
  expect(state.objects![91]).toMatchObject({ name: 'Beds' });

  types.length = 0;
  cloud.streams.forget();
  cloud.streams.closeAll();
  picture.add('tiles', [{ id: 3, object_id: 33 }]);
  await settle(11_000);
  expect(types).toContain('create');
  expect(Object.keys(state.objects!)).toEqual(['33', '91', '97', '412']);
  expect(cloud.missed).toEqual([]);
});

test('a list shows at once what another open list has, before its own objects arrive', async () => {
  const { cloud, feeds } = startLists('v4');
  await Promise.all([feeds.open({ domain: 'devices' }, () => {}).load(), settle()]);
  cloud.fail('objects/sse/add', { late: 2_000 });
  const applyEvent = vi.fn();
  void feeds.open({ domain: 'devices' }, applyEvent).load();
  await settle();
  expect(applyEvent.mock.calls).toEqual([['create', expect.anything()]]);
});

test('a list loads without an object to which the account has no access', async () => {
  const { home, feeds } = startLists('v4');
  vi.spyOn(home.objects, 'has').mockImplementation((id) => id !== 230);
  const objects = new ListedObjects();
  await Promise.all([
    feeds.open({ domain: 'devices' }, (type, body) => void objects.apply(type, body)).load(),
    settle(),
  ]);
  const ids = objects.all.map(({ id }) => id);
  expect([ids.includes(97), ids.includes(230)]).toEqual([true, false]);
});

test('a board that changes while its objects load is reported with the change', async () => {
  const { cloud, feeds, live } = startLists('v4');
  live.session();
  await settle();
  const picture = new LiveDocument(['projects', 'tiles']);
  picture.add('projects', [{ id: 5 }]);
  picture.add('tiles', [{ id: 1, object_id: 33 }]);
  serveLiveDocument(cloud, 'projects/:id', () => picture);
  const state: Record<string, JsonMap> = {};
  const feed = feeds.open({ path: 'projects/5/' }, (type, body) => follow(state, type, body));
  cloud.fail('objects/sse/add', { status: 502 });
  await expect(feed.load()).rejects.toMatchObject({ details: { http_status: 502 } });
  expect(state).toEqual({});
  picture.change('tiles', [{ id: 1, object_id: 91 }]);
  await settle(3_000);
  expect([state.tiles, Object.keys(state.objects!)]).toEqual([{ 1: { id: 1, object_id: 91 } }, ['91', '97']]);
});

test.each(versions)(
  '%s: an object opened on a board gets the outcome of its commands from the board',
  async (version) => {
    const { home, feeds, store } = startLists(version);
    const objects = new ListedObjects();
    const feed = feeds.open({ path: 'widgets' }, (type, body) => objects.apply(type, body));
    await feed.load();
    const lights = objects.all.find(({ id }) => id === 602)!;
    store.openObject(lights, { subscribe: false });
    void lights.sendObjectCommand(5, {}, new Set(['relay']));
    await settle();
    expect([lights.isControllable, lights.isPathPending('relay')]).toEqual([true, true]);
    await settle(1_000);
    expect(lights.isPathPending('relay')).toBe(false);

    const delay = 'settings.delay';
    void lights.sendObjectCommand(0, { settings: { delay: 5 } }, new Set([delay]), { [delay]: 5 });
    home.set(602, 'settings.other', 1);
    await settle();
    expect(lights.valueAt(delay)).toBe(5);
    home.set(602, delay, 9);
    await settle();
    expect(lights.valueAt(delay)).toBe(9);
    store.close();
  },
);

test('the query of a list is converted to a v4 request', () => {
  const cases: [JsonMap, JsonMap][] = [
    [{ ports: '1,2,x' }, { ports: [1, 2] }],
    [{ connections: [], ids: '' }, { ports: [] }],
    [
      { state_statuses: '7,0', text: 'hall', search: 'x' },
      { statuses: ['7', '0'], search: 'hall' },
    ],
    [
      { only_unblocked: true, hidden: 0, attention: '1', is_owner: 'true' },
      { used_in_program: false, hidden: false, attention: true, own: true },
    ],
    [
      { preset_object_id: '5', preset_object_field: 'sensor' },
      { candidates_for_id: 5, candidates_for_field: 'sensor' },
    ],
  ];
  for (const [query, filter] of cases) expect(toListRequest('all', query)).toEqual({ domain: 'all', filter });
  expect(toListRequest('devices', { order_by: 'name' }).sorting).toEqual({ order_by: 'name', order: 'asc' });
  expect(() => toListRequest('devices', { text: '', friend_id: 5 })).toThrow('Unsupported v4 list filters: friend_id');
});
