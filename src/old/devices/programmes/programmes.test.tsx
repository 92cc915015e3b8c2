import { beforeAll, expect, test } from 'vitest';
import { defaultCircuitSettings } from '../../../../cloud/oldCircuitSettings';
import { linkTo, type OldHome } from '../../../../cloud/oldHome';
import type { JsonMap } from '../../../core/json/json';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { press, step, texts, type } from '../../../ui/navigation/testStage';
import { choose, openWindow } from '../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([
    import('../ObjectWindow'),
    import('../kinds/heating'),
    import('../../../ui/choices/OptionSheet'),
    import('../../../ui/fields/pickNumber'),
  ]);
});

const id = 4101;
const [relay, adapter] = [linkTo(7), linkTo(8)];

async function open(kind: number, config: JsonMap, more: JsonMap = {}, addObjects?: (home: OldHome) => void) {
  const window = await openWindow((home) => {
    home.put(7, 7041, 'Relay', 3012);
    home.put(8, 3, 'Adapter', 3012, { 'config.pza': 1, 'config.relay_mode': 0, 'config.aux_sensor': 0 });
    home.put(id, kind, 'Programme', 3012, { system_info_dev: 0x70, config, ...more });
    addObjects?.(home);
    return id;
  });
  window.newRequests();
  return window;
}

const has = (id: string) => document.querySelector(`[data-testid="${id}"]`) !== null;

const classic = { flags: { active: true }, pau_therm_hyst: 0.5, pump_device: relay };

test('changes of the older programme are sent, and it has no boiler settings while it switches a relay', async () => {
  const { newCommands, navigator } = await open(32770, { ...classic, boil_device: relay });
  expect(['programme.reset', 'programme.boilerMode', 'programme.sensor_environment'].filter(has)).toEqual([]);
  await press('programme.manual');
  await press('programme.inverse');
  await press('programme.hysteresis');
  await type([...document.querySelectorAll<HTMLInputElement>('input[inputmode]')].at(-1)!, '0.4');
  await step(() => navigator.back());
  await press('programme.pump_device');
  await press('picker.clear');
  expect(newCommands()).toEqual([
    [id, { active: false }],
    [id, { inversion_of_control: 1 }],
    [id, { pau_therm_hyst: 0.4 }],
    [id, { id_pump_device: 'delete' }],
  ]);
});

test('the older programme sends the type of regulation to its boiler adapter', async () => {
  const { newCommands } = await open(32770, { ...classic, boil_device: adapter });
  expect([has('programme.reset'), has('programme.inverse'), has('programme.curve')]).toEqual([true, false, true]);
  await choose('programme.boilerMode', 'Thermostat, relay mode');
  expect(has('programme.curve')).toBe(false);
  await choose('programme.boilerMode', 'Weather curve with two sensors');
  expect(newCommands()).toEqual([
    [8, { relay_mode: 1, aux_sensor: 0, pza: 0 }],
    [8, { relay_mode: 0, aux_sensor: 1, pza: 1 }],
  ]);
});

test("the outdoor thermometer, which only the adapter's own record has, stays until it is removed", async () => {
  const { home, holder, newRequests, newCommands } = await open(
    32770,
    { ...classic, boil_device: adapter },
    {},
    (home) => {
      home.put(9, 1889, 'Street', 3012);
      home.set(8, 'config.sensor_environment', linkTo(9));
    },
  );
  const shown = () => texts('[data-testid="programme.sensor_environment"] ~ *').join();
  await expect.poll(shown).toContain('Street');
  await step(() => holder.applySnapshot(home.get(id)!));
  expect(shown()).toContain('Street');
  newRequests();
  await press('history.show');
  expect(newRequests().map(({ params }) => params.charts)).toContainEqual([{ object_id: '9' }]);
  await press('programme.sensor_environment');
  await press('picker.clear');
  expect(newCommands()).toEqual([[8, { id_sensor_environment: 'delete' }]]);
});

