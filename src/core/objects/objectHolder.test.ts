import { reaction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ConnectionFailure, SwallowedRequest } from '../api/errors';
import { makeClients } from '../api/testClients';
import type { Json, JsonMap } from '../json/json';
import { parseObjectRecord } from '../model/records/parse';
import { Notices } from '../notices';
import { deviceFlag, setDeviceFlag } from './deviceFlags';
import { holderOf } from './objectHolder';
import { type ObjectServices, ObjectStore } from './objectStore';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const boiler = 3103;
const air = 3104;
const floor = 3105;

/** The home of an old-cabinet account, and a store for its objects. */
function start() {
  const clients = makeClients('old');
  const notices = new Notices();
  const store = new ObjectStore({ ...clients, notices } as unknown as ObjectServices);
  const open = async (id: number) => holderOf(store, parseObjectRecord(await clients.oldCabinet.getObject(id)));
  const { cloud } = clients;
  const sent = () =>
    cloud.calls.filter(({ path }) => path.includes('/task/')).map(({ path, params }) => [path, params] as const);
  const asked = (path: string) => cloud.calls.filter((call) => call.path === `/api/${path}`).length;
  return { ...clients, notices, store, open, sent, asked };
}

test('the journal of a boiler adapter turns on at once and stays on while copies are behind', async () => {
  const { open, sent, access } = start();
  const holder = await open(boiler);
  setDeviceFlag(holder, 'journal', true);
  expect(holder.valueAt('config.log')).toBe(1);
  await holder.reload();
  expect(deviceFlag(holder.record, 'journal')).toBe(true);
  const params = { token: access.token, log: 1, id_object: boiler };
  expect(sent()).toEqual([['/api/task/send_opentherm_program_3x_system', params]]);

  await vi.advanceTimersByTimeAsync(25_000);
  await holder.reload();
  expect(deviceFlag(holder.record, 'journal')).toBe(true);
});

test.each([
  [{ error: 5000010034 }, '5000010034'],
  [{ status: 502 }, 'Unable to connect to the server'],
])('after the answer %o a change falls back, and the user is told', async (trouble, text) => {
  const { open, cloud, notices, asked } = start();
  const holder = await open(boiler);
  cloud.fail('task/send_opentherm_program_3x_system', trouble);
  cloud.fail('objects/get_object', 'drop');
  setDeviceFlag(holder, 'journal', true);
  await vi.advanceTimersByTimeAsync(100);
  expect(deviceFlag(holder.record, 'journal')).toBe(false);
  expect(notices.current).toMatchObject({ tone: 'error', title: expect.stringContaining(text) });
  expect(asked('objects/get_object')).toBe(2);
});

test('a refusal leaves what the user has set since', async () => {
  const { open, cloud } = start();
  const holder = await open(boiler);
  cloud.fail('task/send_opentherm_program_3x_system', { error: 5000010034 });
  const setFlame = (flame: number) =>
    holder.change({ 'config.flame': flame }, 'send_opentherm_program_3x_system', { flame });
  setFlame(80);
  setFlame(60);
  await vi.advanceTimersByTimeAsync(100);
  expect(holder.valueAt('config.flame')).toBe(60);
});

test('of two quick changes the cloud keeps the later one, however slow the request of the first', async () => {
  const { open, cloud, sent, lifecycle } = start();
  const holder = await open(boiler);
  const command = 'task/send_opentherm_program_3x_system';
  const change = async () => {
    cloud.fail(command, { late: 25_000 });
    void setDeviceFlag(holder, 'journal', true);
    void setDeviceFlag(holder, 'journal', false);
    await vi.advanceTimersByTimeAsync(24_000);
    await holder.reload();
    expect(deviceFlag(holder.record, 'journal')).toBe(false);
  };
  await change();
  expect(sent()).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(30_000);
  await holder.reload();
  expect(deviceFlag(holder.record, 'journal')).toBe(false);
  expect(sent().map(([, { log }]) => log)).toEqual([1, 0]);

  await change();
  lifecycle.isActive = false;
  expect(sent()).toHaveLength(4);
});

