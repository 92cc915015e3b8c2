import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { defaultCircuitSettings } from '../../../../../cloud/oldCircuitSettings';
import type { Json, JsonMap } from '../../../../core/json/json';
import { loadTexts, translate } from '../../../../core/texts/translate';
import { memoryPlatform } from '../../../../platform/memoryPlatform';
import { press, step, texts, type } from '../../../../ui/navigation/testStage';
import { choose, openWindow } from '../../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([
    import('../../ObjectWindow'),
    import('../../kinds/circuit'),
    import('../../../../ui/choices/OptionSheet'),
  ]);
});
afterEach(() => void vi.useRealTimers());

const id = 4101;
const [boiler, mixing, direct, hotWater] = [32777, 32778, 32780, 32781];
const nova = { system_info_dev: 0x70, system_vermain: '3.0.0' };
const dune = { system_info_dev: 0x33, system_vermain: '1.9.0', system_vermain_ts: Date.UTC(2023, 0) / 1000 };

async function openCircuit(kind: number, more: JsonMap = {}, controller: JsonMap = nova) {
  const { newRequests, ...window } = await openWindow((home) => {
    home.put(id, kind, 'Circuit', 3012, { config: defaultCircuitSettings(kind), ...controller, ...more });
    return id;
  });
  newRequests();
  /** The parameters of the requests since the last call. */
  const newParams = () =>
    newRequests().map(({ params }) => {
      const { token, object_id: object, ...values } = params;
      expect([typeof token, object]).toEqual(['string', id]);
      return values;
    });
  return { ...window, newRequests, newParams };
}

const has = (id: string) => document.querySelector(`[data-testid="${id}"]`) !== null;
const enter = async (row: string, number: string) => {
  await press(row);
  await type(document.querySelector<HTMLInputElement>('input[inputmode]')!, number);
  await press('editor.done');
};

test('each circuit has the sections that its kind and its controller support', async () => {
  const titles = async (kind: number, controller?: JsonMap) => {
    const { navigator } = await openCircuit(kind, {}, controller);
    const found = texts('h2');
    await step(() => navigator.back());
    return found;
  };
  const always = ['Temperature sensors', 'Coolant', 'Frost protection', 'Emergency mode', 'Manual mode'];
  const recent = ['Warm season', 'External thermostat'];
  const old = await titles(boiler, dune);
  expect(old).toEqual(expect.arrayContaining(['General settings', 'Heat source', 'Pump', ...always]));
  for (const title of [...recent, 'Automatic mode', 'Heat request']) expect(old).not.toContain(title);
  const water = await titles(hotWater);
  expect(water).toEqual(expect.arrayContaining([...always, ...recent, 'Heat request', 'Legionella protection']));
  expect(water).not.toContain('Automatic mode');
  const mixer = await titles(mixing);
  expect(mixer).toEqual(expect.arrayContaining([...always, ...recent, 'Mixer', 'Heat request', 'Automatic mode']));
  expect(mixer).not.toContain('Legionella protection');
});

test('frost protection begins below the temperature at which it ends, and a refusal restores it', async () => {
  const { cloud, holder, newParams, noticeTitles } = await openCircuit(boiler);
  await enter('antifreeze.low', '10');
  expect(newParams()).toEqual([]);
  expect(noticeTitles).toEqual(['Frost protection must begin at a lower temperature than it ends at']);
  await enter('antifreeze.low', '9');
  expect(newParams()).toEqual([{ antifreeze: { lo_value: 9 } }]);

  cloud.fail('v1/task/set_prog_therm', { error: 5000010034 });
  await enter('antifreeze.high', '12');
  await expect.poll(() => noticeTitles).toHaveLength(2);
  expect(holder.valueAt('config.antifreeze')).toEqual({ lo_value: 9, hi_value: 10 });
});

test('a valve together with a pump needs a device for the pump', async () => {
  const { newParams, newRequests } = await openCircuit(direct, { 'config.pump_device': 254 });
  expect(texts('h2')).not.toContain('Valve');
  await press('programme.pump_device');
  expect(texts('div:has(> [aria-pressed=true])')).toEqual(['No control needed']);
  await press('nav.back');
  newRequests();
  await choose('programme.controlType', 'Valve and pump');
  expect(newParams()).toEqual([{ pump_device_id: -1 }, { control_devices_settings: { control_type: 2 } }]);
  expect(texts('h2')).toContain('Valve');
});

