import { afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { defaultCircuitSettings } from '../../../../../cloud/oldCircuitSettings';
import { linkTo } from '../../../../../cloud/oldHome';
import { showRecord } from '../../../../controls/old/showRecord';
import type { JsonMap } from '../../../../core/json/json';
import { parseObjectRecord } from '../../../../core/model/old/records/parse';
import { loadTexts, setTexts } from '../../../../core/texts/translate';
import { memoryPlatform } from '../../../../platform/memoryPlatform';
import { press, step, texts, type } from '../../../../ui/navigation/testStage';
import { ProgrammeTile } from '../../../home/tiles/ProgrammeTile';
import { openWindow } from '../../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([
    import('../../ObjectWindow'),
    import('../../kinds/circuit'),
    import('../../kinds/heating'),
    import('../../kinds/schedule'),
    import('../../../../ui/choices/OptionSheet'),
  ]);
});
afterEach(() => void vi.useRealTimers());

const id = 4101;
const [classic, room, mixing, schedule] = [32770, 32775, 32778, 32772];
const nova = { system_info_dev: 0x70, system_vermain: '3.0.0' };
const flint = { system_info_dev: 0x40, system_vermain: '2.7.0', system_vermain_ts: Date.UTC(2025, 0) / 1000 };

async function open(kind: number, config: JsonMap, more: JsonMap = {}) {
  const { newRequests, ...window } = await openWindow((home) => {
    home.put(7, 7041, 'Relay', 3012);
    home.put(id, kind, 'Programme', 3012, { ...nova, config, ...more });
    return id;
  });
  newRequests();
  /** The parameters of the commands since the last call. */
  const newParams = () =>
    newRequests().flatMap(({ path, params: { token, object_id, id_object, ...values } }) => {
      expect([typeof token, object_id ?? id_object]).toEqual(['string', id]);
      return path.includes('/task/') ? [values] : [];
    });
  return { ...window, newParams };
}

const find = (id: string) => [...document.querySelectorAll<HTMLElement>(`[data-testid="${id}"]`)].at(-1);
const isPressed = (mode: string) => find(`mode.${mode}`)!.getAttribute('aria-pressed') === 'true';
const pass = (time: number) => step(() => vi.advanceTimersByTime(time));

const temperatures = {
  flags: { active: true, control_from_schedule: 0 },
  pau_therm_pre_eco: 18,
  pau_therm_pre_std: 21,
  pau_therm_pre_comf: 23,
  pau_therm_value: 18,
  boil_device: linkTo(7),
};

test('steps of an older programme show at once and are sent as one command', async () => {
  const { newParams } = await open(classic, temperatures);
  const shown = () => document.querySelector<HTMLInputElement>('[role=group] input')!.value;
  vi.useFakeTimers();
  await press('programme.preset.increase');
  expect(shown()).toBe('18.5');
  await pass(1000);
  expect(find('mode.Economy')!.textContent).toBe('Economy 18.5');
  await press('programme.preset.increase');
  await pass(1900);
  expect([shown(), newParams()]).toEqual(['19.0', []]);
  await pass(100);
  expect(newParams()).toEqual([{ pau_therm_pre_eco: 19, pau_therm_value: 19 }]);

  // Unsent steps belong to the mode in which they were made.
  await press('programme.preset.decrease');
  await press('mode.Comfort');
  await pass(2000);
  expect(newParams()).toEqual([{ control_from_schedule: 0, pau_therm_value: 23 }, { pau_therm_pre_eco: 18.5 }]);
  await press('mode.OwnValue');
  expect([shown(), isPressed('OwnValue')]).toEqual(['23.0', true]);
});

test('a temperature typed for an older programme keeps its hundredths', async () => {
  const { newParams } = await open(classic, temperatures);
  vi.useFakeTimers();
  const field = document.querySelector<HTMLInputElement>('[role=group] input')!;
  await step(() => field.focus());
  await type(field, '18.26');
  await step(() => field.blur());
  await pass(2000);
  expect([field.value, newParams()]).toEqual(['18.26', [{ pau_therm_pre_eco: 18.26, pau_therm_value: 18.26 }]]);
});

test('an older programme shows temperatures with a decimal point even in Russian, like the rest of its page', async () => {
  setTexts('ru', { 'Global settings': 'General settings' });
  onTestFinished(() => loadTexts('en', memoryPlatform().readAsset));
  await open(classic, temperatures);
  expect(find('mode.Economy')!.textContent).toContain('18.0');
  expect(document.querySelector<HTMLInputElement>('[role=group] input')!.value).toBe('18.0');
});