test('a newer programme has its own regulation of the boiler for each mode', async () => {
  const { newCommands } = await open(32776, {
    ...defaultCircuitSettings(32776),
    mode: 1,
    boil_device: adapter,
    pump_device: 254,
  });
  expect([has('programme.hysteresis'), has('programme.inverse'), texts('h2')]).toEqual([
    true,
    false,
    expect.any(Array),
  ]);
  await choose('programme.regulation', 'Weather curve with an outdoor sensor');
  expect([has('programme.hysteresis'), has('programme.out_sensors_group.sensor0')]).toEqual([false, true]);
  await press('programme.manualMode');
  await press('programme.manual');
  expect(newCommands()).toEqual([
    [id, { conf_econom: { tune: 6 } }],
    [id, { flags: { active: false } }],
  ]);
});

const circuits = 10_001;

/** Opens the programme of all circuits, with `count` circuits. */
async function openGlobal(count: number, more: JsonMap = {}) {
  const config = { ...defaultCircuitSettings(32776), wrapper_global_control_state: { amount_circuits: count } };
  return open(32776, config, { 'state.status.automatic_mode': true, ...more }, (home) => {
    for (let at = 0; at < count; at++) home.put(circuits + at, 32780, `Circuit ${at}`, id);
  });
}

test('a removed circuit disappears at once, and only the one that the cloud refuses to remove returns', async () => {
  const { cloud, newRequests, newCommands, noticeTitles } = await openGlobal(2);
  const shown = () => [0, 1].filter((at) => has(`object.${circuits + at}`));
  let respond = () => {};
  const late = new Promise<void>((resolve) => (respond = resolve));
  cloud.fail('task/delete_program_3x_system', { error: 5000010034, late });
  for (const at of [0, 1]) await press(`circuit.${circuits + at}.remove`);
  expect(shown()).toEqual([]);
  await step(() => respond());
  await expect.poll(() => noticeTitles).toHaveLength(1);
  expect(shown()).toEqual([0]);
  newRequests();
  await press(`circuit.${circuits}.remove`);
  expect([shown(), newCommands()]).toEqual([[], [[0, { id_objects: [circuits] }]]]);
});

test('a value that a circuit never accepted disappears with the next copy, even if nothing else in it is new', async () => {
  const window = await openGlobal(1);
  const target = () => texts('dd')[1];
  const before = target();
  await step(() => window.holderAt(circuits).setValue('state.value', 33.3, { seconds: 0 }));
  expect(target()).toContain('33.3');
  await step(() => window.holder.reload());
  expect(target()).toBe(before);
});

test('circuits can be added up to the maximum, and a lost response may mean that one was added', async () => {
  const { cloud, newCommands, navigator, noticeTitles } = await openGlobal(19, { system_info_dev: 0x40 });
  const add = () => choose('circuit.add', 'Mixing circuitDrives a mixing valve with 2, 3 or 4 ways');
  let respond = () => {};
  cloud.fail('task/add_program_3x_system', { late: new Promise<void>((resolve) => (respond = resolve)) });
  await add();
  await press('circuit.add');
  expect(document.querySelector('[role=option]')).toBeNull();
  await step(() => respond());
  await expect.poll(() => noticeTitles).toHaveLength(1);
  expect(newCommands()).toEqual([[0, { root_id_object: id, program_type: 'mixer_circuit_low_temp' }]]);
  cloud.fail('task/add_program_3x_system', 'drop');
  await add();
  await expect.poll(() => noticeTitles.at(-1)).toContain('it may be there already');
  await step(() => navigator.back());
  await openGlobal(20, { system_info_dev: 0x40 });
  expect(document.querySelector('[data-testid="circuit.add"]')!.hasAttribute('disabled')).toBe(true);
});

test.each<[year: number, switches: string, sent: JsonMap]>([
  [2022, 'programme.manual', { flags: { active: false } }],
  [2024, 'programme.manualCircuits', { set_active: false }],
])('with a firmware of %i, %s switches the circuits to manual mode', async (year, row, sent) => {
  const { newCommands } = await openGlobal(1, { system_info_dev: 0x40, system_vermain_ts: Date.UTC(year) / 1000 });
  expect(texts('dt')).toHaveLength(year < 2023 ? 3 : 5);
  if (has('programme.manualMode')) await press('programme.manualMode');
  await press(row);
  expect(newCommands()).toEqual([[id, sent]]);
});
