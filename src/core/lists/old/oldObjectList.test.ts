import { expect, test } from 'vitest';
import { makeClients } from '../../api/testClients';
import type { JsonMap } from '../../json/json';
import { parseObjectRecord } from '../../model/old/records/parse';
import { holderOf, type ObjectHolder } from '../../objects/old/objectHolder';
import { makeStore } from '../../objects/testStore';
import { OldObjectList, type OldListKind, rowKey } from './oldObjectList';

const ids = ({ items }: OldObjectList) => items.map(({ id }) => id);

/** A list over these rows. The cloud returns as many as are requested. */
function over(kind: OldListKind, rows: () => (JsonMap | null)[], further: JsonMap[] = []) {
  const asked: JsonMap[] = [];
  const list = new OldObjectList({ objects: makeStore('v3').store, oldCabinet: { legacyListItems } }, kind);
  async function legacyListItems(_path: string, { filter = {}, amount }: { filter?: JsonMap; amount?: number } = {}) {
    asked.push({ ...filter, amount: amount ?? null });
    const found = filter.branch ? further : rows().slice(0, amount);
    return found.map((row) => row ?? {});
  }
  return { list, asked };
}

test('the old cabinet’s lists come from the cloud, a thermostat with two channels as one row', async () => {
  const { cloud, oldCabinet } = makeClients('old');
  const services = { oldCabinet, objects: makeStore('v3').store };
  const devices = new OldObjectList(services, 'devices', { sort: ['system'] });
  await devices.refresh();
  expect(ids(devices)).toEqual([3012, 3013, 3101, 3102, 3103, 3104]);
  const bath = devices.items.at(-1)!;
  expect(bath.channels.map(({ name }) => name)).toEqual(['Bath, air', 'Bath, floor']);
  expect(cloud.calls.at(-1)!.params).toMatchObject({ list_raraz: 0, list_amount: 200, sort: ['system'] });
  devices.drop([3012]);
  expect(ids(devices)).toEqual([3013]);

  const programmes = new OldObjectList(services, 'programmes');
  await programmes.refresh();
  const favourites = new OldObjectList(services, 'favourites');
  await favourites.refresh();
  expect([ids(programmes), ids(favourites)]).toEqual([[3201], [3101, 3201]]);
  expect(favourites.items[1]).toBe(programmes.items[0]);
});

test('a user’s own programme is listed without an id too, by its place in its controller', async () => {
  const reference = (id_system: number, local_id: number | null): JsonMap => ({
    cloud_type: 28501,
    id_system,
    local_id,
  });
  const { list } = over('programmes', () => [
    reference(1, 7),
    reference(2, 7),
    reference(1, 8),
    reference(1, null),
    null,
  ]);
  await list.refresh();
  const before = [...list.items];
  expect(before.map(({ record }) => rowKey(record))).toEqual(['1.7', '2.7', '1.8']);
  await list.reload();
  expect(list.items).toEqual(before);
});

test('a list grows from its first row, and every load brings what has changed', async () => {
  let rows = Array.from({ length: 170 }, (_, i): JsonMap => ({ id: i, cloud_type: 32772, name: `P${i}` }));
  const { list, asked } = over('programmes', () => [null, ...rows]);
  await list.refresh();
  expect([list.items.length, list.hasMore]).toEqual([79, true]);
  const kept: ObjectHolder = list.items[0]!;
  rows = rows.map((row) => ({ ...row, name: 'New' }));
  await Promise.all([list.loadMore(), list.loadMore()]);
  expect([list.items.length, list.items[0] === kept, kept.name]).toEqual([159, true, 'New']);
  await list.reload();
  await list.loadMore();
  expect([list.items.length, list.hasMore]).toEqual([170, false]);
  await list.setSort(['no_active']);
  expect(asked.map(({ amount, sort }) => [amount, sort])).toEqual([
    [80, undefined],
    [160, undefined],
    [160, undefined],
    [240, undefined],
    [80, ['no_active']],
  ]);
});

test('a deleted object doesn’t come back with rows that were requested before', async () => {
  let rows: JsonMap[] = [1, 2].map((id) => ({ id, cloud_type: 32772 }));
  const { list } = over('programmes', () => rows);
  await list.refresh();
  const reloaded = list.reload();
  rows = rows.slice(1);
  list.drop([1]);
  await reloaded;
  await expect.poll(() => list.isLoading).toBe(false);
  expect(ids(list)).toEqual([2]);
});

test('an answer to a request from before a change restores no old value, however late it arrives', async () => {
  const copyOf = (flame: number): JsonMap => ({ id: 1, cloud_type: 3, config: { flame } });
  const answers: (() => void)[] = [];
  const legacyListItems = () => new Promise<JsonMap[]>((tell) => answers.push(() => tell([copyOf(50)])));
  const services = { objects: makeStore('v3').store, oldCabinet: { legacyListItems } };
  const holder = holderOf(services.objects, parseObjectRecord(copyOf(50)));
  const loads = [1, 2, 3].map(() => new OldObjectList(services, 'favourites').refresh());
  const shownAfter = async (at: number) => {
    answers[at]!();
    await loads[at];
    return holder.valueAt('config.flame');
  };
  await holder.changeBy({ 'config.flame': 80 }, () => Promise.resolve(), { staleSnapshots: 1 });
  expect([await shownAfter(0), await shownAfter(1)]).toEqual([80, 80]);
  // The last copy from before the controller has the change, and one with the new value.
  for (const flame of [50, 80]) holder.applySnapshot(copyOf(flame));
  expect(await shownAfter(2)).toBe(80);
});

test('second channels find their thermostat by controller and address', async () => {
  const channel = (id: number, channel_index: number, addr: number, id_system = 1): JsonMap => ({
    id,
    cloud_type: 1892,
    id_system,
    info: { addr, channel_index },
  });
  const rows = [channel(501, 2, 7), channel(502, 1, 7), channel(503, 1, 8), channel(504, 2, 9), channel(505, 1, 7, 2)];
  const { list, asked } = over('devices', () => rows, [
    channel(501, 2, 7),
    channel(506, 2, 8),
    channel(507, 1, 8),
    channel(508, 2, 6),
  ]);
  await list.refresh();
  expect(ids(list)).toEqual([502, 503, 504, 505]);
  expect(list.items.map(({ channels }) => channels[1]?.id)).toEqual([501, 506, undefined, undefined]);
  expect(asked.map(({ branch }) => branch)).toEqual([undefined, '12']);
});