test('a value is held against as many copies as its page says, of which those of the same moment are one', async () => {
  const { open } = start();
  const holder = await open(boiler);
  holder.setValue('config.flame', 80, { copies: 2 });
  const seen = [];
  for (const pause of [0, 1000, 9000, 1000, 9000]) {
    await vi.advanceTimersByTimeAsync(pause);
    holder.take({ id: boiler, cloud_type: 3, config: { flame: 50 } });
    seen.push(holder.valueAt('config.flame'));
  }
  expect(seen).toEqual([80, 80, 80, 80, 50]);
});

test.each([
  [{}, 20],
  [{ seconds: 40 }, 40],
])(
  'with %o a value is held against stale copies for %i seconds, also if a fast clock is put right',
  async (held, seconds) => {
    const { open } = start();
    const holder = await open(boiler);
    holder.setValue('config.flame', 70, held);
    vi.setSystemTime(Date.now() - 3_600_000);
    const seen = [];
    for (const pause of [seconds - 1, 2]) {
      await vi.advanceTimersByTimeAsync(pause * 1000);
      holder.take({ id: boiler, cloud_type: 3, config: { flame: 50 } });
      seen.push(holder.valueAt('config.flame'));
    }
    expect(seen).toEqual([70, 50]);
  },
);

/** The week of a programme, to paint hours of: each goes out, then a second passes. */
async function openWeek() {
  const { open, cloud, sent } = start();
  const { oldHome } = cloud.account('ann@home.test', 'old')!;
  const path = 'config.pau_therm_time';
  const setElsewhere = (...week: number[]) => oldHome.set(3201, path, week);
  setElsewhere(0, 0, 0, 0);
  const holder = await open(3201);
  const paint = async (hour: number, value = 1) => {
    const week = (holder.valueAt(path) as number[]).with(hour, value);
    void holder.changeWhole(path, week, 'send_heating_program_3x_system', (pau_therm_time) => ({ pau_therm_time }), 0);
    await vi.advanceTimersByTimeAsync(1000);
  };
  const painted = () => sent().map(([, { pau_therm_time }]) => pau_therm_time);
  return { cloud, oldHome, holder, path, setElsewhere, paint, painted };
}

test('a week goes out with the hours that others have painted, though copies are behind or lack it', async () => {
  const { holder, path, setElsewhere, paint, painted } = await openWeek();
  setElsewhere(0, 0, 0, 2);
  for (const hour of [0, 1]) await paint(hour);
  holder.take({ id: 3201, cloud_type: 32770, config: {} }, performance.now(), false);
  expect(holder.valueAt(path)).toEqual([1, 1, 0, 2]);
  await paint(0, 0);
  expect(painted()).toEqual([
    [1, 0, 0, 2],
    [1, 1, 0, 2],
    [0, 1, 0, 2],
  ]);
});

test('an hour that another phone has painted back stays so while others are painted here', async () => {
  const { setElsewhere, paint, painted } = await openWeek();
  for (const hour of [0, 1]) {
    await paint(hour);
    await vi.advanceTimersByTimeAsync(14_000);
  }
  setElsewhere(0, 1, 0, 0);
  await paint(2);
  expect(painted().at(-1)).toEqual([0, 1, 1, 0]);
});

test('a week waits for a copy from after the change, not for an older one that is still on its way', async () => {
  const { cloud, oldHome, holder, setElsewhere, paint, painted } = await openWeek();
  let delay = 20_000;
  cloud.oldCabinet('objects/get_object', async () => {
    const copy = oldHome.get(3201)!;
    await new Promise((resolve) => setTimeout(resolve, delay));
    return copy;
  });
  const stop = holder.follow();
  await vi.advanceTimersByTimeAsync(1000);
  delay = 100;
  setElsewhere(0, 0, 0, 2);
  await paint(0);
  expect(painted()).toEqual([[1, 0, 0, 2]]);
  stop();
});

