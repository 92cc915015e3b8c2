import { beforeAll, expect, test } from 'vitest';
import { showRecord } from '../../../controls/old/showRecord';
import type { JsonMap } from '../../../core/json/json';
import { loadTexts, translate } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { press, step, texts, type } from '../../../ui/navigation/testStage';
import { choose, isOn, openWindow } from '../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([
    import('../ObjectWindow'),
    import('../kinds/boilerAdapter'),
    import('../../../ui/choices/OptionSheet'),
    import('../../../ui/fields/pickNumber'),
  ]);
});

const id = 4202;
const models = { 1: { name: 'Comfort', flag: 7 }, 2: { name: 'Solo', flag: 1 } };
const brands = { 3: { name: 'Norte', models }, 7: { name: 'Ariston', models: {} } };
const flint = { system_info_dev: 0x40, system_vermain_ts: Date.UTC(2025, 5) / 1000 };

async function open(version: string, config: JsonMap = {}, more: JsonMap = {}, controller: JsonMap = {}) {
  const window = await openWindow((home) => {
    for (const [path, value] of Object.entries(controller)) home.set(3012, path, value);
    home.put(id, 4, 'Boiler', 3012, {
      ...flint,
      'info.fw_version': version,
      allowed_boiler_models: { 1: 'Norte Comfort', 2: 'Ariston One' },
      allowed_boiler_models_front: brands,
      config: { boiler_brand: 3, boiler_model_front: 1, press_min: 0.5, press_max: 3, ...config },
      ...more,
    });
    return id;
  });
  window.newRequests();
  return window;
}

const has = (row: string) => document.querySelector(`[data-testid="${row}"]`) !== null;
const rowText = (row: string) => texts(`[data-testid="${row}"] ~ *`).join();

test('an older adapter gets only a boiler model, a newer one a brand and a model', async () => {
  const old = await open('12');
  expect([has('adapter.brand'), has('boiler.mode'), has('boiler.reset')]).toEqual([false, false, false]);
  await choose('adapter.model', 'Ariston One');
  expect(old.newCommands()).toEqual([[id, { boiler_model: 2 }]]);
  await press('boiler.reset');
  await press('reset');
  await expect.poll(old.newCommands).toEqual([[id, { reset_error: 1 }]]);
  document.body.replaceChildren();

  const { newCommands } = await open('13');
  await choose('adapter.model', 'Solo');
  expect(newCommands()).toEqual([[id, { boiler_model_front: 2 }]]);
  await choose('adapter.brand', 'Ariston');
  await expect.poll(newCommands).toEqual([
    [id, { boiler_model_front: 0 }],
    [id, { boiler_brand: 7 }],
  ]);
  expect([rowText('adapter.model'), has('boiler.reset')]).toEqual([expect.stringContaining('All models'), true]);
});

test('a boiler keeps its model if another brand is refused, and gets the brand even if the app is put away', async () => {
  const { newRequests, cloud, noticeTitles, lifecycle } = await open('13');
  cloud.fail('task/send_opentherm_program_3x_system', { late: 0 });
  cloud.fail('task/send_opentherm_program_3x_system', { error: 5000010034 });
  await choose('adapter.brand', 'Ariston');
  await expect.poll(() => noticeTitles).toHaveLength(1);
  expect([newRequests().at(-1)!.params.boiler_model_front, rowText('adapter.model')]).toEqual([
    1,
    expect.stringContaining('Comfort'),
  ]);

  cloud.fail('task/send_opentherm_program_3x_system', { late: 50 });
  await choose('adapter.brand', 'Ariston');
  await step(() => (lifecycle.isActive = false));
  await expect.poll(() => newRequests().at(-1)?.params.boiler_brand).toBe(7);
});

test('in the air mode, a boiler has a setpoint and a sensor for the room in place of the coolant', async () => {
  const { newCommands } = await open('13', { room_temperature: 254 });
  expect([has('boiler.coolant'), has('boiler.air')]).toEqual([true, false]);
  await choose('boiler.mode', "By the air, with the boiler's own logic");
  expect(['boiler.coolant', 'boiler.air', 'boiler.roomSensor'].map(has)).toEqual([false, true, true]);
  await press('boiler.roomSensor');
  await press('picker.clear');
  expect(rowText('boiler.roomSensor')).toContain('Select');
  await press('boiler.roomSensor');
  await press('object.-1');
  expect(rowText('boiler.roomSensor')).toContain('own sensor');
  expect(newCommands()).toEqual([
    [id, { boiler_mode: 1 }],
    [id, { room_temperature: -1 }],
    [id, { room_temperature: -2 }],
  ]);
});

