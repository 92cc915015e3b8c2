import { reaction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ConnectionFailure, SwallowedRequest } from '../../api/errors';
import { makeClients } from '../../api/testClients';
import type { Json, JsonMap } from '../../json/json';
import { parseObjectRecord } from '../../model/old/records/parse';
import { Notices } from '../../notices';
import { type ObjectServices, ObjectStore } from '../objectStore';
import { deviceFlag, setDeviceFlag } from './deviceFlags';
import { holderOf } from './objectHolder';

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

test.each([
  ['', 0],
  [', however long its request takes', 25_000],
])('the journal of a boiler adapter shows as on at once, and stays on while snapshots are stale%s', async (_, late) => {
  const { open, cloud, sent, access } = start();
  const holder = await open(boiler);
  cloud.fail('task/send_opentherm_program_3x_system', { late });
  setDeviceFlag(holder, 'journal', true);
  expect(holder.valueAt('config.log')).toBe(1);
  for (const pause of [0, 25_000]) {
    await vi.advanceTimersByTimeAsync(pause);
    await holder.reload();
    expect(deviceFlag(holder.record, 'journal')).toBe(true);
  }
  const params = { token: access.token, log: 1, id_object: boiler };
  expect(sent()).toEqual([['/api/task/send_opentherm_program_3x_system', params]]);
});

test.each([
  [{ error: 5000010034 }, '5000010034'],
  [{ status: 502 }, 'Unable to connect to the server'],
])('after the answer %o a change is undone, and the user is told', async (trouble, text) => {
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

test.each([
  [true, 80, 0],
  [false, undefined, 1],
])('a change whose answer was lost with the connection is undone only if it was not made: %s', async (...row) => {
  const [isMade, value, count] = row;
  const { open, notices, oldCabinet } = start();
  const holder = await open(boiler);
  const show = vi.spyOn(notices, 'show');
  const send = oldCabinet.legacyRequest.bind(oldCabinet);
  vi.spyOn(oldCabinet, 'legacyRequest').mockImplementationOnce(async (...request) => {
    if (isMade) await send(...request);
    throw new ConnectionFailure(new SwallowedRequest());
  });
  void holder.change({ 'config.flame': 80 }, 'send_opentherm_program_3x_system', { flame: 80 });
  await vi.advanceTimersByTimeAsync(10_000);
  expect([holder.valueAt('config.flame'), show.mock.calls.length]).toEqual([value, count]);
});

test('a lost change counts as failed if nothing proves that it was made', async () => {
  const { open, cloud, notices, oldCabinet } = start();
  cloud.account('ann@home.test', 'old')!.oldHome.set(boiler, 'config.flame', 50);
  const holder = await open(boiler);
  const show = vi.spyOn(notices, 'show');
  const command = 'send_opentherm_program_3x_system';
  const loseNext = () =>
    vi.spyOn(oldCabinet, 'legacyRequest').mockRejectedValueOnce(new ConnectionFailure(new SwallowedRequest()));
  cloud.fail(`task/${command}`, { late: 2000 });
  for (const flame of [80, 50]) void holder.change({ 'config.flame': flame }, command, { flame });
  // This snapshot still has the former value, to which the lost change goes back.
  await holder.reload();
  loseNext();
  await vi.advanceTimersByTimeAsync(30_000);
  expect([holder.valueAt('config.flame'), show.mock.calls.length]).toEqual([80, 1]);

  loseNext();
  const isReset = holder.change({}, command, { reset_error: 1 });
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await isReset).toBe(false);
});

test('of two lost changes of a value that were never made, neither stays', async () => {
  const { open, cloud, oldCabinet } = start();
  cloud.account('ann@home.test', 'old')!.oldHome.set(boiler, 'config.flame', 50);
  const holder = await open(boiler);
  const failure = new ConnectionFailure(new SwallowedRequest());
  vi.spyOn(oldCabinet, 'legacyRequest').mockRejectedValueOnce(failure).mockRejectedValueOnce(failure);
  for (const flame of [80, 90])
    void holder.change({ 'config.flame': flame }, 'send_opentherm_program_3x_system', { flame });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(holder.valueAt('config.flame')).toBe(50);
});

test('a lost change of a part counts as failed although a later change of another part was made', async () => {
  const { open, cloud, oldCabinet } = start();
  const { oldHome } = cloud.account('ann@home.test', 'old')!;
  oldHome.set(boiler, 'config.parts', { first: 1, second: 1 });
  const holder = await open(boiler);
  vi.spyOn(oldCabinet, 'legacyRequest')
    .mockRejectedValueOnce(new ConnectionFailure(new SwallowedRequest()))
    .mockImplementationOnce(async () => {
      oldHome.set(boiler, 'config.parts.second', 2);
      return {};
    });
  const change = (first: number, second: number) =>
    holder.change({ 'config.parts': { first, second } }, 'change', {}, undefined, { isMerged: true });
  const changes = Promise.all([change(2, 1), change(2, 2)]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await changes).toEqual([false, true]);
  expect(holder.valueAt('config.parts')).toEqual({ first: 1, second: 2 });
});

test('a removal whose answer was lost counts as made if the cloud leaves out the entry', async () => {
  const { open, cloud, oldCabinet } = start();
  const { oldHome } = cloud.account('ann@home.test', 'old')!;
  oldHome.set(boiler, 'config.usr_tel', { 0: { name: 'Gleb' } });
  const holder = await open(boiler);
  vi.spyOn(oldCabinet, 'legacyRequest').mockImplementationOnce(async () => {
    oldHome.set(boiler, 'config.usr_tel', {});
    throw new ConnectionFailure(new SwallowedRequest());
  });
  const isRemoved = holder.change({ 'config.usr_tel.0': null }, 'delete_phone_notification_program_3x_system', {});
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await isRemoved).toBe(true);
});