test.each<[string, JsonMap, string, string[]]>([
  [
    'of the coolant by the weather',
    { aim_stuff: 0, setpoint_type: 1, tune: 0 },
    'Comfort curve',
    ['medium', 'type', 'hysteresis', 'source', 'curve', 'shift'],
  ],
  [
    'of the air by PID',
    { aim_stuff: 1, setpoint_type: 0, tune: 1 },
    'Comfort 21.0',
    ['medium', 'type', 'pid_set', 'value'],
  ],
])('a preset %s shows its curve or its temperature, and the settings for it', async (_, preset, name, expected) => {
  const { newParams } = await open(mixing, {
    ...defaultCircuitSettings(mixing),
    conf_comfort: { value: 21, ...preset },
  });
  const rows = () =>
    [
      ...find('mode.Comfort')!.closest('section')!.nextElementSibling!.querySelectorAll<HTMLElement>('[data-testid]'),
    ].map((row) => row.dataset.testid!.split('.').at(-1));
  expect(find('mode.Comfort')!.textContent).toBe(name);
  const scrollIntoView = vi.spyOn(Element.prototype, 'scrollIntoView');
  await press('mode.Comfort.settings');
  expect(rows()).toEqual(expected);
  expect(scrollIntoView.mock.contexts.at(-1)).toBe(find('preset.medium')!.closest('section')!.parentElement);
  await press('mode.Comfort.settings');
  expect([rows(), newParams()]).toEqual([[], []]);
  await press('mode.Schedule.settings');
  await press('programme.schedule');
  expect(find('schedule.brush.2')!.textContent).toBe(name);
});

test('a setpoint is changed for the mode whose settings are open, even if another one is active', async () => {
  const { newParams } = await open(room, defaultCircuitSettings(room));
  await press('mode.Economy.settings');
  await press('preset.value');
  await type([...document.querySelectorAll<HTMLInputElement>('input[inputmode]')].at(-1)!, '17.5');
  await press('editor.done');
  expect(newParams()).toEqual([{ conf_econom: { value: 17.5 } }]);
});

test('PID coefficients are shown and edited with their decimals', async () => {
  const conf_comfort = { value: 21, aim_stuff: 1, setpoint_type: 0, tune: 1, pid_set: true };
  const { newParams } = await open(mixing, {
    ...defaultCircuitSettings(mixing),
    conf_comfort,
    conf_pid: { xp: 12.5, td: 1.5 },
  });
  await press('mode.Comfort.settings');
  const shown = (name: string) => texts(`[data-testid="programme.conf_pid.${name}"] ~ *`).join();
  expect([shown('xp'), shown('td')]).toEqual([expect.stringContaining('12.5'), expect.stringContaining('1.5')]);
  await press('programme.conf_pid.xp');
  await type([...document.querySelectorAll<HTMLInputElement>('input[inputmode]')].at(-1)!, '7.25');
  await press('editor.done');
  expect(newParams()).toEqual([{ conf_pid: { xp: 7.25 } }]);
});

test('a controller that only heats on request offers no presets', async () => {
  const auto_mode_conf = { control_mode: 1 };
  await open(mixing, { ...defaultCircuitSettings(mixing), auto_mode_conf }, flint);
  const modes = [...document.querySelectorAll<HTMLElement>('[data-testid^="mode."]')].map(
    ({ dataset }) => dataset.testid,
  );
  expect(modes).toEqual(['mode.OnRequest', 'mode.Schedule', 'mode.Schedule.settings', 'mode.Summer', 'mode.Disabled']);
});

test('while its controller is offline, a programme keeps its mode and says why', async () => {
  const { newParams, noticeTitles } = await open(mixing, defaultCircuitSettings(mixing), {
    system_connection_status: 0,
  });
  await press('mode.Economy');
  expect([newParams(), noticeTitles, isPressed('Comfort')]).toEqual([
    [],
    ['The system of this object is offline'],
    true,
  ]);
});

async function openTile(kind: number, config: JsonMap, more?: JsonMap) {
  const { navigator, holder, ...window } = await open(kind, config, more);
  await step(() => void showRecord(navigator, holder.record, ProgrammeTile));
  await expect.poll(() => find('programme.own')).toBeDefined();
  vi.useFakeTimers();
  return { ...window, holder, valueText: () => find('programme.own')!.textContent };
}

