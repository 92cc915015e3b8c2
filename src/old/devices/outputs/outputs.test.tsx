import { beforeAll, expect, test } from 'vitest';
import type { JsonMap } from '../../../core/json/json';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { AppContext } from '../../../ui/appContext';
import { draw, press, step, texts, type } from '../../../ui/navigation/testStage';
import { OutputTile } from '../../home/tiles/OutputTile';
import { isOn, openWindow } from '../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  const pages = [import('../kinds/actuator'), import('../kinds/drive'), import('../kinds/keyFob')];
  await Promise.all([import('../ObjectWindow'), ...pages]);
});

const house = 3012;
const lamp = 4001;

const openOutput = (type: number, more: JsonMap = {}) =>
  openWindow((home) => {
    home.put(lamp, type, 'Lamp', house, { 'state.state.val': 30, 'info.iface': { group: 2, port: 11 }, ...more });
    return lamp;
  });

/** The name, the object's id and the values of each command. */
const commands = (sent: readonly { path: string; params: JsonMap }[]) =>
  sent.map(({ path, params }) => {
    const { id_object: id, ...values } = params;
    delete values.token;
    return [path.split('/').at(-1), id, values];
  });

const choose = async (id: string) => {
  const option = () => document.querySelector<HTMLElement>(`[role=option][data-testid$="option.${id}"]`);
  await expect.poll(option).not.toBeNull();
  await step(() => option()!.click());
};

test('an output is switched with its delay, which is set without switching', async () => {
  const { newRequests, holder } = await openOutput(7041);
  newRequests();
  await press('output.mode');
  await choose('timed');
  const seconds = document.querySelector<HTMLInputElement>('input[inputmode]')!;
  await step(() => seconds.focus());
  await type(seconds, '120');
  await press('nav.back');
  expect(commands(newRequests()).at(-1)).toEqual(['send_device_state', lamp, { delay: '120' }]);
  expect(holder.valueAt('state.state.val')).toBe(30);

  await press('output.state');
  expect(isOn('output.state')).toBe(true);
  await press('output.state');
  expect(commands(newRequests())).toEqual([
    ['send_device_state', lamp, { state: true, delay: 120 }],
    ['send_device_state', lamp, { state: false }],
  ]);
});

test('a refused switch is taken back, and a locked or disconnected one says why', async () => {
  const { cloud, noticeTitles, newRequests, holder, home } = await openOutput(6944, { 'state.state.val': 3 });
  cloud.fail('task/send_device_state', { error: 5000010034 });
  await press('output.state');
  await expect.poll(() => noticeTitles).toEqual([expect.stringContaining('5000010034')]);
  expect([isOn('output.state'), holder.valueAt('state.state.val')]).toEqual([false, 3]);

  home.set(lamp, 'lk.control_locked', '1');
  home.set(lamp, 'state.block_local_id', 201);
  await step(() => holder.reload());
  newRequests();
  await press('output.state');
  home.set(lamp, 'lk.control_locked', 0);
  home.set(lamp, 'connection', 0);
  await step(() => holder.reload());
  await press('output.state');
  expect(noticeTitles.slice(1)).toEqual([expect.stringContaining('program uses'), 'No connection to the device']);
  expect([isOn('output.state'), commands(newRequests())]).toEqual([false, []]);
});

test('a tap on the head of an output switches it, unless the controller is offline', async () => {
  for (const kind of [7041, 6948]) {
    const { newRequests, noticeTitles, holder, navigator } = await openOutput(kind);
    newRequests();
    await press('output.head');
    expect([isOn('output.state'), commands(newRequests())]).toEqual([
      true,
      [['send_device_state', lamp, { state: true }]],
    ]);
    await step(() => holder.setValue('system_connection_status', 0));
    await press('output.head');
    expect([noticeTitles.length, isOn('output.state'), newRequests()]).toEqual([1, true, []]);
    await step(() => navigator.back());
  }
});

test('the tile of an output switches it, unless the controller is offline', async () => {
  const { app, noticeTitles, newRequests, holder, home } = await openOutput(7041, { 'config.delay_lk': 5 });
  await draw(
    <AppContext value={app}>
      <OutputTile holder={holder} />
    </AppContext>,
  );
  newRequests();
  await press(`output.${lamp}.state`);
  home.set(lamp, 'system_connection_status', 0);
  await step(() => holder.reload());
  await press(`output.${lamp}.state`);
  expect(commands(newRequests())).toEqual([['send_device_state', lamp, { state: true, delay: 5 }]]);
  expect(noticeTitles).toEqual([expect.stringContaining('lost its connection')]);
});

test("a drive's master adapter can be chosen, and is marked among the adapters in range", async () => {
  const adapter = (id: number, name: string): JsonMap => ({ id, local_id: id + 9000, cloud_type: 9, name });
  const { newRequests } = await openOutput(6948, {
    'lk.devices': [adapter(51, 'Attic'), 'nonsense', adapter(52, 'Cellar')],
    'config.device_master': { auto: true, local_id: 9051 },
  });
  expect([texts('[data-testid="device.master"]'), isOn('device.master.automatic')]).toEqual([[], true]);
  newRequests();
  await press('device.master.automatic');
  await press('device.master');
  await choose('52');
  expect(commands(newRequests())).toEqual([
    ['send_parameters_to_3x_sensor', lamp, { device_master: { auto: false, id: 51 } }],
    ['send_parameters_to_3x_sensor', lamp, { device_master: { auto: false, id: 52 } }],
  ]);
  const marked = [...document.querySelectorAll('[data-testid^="device.adapter."]')].map(
    (row) => row.parentElement!.textContent,
  );
  expect(marked).toEqual(['Attic', 'CellarMaster adapter']);
});

test("a key fob's third button can be assigned to an output, and freed again", async () => {
  const fob = 4002;
  const { cloud, newRequests, noticeTitles } = await openWindow((home) => {
    home.put(lamp, 7041, 'Lamp', house);
    home.put(fob, 353, 'Keys', house);
    return fob;
  });
  cloud.oldCabinet('task/set_id_device_to_trinket_3x_system', () => ({}));
  const shown = () => texts('[data-testid="keyFob.device"] ~ *').join();
  expect(shown()).toContain('Select');
  await press('keyFob.device');
  await expect.poll(() => texts('h1')).toEqual(['The third button controls']);
  await expect.poll(() => document.querySelector(`[data-testid="object.${lamp}"]`)).not.toBeNull();
  newRequests();
  await press(`object.${lamp}`);
  await expect.poll(shown).toContain('Lamp');
  await press('keyFob.device');
  await press('picker.clear');
  await expect.poll(shown).toContain('Select');
  const asked = newRequests().filter(({ path }) => path.includes('trinket'));
  expect(asked.map(({ params }) => [params.trinket_id_object, params.device_id_object])).toEqual([
    [fob, String(lamp)],
    [fob, 'delete'],
  ]);
  expect(noticeTitles).toEqual([]);
});