test('an hour that was painted before the phone went to sleep gives way to what others have made of the week since', async () => {
  const { setElsewhere, paint, painted } = await openWeek();
  await paint(0);
  setElsewhere(0, 2, 0, 0);
  // The timers and the other clock have slept, too.
  vi.setSystemTime(Date.now() + 3_600_000);
  await paint(2);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(painted()).toEqual([
    [1, 0, 0, 0],
    [0, 2, 1, 0],
  ]);
});

test('an hour goes out once more if another phone has sent the week at the same moment without it', async () => {
  const { setElsewhere, paint, painted } = await openWeek();
  await paint(0);
  await vi.advanceTimersByTimeAsync(3000);
  setElsewhere(0, 2, 0, 0);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(painted()).toEqual([
    [1, 0, 0, 0],
    [1, 2, 0, 0],
  ]);
});

test('what another phone has removed right after it was added here stays away, though it is changed here again', async () => {
  const { oldHome, holder, painted } = await openWeek();
  const setElsewhere = async (table: JsonMap) => {
    oldHome.set(3201, 'config.table', table);
    await holder.reload();
  };
  const change = async (one: number) => {
    const paramsOf = (whole: Json) => ({ pau_therm_time: (whole as JsonMap).one! });
    void holder.changeWhole('config.table.0', { one }, 'send_heating_program_3x_system', paramsOf, 0);
    await vi.advanceTimersByTimeAsync(1000);
  };
  await setElsewhere({});
  await change(1);
  await setElsewhere({ 0: { one: 1 } });
  oldHome.set(3201, 'config.table', {});
  await change(2);
  expect([painted(), holder.valueAt('config.table.0')]).toEqual([[1], null]);
});

test('an entry that replaces one removed here shortly before stays', async () => {
  const { oldHome, holder } = await openWeek();
  const place = 'config.table.0';
  const command = 'send_heating_program_3x_system';
  const setTable = async (table: JsonMap) => {
    oldHome.set(3201, 'config.table', table);
    await holder.reload();
  };
  await setTable({ 0: { one: 1 } });
  await holder.change({ [place]: null }, command, {});
  await setTable({});
  void holder.changeWhole(place, { one: 2 }, command, () => ({}));
  await vi.advanceTimersByTimeAsync(1000);
  for (let copies = 0; copies < 2; copies++) await setTable({ 0: { one: 2 } });
  expect(holder.valueAt(place)).toEqual({ one: 2 });
});

test('an hour that the cloud has refused is not sent with the next one, even if no new copy comes before', async () => {
  const { cloud, paint, painted } = await openWeek();
  cloud.fail('task/send_heating_program_3x_system', { error: 5000010034, late: 3000 });
  await paint(0);
  await paint(1);
  for (let copies = 0; copies < 2; copies++) cloud.fail('objects/get_object', 'drop');
  await vi.advanceTimersByTimeAsync(3000);
  expect(painted().at(-1)).toEqual([0, 1, 0, 0]);
});

test('a copy that leaves out a table removes nothing that has been changed in it', async () => {
  const { oldHome, holder } = await openWeek();
  oldHome.set(3201, 'config.table', { 0: { name: 'A' }, 1: { name: 'B' } });
  await holder.reload();
  for (const place of [0, 1]) holder.setValue(`config.table.${place}`, { name: 'C' }, { isWhole: true });
  holder.take({ id: 3201, cloud_type: 32770, config: {} }, performance.now(), false);
  expect(holder.valueAt('config.table')).toEqual({ 0: { name: 'C' }, 1: { name: 'C' } });
});

