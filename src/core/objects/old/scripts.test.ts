import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Commands } from '../../api/old/commands';
import { makeClients } from '../../api/testClients';
import type { JsonMap } from '../../json/json';
import { parseObjectRecord } from '../../model/old/records/parse';
import { Notices } from '../../notices';
import { settle } from '../../realtime/testStreams';
import { type ObjectServices, ObjectStore } from '../objectStore';
import { holderOf } from './objectHolder';
import { Scripts } from './scripts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const relay = parseObjectRecord({ id: 7, local_id: 107, cloud_type: 7041, name: 'Relay' });
const modbus = parseObjectRecord({ id: 8, local_id: 108, cloud_type: 32710, name: 'Pump' });

function start() {
  const clients = makeClients('old');
  const { cloud, oldCabinet, lifecycle } = clients;
  const store = new ObjectStore({ ...clients, notices: new Notices() } as unknown as ObjectServices);
  const home = cloud.account('ann@home.test', 'old')!.oldHome;
  home.put(101, 28502, 'Scenes', 3012, {
    'config.scripts': { 12: { title: 'Evening', rules: { 34: { device: 107, action: 'enable' } } } },
    'state.active': '12',
  });
  const holder = holderOf(store, parseObjectRecord(home.get(101)!));
  const scripts = new Scripts(holder, new Commands(oldCabinet), oldCabinet);
  const calls = async () => {
    await settle(20);
    return cloud.calls.splice(0).filter(({ path }) => path.endsWith('qelvo4/send_command'));
  };
  /** The changes that were sent since the last call. */
  const sent = async () =>
    (await calls()).map(({ params }) => {
      const [{ command }] = (params.commands_to_system as JsonMap)['3012'] as [{ command: JsonMap }];
      const { object, ...change } = command.json as JsonMap;
      expect(object).toEqual({ id: 101, name: 'Scenes' });
      return { target: command.targ_id, ...change };
    });
  return { cloud, holder, scripts, calls, sent, lifecycle };
}

const written = (path: string, value: unknown) => ({
  target: 65536,
  remove: false,
  path,
  value: JSON.stringify(value),
});

test('a new script is sent before its rule, and the rule before its device and action', async () => {
  const { scripts, sent } = start();
  const script = scripts.add('New script');
  const rule = scripts.addRule(script);
  scripts.setDevice(script, rule, relay);
  const shown = { id: script, title: 'New script', rules: [{ id: rule, device: 107, action: 'enable' }] };
  expect(scripts.all.map(({ id }) => id)).toEqual(['12', script]);
  expect(scripts.find(script)).toEqual(shown);
  const path = `scripts."${script}"`;
  expect(await sent()).toEqual([
    written(path, { title: 'New script', rules: {} }),
    written(`${path}.rules."${rule}"`, { device: null, action: '' }),
    written(`${path}.rules."${rule}".device`, 107),
    written(`${path}.rules."${rule}".action`, 'enable'),
  ]);
});

test('rules and scripts are changed, run and removed by their paths', async () => {
  const { scripts, sent } = start();
  scripts.setDevice('12', '34', modbus);
  scripts.activate('12');
  void scripts.run({ script: '12', rule: '34' });
  void scripts.removeRule('12', '34');
  scripts.isEnabled.set(false);
  void scripts.remove('12');
  expect([scripts.all, scripts.active, scripts.isEnabled.value]).toEqual([[], undefined, false]);
  const removed = (path: string) => ({ ...written(path, null), remove: true });
  expect(await sent()).toEqual([
    written('scripts."12".rules."34".device', 108),
    written('scripts."12".rules."34".action', ''),
    { target: 101, command: 'activate', argument: '{"script":"12","rule":"34"}' },
    removed('scripts."12".rules."34"'),
    written('flags.enabled', false),
    removed('scripts."12"'),
  ]);
});

test('a refused script takes its new rule with it', async () => {
  const { cloud, scripts, calls, sent } = start();
  cloud.fail('qelvo4/send_command', { error: 5000010034 });
  const script = scripts.add('New script');
  scripts.addRule(script);
  expect(await calls()).toHaveLength(1);
  expect(scripts.all.map(({ title }) => title)).toEqual(['Evening']);
  scripts.rename('12', 'Night');
  expect([await sent(), scripts.find('12')?.title]).toMatchObject([[{ value: '"Night"' }], 'Night']);
});

test('a new rule is sent with its device if the app is hidden before the first answer', async () => {
  const { scripts, sent, lifecycle } = start();
  const rule = scripts.addRule('12');
  scripts.setDevice('12', rule, relay);
  lifecycle.isActive = false;
  expect(await sent()).toEqual([
    written(`scripts."12".rules."${rule}"`, { device: null, action: '' }),
    written(`scripts."12".rules."${rule}".device`, 107),
    written(`scripts."12".rules."${rule}".action`, 'enable'),
  ]);
});

test.each([
  ['is loaded with the next snapshot if its first request got lost', 'drop', true, 107],
  ['that no longer exists counts as none', { error: 5000010034 }, false, undefined],
] as const)('the device of a rule %s', async (_, trouble, isAwaited, localId) => {
  const { cloud, holder, scripts } = start();
  await holder.reload();
  cloud.fail('objects/get_object_by_local_id', trouble);
  scripts.open();
  const rule = scripts.findRule('12', '34')!;
  await settle(20);
  expect([scripts.deviceOf(rule), scripts.isDeviceAwaited(rule)]).toEqual([undefined, isAwaited]);
  await holder.reload();
  await settle(20);
  expect([scripts.deviceOf(rule)?.localId, scripts.isDeviceAwaited(rule)]).toEqual([localId, false]);
});