test('both pressure limits are sent together, taken back after a refusal, and kept over a stale copy', async () => {
  const { newRequests, newCommands, cloud, home, holder, noticeTitles } = await open('13');
  const edit = async (low: string, high: string) => {
    await press('boiler.pressure');
    const fields = [...document.querySelectorAll<HTMLInputElement>('input[inputmode]')];
    await type(fields[0]!, low);
    await type(fields[1]!, high);
    await press('nav.back');
  };
  const limits = () => [holder.valueAt('config.press_min'), holder.valueAt('config.press_max')];
  cloud.fail('task/send_opentherm_program_3x_system', { error: 5000010034 });
  await edit('1', '2');
  await expect.poll(() => noticeTitles).toHaveLength(1);
  expect(limits()).toEqual([0.5, 3]);

  newRequests();
  const older = structuredClone(home.get(id)!);
  await edit('0.8', '2.5');
  expect(newCommands()).toEqual([[id, { press_min: 0.8, press_max: 2.5 }]]);
  await step(() => holder.applySnapshot(older));
  expect(limits()).toEqual([0.8, 2.5]);
});

test.each([
  [35, 80, false],
  [30, 85, false],
  [25, 80, true],
  [35, 90, true],
])('coolant limits of %i and %i degrees warn only beyond those of the boiler: %s', async (min, max, isWrong) => {
  const ofBoiler = { boiler_ch1_actual_agent_limit_min: 30, boiler_ch1_actual_agent_limit_max: 85 };
  await open('13', { channel_1_min_temperature: min, channel_1_max_temperature: max }, { state: ofBoiler });
  expect(document.body.textContent.includes(translate('boiler.limits.differ'))).toBe(isWrong);
});

test.each([
  [34, 1, true],
  [35, 1, false],
  [55, 1, false],
  [99, 1, true],
  [0, 0, false],
])('hot water of %i degrees, switched %i, warns only beyond its limits: %s', async (degrees, on, isWrong) => {
  const limits = { heat_water_min_temperature: 35, heat_water_max_temperature: 55 };
  await open('13', { ...limits, heat_water: on, set_heat_water_temperature: degrees });
  expect(document.body.textContent.includes(translate('boiler.hotWater.beyond'))).toBe(isWrong);
});

test('the journal can be switched although an adapter reports it in two places', async () => {
  const { newCommands } = await open('12', { log: 0, flags: { journal: 0 } });
  await press('device.journal');
  expect([isOn('device.journal'), newCommands()]).toEqual([true, [[id, { log: 1 }]]]);
});

test('a controller with its own list of boilers gets the codes of the first model of a brand', async () => {
  const available = { Norte: { Comfort: [1, 5, 0, 2] }, Aldo: { Turbo: [3, 7, 0, 4], Mini: [3, 8, 0, 4] } };
  const controller = { available_boilers: available, 'config.cfg_boiler': [1, 5, 0, 2] };
  const { cloud, holder, navigator, newCommands, newRequests } = await open(
    '13',
    {},
    { system_info_dev: 0x70 },
    controller,
  );
  await expect.poll(() => has('adapter.brand')).toBe(true);
  newRequests();
  await choose('adapter.brand', 'Aldo');
  expect(newCommands()).toEqual([[expect.any(Number), { cfg_boiler: [3, 7, 0, 4] }]]);
  expect(rowText('adapter.model')).toContain('Turbo');
  await choose('adapter.model', 'Mini');
  await choose('adapter.brand', 'Aldo');
  expect(newCommands()).toEqual([[expect.any(Number), { cfg_boiler: [3, 8, 0, 4] }]]);

  // The list also appears if the first requests for the controller get lost.
  await press('nav.back');
  await expect.poll(() => has('adapter.brand')).toBe(false);
  cloud.fail('objects/get_object_by_local_id', 'drop');
  cloud.fail('objects/get_object_by_local_id', { status: 502 });
  await step(() => void showRecord(navigator, holder.record));
  await expect.poll(() => step(() => holder.reload()).then(() => has('adapter.brand'))).toBe(true);
});