test('quick changes go out as one, also when their page or the whole app has gone', async () => {
  const { open, sent, lifecycle } = start();
  const holder = await open(3201);
  const path = 'config.pau_therm_pre_eco';
  const set = async (value: number) => {
    holder.setValue(path, value);
    const params = { pau_therm_pre_eco: value };
    holder.sendAfterPause('eco', () => void holder.change({ [path]: value }, 'send_heating_program_3x_system', params));
    await vi.advanceTimersByTimeAsync(1000);
  };
  await set(18.5);
  await set(19);
  expect(sent()).toEqual([]);
  await vi.advanceTimersByTimeAsync(1000);
  const shown = () => sent().map(([, params]) => params.pau_therm_pre_eco);
  expect(shown()).toEqual([19]);
  await set(20);
  lifecycle.isActive = false;
  await vi.advanceTimersByTimeAsync(5000);
  expect(shown()).toEqual([19, 20]);
});

test('an object is followed until its page closes; only news redraw it, and a failure in between does no harm', async () => {
  const { open, cloud, asked } = start();
  const holder = await open(boiler);
  const changes = vi.fn();
  const stopSeeing = reaction(() => holder.record, changes);
  const stop = holder.follow();
  await vi.advanceTimersByTimeAsync(5_000);
  expect(changes).not.toHaveBeenCalled();
  cloud.fail('objects/get_object', 'drop');
  await vi.advanceTimersByTimeAsync(10_000);
  const json = { ...holder.record.json, name: 'Renamed' };
  cloud.oldCabinet('objects/get_object', () => json);
  await vi.advanceTimersByTimeAsync(6_000);
  stop();
  await vi.advanceTimersByTimeAsync(30_000);
  stopSeeing();
  expect(asked('objects/get_object')).toBe(4);
  expect(changes).toHaveBeenCalledOnce();
});

test('of an object that others have deleted the user hears once, and of the end of the session too', async () => {
  const { open, cloud, notices, told, access } = start();
  const holder = await open(boiler);
  const show = vi.spyOn(notices, 'show');
  cloud.account('ann@home.test', 'old')!.oldHome.remove(boiler);
  // Two pages can show it.
  holder.follow();
  holder.follow();
  await vi.advanceTimersByTimeAsync(120_000);
  expect(show).toHaveBeenCalledOnce();
  expect(notices.current).toMatchObject({ tone: 'error' });
  expect([told.notices, holder.isLost]).toEqual([[], false]);
  cloud.signOut(access.token);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(told.refusedTokens).toBe(1);
  expect(show).toHaveBeenCalledOnce();
});

test('a pull in vain is told, but no loss that is over, and nothing to whoever has left the page', async () => {
  const { open, cloud, notices, oldCabinet } = start();
  const holder = await open(boiler);
  const stop = holder.follow();
  const show = vi.spyOn(notices, 'show');
  await vi.advanceTimersByTimeAsync(100);
  vi.spyOn(oldCabinet, 'getObject').mockRejectedValueOnce(new ConnectionFailure(new SwallowedRequest()));
  await holder.renew();
  expect(show).not.toHaveBeenCalled();

  const pull = () => {
    cloud.fail('objects/get_object', { error: 5000010034, late: 500 });
    return holder.renew();
  };
  const first = pull();
  await vi.advanceTimersByTimeAsync(1_000);
  await first;
  expect(show).toHaveBeenCalledOnce();
  const second = pull();
  stop();
  await vi.advanceTimersByTimeAsync(1_000);
  await second;
  expect(show).toHaveBeenCalledOnce();
});

test('a reload brings what has changed since the copy on its way was asked for', async () => {
  const { open, cloud } = start();
  const holder = await open(boiler);
  let name = 'Before';
  cloud.oldCabinet('objects/get_object', async () => {
    const copy = { ...holder.record.json, config: { name } };
    await new Promise((resolve) => setTimeout(resolve, 500));
    return copy;
  });
  const stop = holder.follow();
  name = 'Since';
  const reloaded = holder.reload();
  await vi.advanceTimersByTimeAsync(2_000);
  expect((await reloaded).name).toBe('Since');
  stop();
});