test('the tile of a circuit changes the temperature relative to that of its mode', async () => {
  const comfort = { conf_comfort: { value: 21, aim_stuff: 1 }, set_relative: 0.5 };
  const circuit = { ...defaultCircuitSettings(mixing), boil_device: linkTo(7), ...comfort };
  const { newParams, valueText, holder } = await openTile(mixing, circuit);
  expect(valueText()).toBe('21.5');
  await press('programme.up');
  expect([valueText(), newParams()]).toEqual(['22.0', []]);
  await pass(700);
  expect(newParams()).toEqual([{ set_relative: 1 }]);
  await press('programme.up');
  await press('mode.Economy');
  expect(newParams()).toEqual([{ set_relative: 1.5 }, { set_relative: 0 }, { mode: 1 }]);
  // A pending step is dropped if the mode is changed elsewhere.
  await press('programme.up');
  await step(() => holder.setValue('config.mode', 3));
  await pass(700);
  expect(newParams()).toEqual([]);
  await press('mode.Summer');
  expect(valueText()).toBe('--');
});

test('the first step on the tile of a room switches it to a temperature of its own', async () => {
  const { newParams, valueText } = await openTile(room, { ...defaultCircuitSettings(room), boil_device: linkTo(7) });
  await press('programme.up');
  await press('programme.up');
  expect([valueText(), newParams()]).toEqual(['21.0', [{ set_relative: 0 }, { mode: 4 }]]);
  expect(find('programme.own')!.getAttribute('aria-pressed')).toBe('true');
  await pass(700);
  expect(newParams()).toEqual([{ conf_temporary: { value: 21 } }]);
});

test('the tiles of other programmes show the manual mode, and reset lasting alarms', async () => {
  const { home, newRequests, navigator, noticeTitles } = await openWindow((home) => {
    home.put(id, schedule, 'Programme', 3012, { config: { flags: { active: false } } });
    home.put(9, 32771, 'Leaks', 3012, { config: { flags: { active: true }, pau_alarm_delay: 65535 } });
    return id;
  });
  const show = (id: number) => {
    const record = parseObjectRecord({ ...home.get(id), system_connection_status: null });
    return step(() => void showRecord(navigator, record, ProgrammeTile));
  };
  await show(id);
  await expect.poll(() => texts('p').join()).toContain('Manual mode');
  await show(9);
  await expect.poll(() => find('programme.resetAlarms')).toBeDefined();
  newRequests();
  await press('programme.resetAlarms');
  expect([newRequests().map(({ path }) => path), noticeTitles]).toEqual([
    ['/api/task/reaction_on_sensors_reset_alarm'],
    ['Command sent'],
  ]);
});

test('a changed week is sent as a whole, an unchanged one not at all', async () => {
  const { app, newParams } = await open(schedule, { flags: { active: true }, pau_shedl_time: [1, 1] });
  const requestOrientation = vi.fn();
  Object.assign(app, { platform: { requestOrientation } });
  const week = Array.from({ length: 336 }, (_, cell) => Number(cell < 2));
  await press('programme.schedule');
  await press('schedule.cell.64');
  await press('schedule.brush.0');
  await press('schedule.cell.64');
  await press('week.close');
  expect([newParams(), requestOrientation.mock.calls]).toEqual([[], [['landscape'], ['portrait']]]);
  await press('programme.schedule');
  const button = () => find('week.close')!.getAttribute('aria-label');
  expect(button()).toBe('Close');
  await press('schedule.cell.64');
  expect(button()).toBe('Save');
  await press('week.close');
  expect(newParams()).toEqual([{ pau_shedl_time: week.with(64, 1) }]);
});

test('hours that another phone changes meanwhile are kept', async () => {
  const { home, app, holder, newParams } = await open(schedule, { flags: { active: true }, pau_shedl_time: [1, 1] });
  Object.assign(app, { platform: { requestOrientation: vi.fn() } });
  const week = Array.from({ length: 336 }, (_, cell) => Number(cell < 2));
  await press('programme.schedule');
  await press('schedule.cell.64');
  home.set(id, 'config.pau_shedl_time', week.with(70, 1));
  await step(() => holder.reload());
  await press('week.close');
  expect(newParams()).toEqual([{ pau_shedl_time: week.with(64, 1).with(70, 1) }]);
});

test('going back from a changed week asks whether to save it', async () => {
  const { app, navigator, newParams } = await open(schedule, { flags: { active: true }, pau_shedl_time: [1, 1] });
  Object.assign(app, { platform: { requestOrientation: vi.fn() } });
  const back = () => step(() => navigator.back());
  await press('programme.schedule');
  await back();
  expect(find('week.close')).toBeUndefined();

  const week = Array.from({ length: 336 }, (_, cell) => Number(cell < 2));
  for (const [answer, sent] of [
    ['unsaved.drop', []],
    ['unsaved.save', [{ pau_shedl_time: week.with(64, 1) }]],
  ] as const) {
    await press('programme.schedule');
    await press('schedule.cell.64');
    await back();
    await back();
    expect([find(answer), !!find('week.close')]).toEqual([undefined, true]);
    await back();
    await press(answer);
    expect([find('week.close'), newParams()]).toEqual([undefined, sent]);
  }
});