test.each([
  [1, 1, 90, 2],
  [0, 1, 90, 1],
  [1, 2, 90, 0],
  [1, 1, 60, 0],
])(
  'heat requests in mode %i after %i min, with a valve that opens in %i s, show %i warnings',
  async (mode, delay, time, count) => {
    await openCircuit(direct, {
      'config.boil_device': { id: 7, cloud_type: 7041 },
      'config.heat_request': { mode, delay_raraz_heating_request: delay },
      'config.control_devices_settings': { control_type: 1, valve_full_open_seconds: time },
    });
    expect(document.body.textContent.split(translate('valve.warning'))).toHaveLength(count + 1);
  },
);

test.each<[kind: number, row: string, sent: JsonMap, more?: Record<string, Json>]>([
  [boiler, 'programme.enabled', { flags: { enable: false } }],
  [boiler, 'programme.manual', { flags: { active: false } }],
  [mixing, 'programme.neverOff', { flags: { allow_disable_heat: false } }],
  [
    boiler,
    'programme.inverse',
    { flags: { inverse: true }, pump_inverse_mode: false },
    { 'config.boil_device': { id: 7, cloud_type: 7041 } },
  ],
  [hotWater, 'programme.flags.antilegionella', { flags: { antilegionella: false } }],
])('circuit %i, switch %s sends %j', async (kind, row, sent, more) => {
  const { newParams } = await openCircuit(kind, more);
  await press(row);
  expect(newParams()).toEqual([sent]);
});

test('the rules for changing modes are sent all together, with what another phone has set and without refused values', async () => {
  const { cloud, holder, home } = await openCircuit(mixing);
  await press('programme.modeRules');
  await step(() => holder.setValue('config.auto_mode_conf.allow_auto_mode', true));
  home.set(id, 'config.auto_mode_conf.warm_weather_mode.temperature', 20);
  cloud.fail('v1/task/set_prog_therm', { error: 5000010034, late: 100 });
  await press('warm.active');
  await choose('cold.mode', 'Economy');
  const lastCommand = () => cloud.calls.findLast(({ path }) => path.endsWith('set_prog_therm'));
  await expect
    .poll(() => lastCommand()?.params.auto_mode_conf)
    .toEqual({
      allow_auto_mode: true,
      warm_weather_mode: { active: true, mode: 0, temperature: 20 },
      cold_weather_mode: { active: false, mode: 1, temperature: -15 },
    });
});

test('an external thermostat requests heat when its contact opens, or when it closes', async () => {
  const { newParams } = await openCircuit(boiler);
  await choose('programme.thermostat.thermostat_mode', 'When the contact opens');
  await choose('programme.thermostat.thermostat_mode', 'When the contact closes');
  expect(newParams()).toEqual([{ thermostat: { thermostat_mode: 2 } }, { thermostat: { thermostat_mode: 1 } }]);
});

test('each change of the pump overrun sends both its mode and its time', async () => {
  const { newParams } = await openCircuit(boiler, { 'config.pump_device': { id: 8, cloud_type: 7041 } });
  await press('programme.pumpOverrun');
  await choose('pump.mode', 'Runs on after the heat request');
  await enter('pump.minutes', '4');
  expect(newParams()).toEqual([{ pump_mode: 2 }, { pump_runout_sec: 150 }, { pump_mode: 2 }, { pump_runout_sec: 270 }]);
});

test.each([
  [120, 120],
  [65535, 1],
  [undefined, 1],
])('a pump that is always on, with a stored overrun of %s s, is changed to one of %i s', async (stored, seconds) => {
  const { pump_runout_seconds: _, ...settings } = defaultCircuitSettings(boiler);
  const pump = { pump_device: { id: 8, cloud_type: 7041 }, ...(stored && { pump_runout_seconds: stored }) };
  const config = { ...settings, ...pump, flags: { pump_active_always: true } };
  const { newParams } = await openCircuit(boiler, { config }, dune);
  await press('programme.pumpOverrun');
  await step(() => document.querySelector<HTMLElement>('[data-testid="option.timed"]')!.click());
  expect(newParams()).toEqual([{ flags: { pump_active_always: false } }, { pump_runout_sec: seconds }]);
});

