import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Commands } from '../../api/old/commands';
import { makeClients } from '../../api/testClients';
import type { JsonMap } from '../../json/json';
import { parseObjectRecord } from '../../model/old/records/parse';
import { Notices } from '../../notices';
import { settle } from '../../realtime/testStreams';
import { type ObjectServices, ObjectStore } from '../objectStore';
import { setDeviceFlag } from './deviceFlags';
import { bindDevice, type DeviceSetting } from './deviceSetting';
import { holderOf, type ObjectHolder } from './objectHolder';
import { renameRecord } from './renameRecord';
import { setFavoriteMark } from './setFavoriteMark';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const hall = 3101;

/** An object of the given kind, and the requests that the cloud receives. */
function start(kind: number) {
  const clients = makeClients('old');
  const { cloud, oldCabinet } = clients;
  const store = new ObjectStore({ ...clients, notices: new Notices() } as unknown as ObjectServices);
  const json = { id: hall, local_id: 101, id_system: 3012, cloud_type: kind, name: 'Hall' };
  const holder = holderOf(store, parseObjectRecord(json));
  const sent = async () => {
    await settle(5);
    return cloud.calls.map(({ path, params: { token, ...params } }) => {
      expect(token).toBe(clients.access.token);
      return [path.slice('/api/'.length), params];
    });
  };
  return { clients, store, holder, sent, commands: new Commands(oldCabinet) };
}

const at = 'config.control.regulation';

test.each<[Omit<DeviceSetting<'flag'>, 'at' | 'command'>, stored: unknown, params: JsonMap]>([
  [{ type: 'flag' }, 1, { regulation: 1 }],
  [{ type: 'boolean' as 'flag' }, true, { regulation: true }],
  [{ type: 'flag', param: 'control.on' }, 1, { control: { on: 1 } }],
  [{ type: 'flag', param: (value) => ({ off: 1 - value }) }, 1, { off: 0 }],
])('the setting %j stores %j and sends %j', async (setting, stored, params) => {
  const { holder, sent } = start(8);
  const bound = bindDevice(holder, { ...setting, at, command: 'set_mixer', missing: false });
  expect(bound.value).toBe(false);
  bound.set(true);
  expect([bound.value, holder.valueAt(at)]).toEqual([true, stored]);
  expect(await sent()).toEqual([['v1/task/set_mixer', { ...params, object_id: hall }]]);
});

const name = 'Bath';
const rename = (holder: ObjectHolder, commands: Commands) => renameRecord(commands, holder, name);
const report = (holder: ObjectHolder) => setDeviceFlag(holder, 'notif_alarm_alarm', true);
const keepJournal = (holder: ObjectHolder) => setDeviceFlag(holder, 'journal', true);

test.each([
  [385, rename, 'task/change_name_3x_device', { name }],
  [1892, rename, 'v1/task/set_thermostat_modbus', { name }],
  [14727, rename, 'task/send_system_name', { name }],
  [32770, rename, 'task/send_heating_program_3x_system', { name }],
  [32777, rename, 'v1/task/set_prog_therm', { name }],
  [32772, rename, 'task/send_shcedule_program_3x_system', { name }],
  [385, report, 'task/set_flags_to_3x_system_sensor', { notif_alarm_alarm: 1 }],
  [1890, report, 'v1/task/set_thermostat', { flags: { notif_alarm_alarm: true } }],
  [8, keepJournal, 'v1/task/set_mixer', { flags: { journal: true } }],
  [160, keepJournal, 'v1/task/set_counter', { flags: { journal: 1 } }],
])('an object of kind %i is changed by its own command: %o', async (kind, change, path, params) => {
  const { holder, commands, sent } = start(kind);
  const isDone = change(holder, commands);
  const id = path.startsWith('v1') ? { object_id: hall } : { id_object: hall };
  expect(await sent()).toEqual([[path, { ...params, ...id }]]);
  expect(await isDone).toBe(true);
});

test('a scripts programme is renamed by a framed command, which succeeds once the cloud has accepted it', async () => {
  const { holder, commands, sent } = start(28502);
  const isDone = rename(holder, commands);
  const change = { object: { id: 101, name: 'Hall' }, remove: false, path: 'name', value: '"Bath"' };
  const systems = { 3012: [{ command: { targ_id: 65536, json: change } }] };
  expect(await sent()).toMatchObject([['qelvo4/send_command', { commands_to_system: systems }]]);
  expect([await isDone, holder.name]).toEqual([true, name]);
});

test('both channels of a thermostat are marked by one request, and a failure restores both', async () => {
  const { clients, store } = start(385);
  const { cloud, oldCabinet } = clients;
  const holders = await Promise.all(
    [3104, 3105].map(async (id) => holderOf(store, parseObjectRecord(await oldCabinet.getObject(id)))),
  );
  holders[0]!.join(holders[1]!);
  const shown = () => holders.map((holder) => holder.valueAt('lk.favorite'));
  const isDone = setFavoriteMark(oldCabinet, holders[1]!.channels, true);
  expect(shown()).toEqual([1, 1]);
  expect(await isDone).toBe(true);
  expect(cloud.calls.at(-1)!.params).toMatchObject({ id_objects: ['3104', '3105'] });
  cloud.fail('objects/delete_favorite_objects', { error: 5000010034 });
  expect(await setFavoriteMark(oldCabinet, holders, false)).toBe(false);
  expect(shown()).toEqual([1, 1]);
});