test('a refused change leaves a later one alone', async () => {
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

test('the cloud keeps the later of two quick changes, however slow the request of the first', async () => {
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

test.each([
  ['waits for that of its whole', 'config.rules', 'config.rules.warm', 1],
  ['waits for that of its part', 'config.rules.warm', 'config.rules', 1],
  ['does not wait for that of another value', 'config.rule', 'config.rules', 2],
])('a change %s', async (_, firstPath, secondPath, sentAtOnce) => {
  const { open, cloud, sent } = start();
  const holder = await open(boiler);
  const command = 'send_opentherm_program_3x_system';
  cloud.fail(`task/${command}`, { late: 1000 });
  for (const path of [firstPath, secondPath]) void holder.change({ [path]: 1 }, command, { log: 1 });
  await vi.advanceTimersByTimeAsync(500);
  expect(sent()).toHaveLength(sentAtOnce);
  await vi.advanceTimersByTimeAsync(1000);
  expect(sent()).toHaveLength(2);
});

test('a value overrides as many snapshots as its page says, and those of one moment count as one', async () => {
  const { open } = start();
  const holder = await open(boiler);
  holder.setValue('config.flame', 80, { staleSnapshots: 2 });
  const seen = [];
  for (const pause of [0, 1000, 9000, 1000, 9000]) {
    await vi.advanceTimersByTimeAsync(pause);
    holder.applySnapshot({ id: boiler, cloud_type: 3, config: { flame: 50 } });
    seen.push(holder.valueAt('config.flame'));
  }
  expect(seen).toEqual([80, 80, 80, 80, 50]);
});

test.each([
  [{}, 20],
  [{ seconds: 40 }, 40],
])('with %o a value overrides stale snapshots for %i seconds, even if the clock is set back', async (held, seconds) => {
  const { open } = start();
  const holder = await open(boiler);
  holder.setValue('config.flame', 70, held);
  vi.setSystemTime(Date.now() - 3_600_000);
  const seen = [];
  for (const pause of [seconds - 1, 2]) {
    await vi.advanceTimersByTimeAsync(pause * 1000);
    holder.applySnapshot({ id: boiler, cloud_type: 3, config: { flame: 50 } });
    seen.push(holder.valueAt('config.flame'));
  }
  expect(seen).toEqual([70, 50]);
});

/** The week of a programme. `paint` changes an hour and waits a second, in which the week is sent. */
async function openWeek() {
  const { open, cloud, oldCabinet, sent, lifecycle } = start();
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
  return { cloud, oldCabinet, lifecycle, oldHome, holder, path, setElsewhere, paint, painted };
}

test('a week is sent with the hours that other phones have changed, even if snapshots are stale or lack it', async () => {
  const { holder, path, setElsewhere, paint, painted } = await openWeek();
  setElsewhere(0, 0, 0, 2);
  for (const hour of [0, 1]) await paint(hour);
  holder.applySnapshot({ id: 3201, cloud_type: 32770, config: {} }, performance.now(), false);
  expect(holder.valueAt(path)).toEqual([1, 1, 0, 2]);
  await paint(0, 0);
  expect(painted()).toEqual([
    [1, 0, 0, 2],
    [1, 1, 0, 2],
    [0, 1, 0, 2],
  ]);
});

test('an hour that another phone has changed back stays so while other hours are changed here', async () => {
  const { setElsewhere, paint, painted } = await openWeek();
  for (const hour of [0, 1]) {
    await paint(hour);
    await vi.advanceTimersByTimeAsync(10_000);
  }
  setElsewhere(0, 1, 0, 0);
  await paint(2);
  expect(painted().at(-1)).toEqual([0, 1, 1, 0]);
});

test('a week waits for a snapshot requested after the change, not for an older request in flight', async () => {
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

test('an hour that was changed before the phone slept gives way to later changes by other phones', async () => {
  const { setElsewhere, paint, painted } = await openWeek();
  await paint(0);
  setElsewhere(0, 2, 0, 0);
  // Timers and the monotonic clock stand still while a phone sleeps.
  vi.setSystemTime(Date.now() + 3_600_000);
  await paint(2);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(painted()).toEqual([
    [1, 0, 0, 0],
    [0, 2, 1, 0],
  ]);
});

test.each([
  ['at the same moment', [1], 3000],
  ['some seconds later, from a stale snapshot', [1], 8000],
  ['just after two changes of the hour', [3, 1], 3000],
  ['after a request that took long', [1], 16_000, 8000],
])('an hour is sent again if another phone has sent the week without it %s', async (_, values, pause, delay = 0) => {
  const { oldCabinet, setElsewhere, paint, painted } = await openWeek();
  const request = oldCabinet.legacyRequest.bind(oldCabinet);
  vi.spyOn(oldCabinet, 'legacyRequest').mockImplementationOnce(async (...call) => {
    await new Promise((resolve) => setTimeout(resolve, delay));
    return request(...call);
  });
  for (const value of values) await paint(0, value);
  await vi.advanceTimersByTimeAsync(pause);
  setElsewhere(0, 2, 0, 0);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(painted()).toEqual([...values.map((value) => [value, 0, 0, 0]), [1, 2, 0, 0]]);
});

test('an hour is sent again also if another phone sends the week without it twice', async () => {
  const { setElsewhere, paint, painted } = await openWeek();
  await paint(0);
  for (const value of [2, 3]) {
    await vi.advanceTimersByTimeAsync(8000);
    setElsewhere(0, value, 0, 0);
  }
  await vi.advanceTimersByTimeAsync(60_000);
  expect(painted().slice(1)).toEqual([
    [1, 2, 0, 0],
    [1, 3, 0, 0],
  ]);
});

test('an hour is sent again when the app returns, if another phone has sent the week without it meanwhile', async () => {
  const { lifecycle, setElsewhere, paint, painted } = await openWeek();
  await paint(0);
  lifecycle.isActive = false;
  await vi.advanceTimersByTimeAsync(3000);
  setElsewhere(0, 2, 0, 0);
  await vi.advanceTimersByTimeAsync(15_000);
  lifecycle.isActive = true;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(painted()).toEqual([
    [1, 0, 0, 0],
    [1, 2, 0, 0],
  ]);
});

test('an entry that was added here and removed by another phone stays removed when it is changed here', async () => {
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

test('an entry stays in the place of one that was removed here shortly before', async () => {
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
  for (let snapshots = 0; snapshots < 2; snapshots++) await setTable({ 0: { one: 2 } });
  expect(holder.valueAt(place)).toEqual({ one: 2 });
});

test('a refused hour is not sent with the next one, even if no new snapshot comes in between', async () => {
  const { cloud, paint, painted } = await openWeek();
  cloud.fail('task/send_heating_program_3x_system', { error: 5000010034, late: 3000 });
  await paint(0);
  await paint(1);
  for (let requests = 0; requests < 2; requests++) cloud.fail('objects/get_object', 'drop');
  await vi.advanceTimersByTimeAsync(3000);
  expect(painted().at(-1)).toEqual([0, 1, 0, 0]);
});

test('a snapshot that lacks a table removes no entry that was changed in it', async () => {
  const { oldHome, holder } = await openWeek();
  oldHome.set(3201, 'config.table', { 0: { name: 'A' }, 1: { name: 'B' } });
  await holder.reload();
  for (const place of [0, 1]) holder.setValue(`config.table.${place}`, { name: 'C' }, { isMerged: true });
  holder.applySnapshot({ id: 3201, cloud_type: 32770, config: {} }, performance.now(), false);
  expect(holder.valueAt('config.table')).toEqual({ 0: { name: 'C' }, 1: { name: 'C' } });
});

test('quick changes are sent as one, even if their page or the app is left', async () => {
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

test('an object is polled until its page closes; only changes redraw it, and a failed poll does no harm', async () => {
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

test('the user is told once that an object has been deleted, and then that the session has ended', async () => {
  const { open, cloud, notices, told, access } = start();
  const holder = await open(boiler);
  const show = vi.spyOn(notices, 'show');
  cloud.account('ann@home.test', 'old')!.oldHome.remove(boiler);
  // As two pages do that show the object.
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

test('a failed pull-to-refresh is told, unless the lost connection is back or the user has left the page', async () => {
  const { open, cloud, notices, oldCabinet } = start();
  const holder = await open(boiler);
  const stop = holder.follow();
  const show = vi.spyOn(notices, 'show');
  await vi.advanceTimersByTimeAsync(100);
  vi.spyOn(oldCabinet, 'getObject').mockRejectedValueOnce(new ConnectionFailure(new SwallowedRequest()));
  await holder.reloadForUser();
  expect(show).not.toHaveBeenCalled();

  const pull = () => {
    cloud.fail('objects/get_object', { error: 5000010034, late: 500 });
    return holder.reloadForUser();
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

test('a reload brings a change that the request in flight can miss', async () => {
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

test('a thermostat that is opened by its floor channel knows both channels', async () => {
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

test('a controller comes with its built-in devices, a device with its programme if it has one', async () => {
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
  const answerWith = (programme: JsonMap, more: JsonMap) =>
    cloud.oldCabinet('objects/get_object', ({ params }) =>
      params.id_object === 3201 ? programme : { id: 3102, cloud_type: 8, id_system: 3012, ...more },
    );
  const link: JsonMap = { lk: { under_control: { id: 3201 } } };
  const withoutProgramme: [programme: JsonMap, more: JsonMap][] = [
    [heating, {}],
    [{ success: false }, link],
  ];
  for (const [programme, more] of withoutProgramme) {
    answerWith(heating, link);
    await pump.reload();
    expect(pump.programme?.name).toBe('Heating');
    answerWith(programme, more);
    await pump.reload();
    expect(pump.programme).toBeUndefined();
  }
});

test('the heater within a programme and the one on its own page are the same', async () => {
  const { open } = start();
  const [heater, programme] = [await open(boiler), await open(3201)];
  const config = {
    pau_therm_value: 21,
    pau_therm_pre_std: 21,
    boil_device: { ...heater.record.json, name: 'Old one' },
  };
  programme.applySnapshot({ id: 3201, cloud_type: 32770, config });
  expect(heater.valueAt('name')).toBe('Old one');
  expect(programme.presetMode).toBe('Standart');
  programme.setValue('config.pau_therm_value', 5);
  expect(programme.presetMode).toBe('Standart');
});

test('an edit of the heater within a programme stays out of the programme, and a polled heater ignores that part', async () => {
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
  programme.applySnapshot(copy(60));
  expect(flames()).toEqual(['80', '60']);

  heater.follow();
  await vi.advanceTimersByTimeAsync(1000);
  programme.applySnapshot(copy(60));
  expect(heater.name).not.toBe('Copy');
});

test("a part of a programme replaces neither its heater's own record from the same list, nor that on an open page", async () => {
  const { store, cloud } = start();
  const heater: JsonMap = { id: boiler, cloud_type: 3, config: { flame: 80 } };
  const programme: JsonMap = { id: 3201, cloud_type: 32770, config: { boil_device: { id: boiler, cloud_type: 3 } } };
  const [holder, other] = [heater, programme].map((json) => holderOf(store, parseObjectRecord(json)));
  const listedAt = performance.now();
  holder!.applySnapshot(heater, listedAt);
  other!.applySnapshot(programme, listedAt);
  expect(holder!.valueAt('config.flame')).toBe(80);
  cloud.fail('objects/get_object', 'hang');
  holder!.follow();
  await vi.advanceTimersByTimeAsync(1000);
  other!.applySnapshot(programme);
  expect(holder!.valueAt('config.flame')).toBe(80);
});

test('after the sign-out nothing is fetched or sent, and no timer goes on', async () => {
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
  expect(vi.getTimerCount()).toBe(0);
  expect(holderOf(store, holder.record)).not.toBe(holder);
});