test('the first day of the warm season is sent only if it has changed', async () => {
  const warm_period = { status: true, raraz_month: 5, raraz_day: 15, end_month: 9, end_day: 15 };
  const { newParams } = await openCircuit(boiler, { 'config.warm_period': warm_period });
  await press('warmPeriod.first');
  await press('picker.save');
  expect(newParams()).toEqual([]);
  await press('warmPeriod.first');
  const day = document.querySelector('[data-testid="picker.day"]')!;
  await step(() => day.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowUp', bubbles: true })));
  await press('picker.save');
  expect(newParams()).toEqual([{ warm_period: { raraz_month: 5, raraz_day: 16 } }]);
});

test('a chosen curve is sent when its page closes, unless it is the current one', async () => {
  const { navigator, newParams } = await openCircuit(direct, { 'config.flags.use_otc_agent_limit': true });
  const turnTo = async (keys: string[], leave = () => press('nav.back')) => {
    await press('programme.curve');
    await press('curve.number');
    const wheel = document.querySelector('[data-testid="picker.wheel"]')!;
    for (const key of keys) await step(() => wheel.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true })));
    await press('picker.save');
    await leave();
  };
  await turnTo(['End']);
  await turnTo(['1', '2']);
  await turnTo([]);
  await turnTo(['End'], () => step(() => navigator.leaveFor('/devices')));
  expect(newParams()).toEqual([17, 12, 17].map((otc_line) => ({ agent_limit: { otc_line } })));
});

test('the page of weather curves names the modes that follow one, or explains where to choose that', async () => {
  const { holder } = await openCircuit(mixing);
  await press('programme.curves');
  await expect.poll(() => texts('p').join()).toContain('“Setpoint comes from”');
  await step(() => {
    holder.setValue('config.conf_econom.aim_stuff', 0);
    holder.setValue('config.conf_econom.setpoint_type', 1);
  });
  expect([texts('li'), texts('p').join()]).toEqual([['Economy'], expect.not.stringContaining('Setpoint')]);
  await step(() => {
    holder.setValue('config.conf_econom.setpoint_type', 0);
    holder.setValue('config.auto_mode_conf.control_mode', 1);
  });
  expect(texts('p').map((text) => text?.trim())).toContain('No mode follows a curve.');
});

test('the two points that are suggested for an own curve can be saved unchanged', async () => {
  const { newParams } = await openCircuit(direct, { 'config.otc_editable_points': null });
  await press('programme.ownCurve');
  await press('editor.save');
  const points = [
    { out_value: -45, aim_value: 70 },
    { out_value: 20, aim_value: 30 },
  ];
  expect(newParams()).toEqual([{ otc_editable: points }]);
});

test('a failure to load the receivers of heat requests is reported', async () => {
  const { cloud, noticeTitles } = await openCircuit(mixing);
  cloud.fail('v1/task/get_heat_request_receivers', { error: 5000010012 });
  await press('programme.receiver');
  await expect.poll(() => noticeTitles).toHaveLength(1);
  expect(has('programme.receiver')).toBe(true);
});

test("the user is told if a circuit can't request heat from any object", async () => {
  const { cloud, noticeTitles, navigator } = await openCircuit(mixing);
  cloud.fail('v1/task/get_heat_request_receivers', { body: '{"success":true,"receivers":[]}' });
  const { length } = navigator.entries;
  await press('programme.receiver');
  await expect.poll(() => noticeTitles).toEqual(['No suitable objects']);
  expect(navigator.entries).toHaveLength(length);
});

test.each([
  ['closed', 'nav.back', 0],
  ['been covered by another one', 'programme.agent_sensors_group', 2],
])('receivers of heat requests that load only after the page has %s open nothing', async (_, next, pages) => {
  const { cloud, home, navigator } = await openCircuit(mixing);
  home.put(4102, boiler, 'Boiler', 3012);
  let answer = () => {};
  const late = new Promise<void>((resolve) => (answer = resolve));
  cloud.fail('v1/task/get_heat_request_receivers', { late });
  await press('programme.receiver');
  await press(next);
  answer();
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(navigator.entries).toHaveLength(pages);
});