test('a thermostat opened by its floor channel knows both', async () => {
  const { open, sent } = start();
  const holder = await open(floor);
  await holder.reload();
  expect(holder.channels.map(({ id }) => id)).toEqual([air, floor]);
  setDeviceFlag(holder.channels[0]!, 'notif_norm_alarm', false);
  await vi.advanceTimersByTimeAsync(10);
  expect(sent()).toMatchObject([
    ['/api/v1/task/set_thermostat_modbus', { object_id: air, flags: { notif_norm_alarm: 0 } }],
  ]);
});

test('a controller comes with what it has built in, a device with its programme if it has one', async () => {
  const { open, cloud } = start();
  const system = await open(3012);
  await system.reload();
  await vi.advanceTimersByTimeAsync(10);
  expect(system.devices.map(({ name }) => name)).toEqual(['Battery']);

  expect(cloud.calls.at(-1)!.params).toMatchObject({ list_raraz: 0, list_amount: 9999 });

  const pump = await open(3102);
  await pump.reload();
  expect(pump.programme).toBeUndefined();
  const places: [kind: number, more: JsonMap][] = [
    [7041, { config: { program_local_id: 201 } }],
    [1481, { state: { block_local_id: 201 } }],
    [8, { lk: { under_control: { id: 3201 } } }],
  ];
  const heating = cloud.account('ann@home.test', 'old')!.oldHome.get(3201)!;
  for (const [cloud_type, more] of places) {
    cloud.oldCabinet('objects/get_object', ({ params }) =>
      params.id_object === 3201 ? heating : { id: 3102, cloud_type, id_system: 3012, ...more },
    );
    await pump.reload();
    expect(pump.programme?.name).toBe('Heating');
  }
  cloud.oldCabinet('objects/get_object', () => ({ id: 3102, cloud_type: 8, id_system: 3012 }));
  await pump.reload();
  expect(pump.programme).toBeUndefined();
});

test('the heater that a programme carries is the one on its own page', async () => {
  const { open } = start();
  const [heater, programme] = [await open(boiler), await open(3201)];
  const config = {
    pau_therm_value: 21,
    pau_therm_pre_std: 21,
    boil_device: { ...heater.record.json, name: 'Old one' },
  };
  programme.take({ id: 3201, cloud_type: 32770, config });
  expect(heater.valueAt('name')).toBe('Old one');
  expect(programme.presetMode).toBe('Standart');
  programme.setValue('config.pau_therm_value', 5);
  expect(programme.presetMode).toBe('Standart');
});

test('the heater within a programme keeps what is set on it to itself, and its own record counts while followed', async () => {
  const { store } = start();
  const copy = (flame: number): JsonMap => {
    const heater = { id: boiler, cloud_type: 3, name: 'Copy', config: { flame } };
    return { id: 3201, cloud_type: 32770, config: { boil_device: heater } };
  };
  const programme = holderOf(store, parseObjectRecord(copy(50)));
  const heater = programme.boiler!;
  const flames = () => [heater, programme].map(({ json }) => JSON.stringify(json).match(/"flame":(\d+)/)![1]);
  heater.setValue('config.flame', 80);
  expect(flames()).toEqual(['80', '50']);
  programme.take(copy(60));
  expect(flames()).toEqual(['80', '60']);

  heater.follow();
  await vi.advanceTimersByTimeAsync(1000);
  programme.take(copy(60));
  expect(heater.name).not.toBe('Copy');
});

test('after the sign-out nothing is fetched or sent', async () => {
  const { open, access, store, cloud } = start();
  const holder = await open(boiler);
  holder.follow();
  holder.sendAfterPause('log', () => setDeviceFlag(holder, 'journal', true));
  await vi.advanceTimersByTimeAsync(10);
  const before = cloud.calls.length;
  access.switchTo({ token: '' });
  expect(await setDeviceFlag(holder, 'journal', true)).toBe(false);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(cloud.calls.length).toBe(before);
  expect(holderOf(store, holder.record)).not.toBe(holder);
});
