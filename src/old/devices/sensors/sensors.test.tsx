import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { JsonMap } from '../../../core/json/json';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { press, step, texts, type } from '../../../ui/navigation/testStage';
import { choose, openWindow } from '../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  const pages = [
    import('../kinds/climateSensor'),
    import('../kinds/discreteSensor'),
    import('../kinds/measuringBlock'),
  ];
  await Promise.all([import('../ObjectWindow'), import('../../../ui/choices/OptionSheet'), ...pages]);
});
afterEach(() => {
  vi.useRealTimers();
});

const sensor = 4001;

const openSensor = async (kind: number, more: JsonMap) => {
  const { cloud, home, newRequests, holder, noticeTitles } = await openWindow((home) => {
    home.put(sensor, kind, 'Sensor', 3012, more);
    return sensor;
  });
  newRequests();
  /** The parameters of the requests since the last call. */
  const newParams = () =>
    newRequests().map(({ params }) => {
      const { token, id_object: id, ...values } = params;
      expect([typeof token, id]).toEqual(['string', sensor]);
      return values;
    });
  return { cloud, home, newParams, holder, noticeTitles };
};

const field = (id: string) => document.querySelector<HTMLInputElement>(`[data-testid="${id}"]`)!;
const has = (id: string) => field(id) !== null;

test.each([
  [1889, { 'config.pm_min': 5, 'config.pm_max': 30 }],
  // A scaled input that has no limits yet
  [1893, { 'info.type.system_type': 1001, 'config.remap': { linear_min: 0, linear_max: 100 } }],
])('limits are sent one by one, the lower first (%i)', async (kind, stored) => {
  const { newParams, holder } = await openSensor(kind, stored);
  await press('device.limits');
  const [low, high] = document.querySelectorAll<HTMLInputElement>('input[inputmode]');
  await type(low!, '18');
  await type(high!, '25');
  expect(newParams()).toEqual([]);
  await press('nav.back');
  expect(newParams()).toEqual([{ pm_min: 18 }, { pm_max: 25 }]);
  expect([holder.valueAt('config.pm_min'), holder.valueAt('config.pm_max')]).toEqual([18, 25]);
});

test('limits that contradict each other keep their page open, but only once', async () => {
  const { newParams } = await openSensor(1889, { 'config.pm_min': 5, 'config.pm_max': 30 });
  await press('device.limits');
  const high = document.querySelectorAll<HTMLInputElement>('input[inputmode]')[1]!;
  await type(high, '3');
  await press('nav.back');
  expect(high.getAttribute('aria-invalid')).toBe('true');
  await press('nav.back');
  expect([texts('h2').includes('General settings'), newParams()]).toEqual([true, []]);
});

test("a state's new name is sent with the latest name of the other one, even if the page closes at once", async () => {
  const { cloud, home, newParams, holder } = await openSensor(1441, {
    'config.state_name': ['A &amp; a', 'B &amp; b'],
  });
  expect([field('device.state.0').value, field('device.state.1').value]).toEqual(['A & a', 'B & b']);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await step(() => field('device.state.1').focus());
  await type(field('device.state.1'), 'C');
  await press('nav.back');
  vi.advanceTimersByTime(4900);
  expect([holder.valueAt('config.state_name'), newParams()]).toEqual([['A &amp; a', 'C'], []]);
  home.set(sensor, 'config.state_name', ['D &amp; d', 'B &amp; b']);
  vi.advanceTimersByTime(100);
  vi.useRealTimers();
  const sentNames = () => cloud.calls.flatMap(({ params: { state_name: names } }) => (names ? [names] : []));
  await expect.poll(sentNames).toEqual([['D & d', 'C']]);
});

test('both states can be renamed one after the other, even if a stale copy arrives in between', async () => {
  const { newParams, holder } = await openSensor(1441, { 'config.state_name': ['A', 'B'] });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  for (const [at, name] of ['C', 'D'].entries()) {
    await step(() => field(`device.state.${at}`).focus());
    await type(field(`device.state.${at}`), name);
  }
  await step(() => field('device.state.1').blur());
  await step(() => holder.reload());
  expect(holder.valueAt('config.state_name')).toEqual(['C', 'D']);
  vi.advanceTimersByTime(5000);
  vi.useRealTimers();
  await expect.poll(newParams).toEqual([{ state_name: ['C', 'D'] }]);
});

test('each state has its title, its name and its colour', async () => {
  const names = { 'config.state_name': ['alarm', 'normal'] };
  for (const [kind, more, shown] of [
    [1441, names, ['Normal state: normal', 'Alarm state: alarm']],
    [1441, {}, ['Normal state: No', 'Alarm state: Yes']],
    [738, names, ['Power on: normal', 'Power off: alarm']],
    [738, {}, ['Power on: Yes', 'Power off: No']],
    [417, names, ['Closed: normal cnx', 'Open: alarm brk']],
    [417, { ...names, 'info.type.base': 84 }, ['Open: normal cnx', 'Closed: alarm brk']],
  ] as const) {
    await openSensor(kind, more);
    const states = [...document.querySelectorAll('section')].flatMap((section) => {
      const input = section.querySelector('input[data-testid^="device.state."]') as HTMLInputElement | null;
      const colour = section.querySelector<HTMLElement>('[data-testid^="device.colour."]')?.dataset.testid;
      const [title] = section.querySelectorAll('h2');
      return input ? [`${title!.textContent}: ${input.value} ${colour?.split('.').at(-1) ?? ''}`.trim()] : [];
    });
    expect(states).toEqual(shown);
    document.body.replaceChildren();
  }
});

test('the colours of both states are sent together, with the latest one of the other state', async () => {
  for (const [kind, more, sent, path, ending] of [
    [417, {}, { state_color: { brk: '#2196f3', cnx: '#4caf50' } }, 'lk_settings.state_color', ''],
    [
      1893,
      { 'info.type.system_type': 3001 },
      { sensor_brk_cnx_colors: { cnx_na_rgb: '#4caf50', brk_na_rgb: '#2196f3' } },
      'config.colors',
      'FF',
    ],
  ] as const) {
    const { home, newParams, holder } = await openSensor(kind, more);
    await press('device.colour.brk');
    const blue = [...document.querySelectorAll<HTMLElement>('[role=option], [role=radio], input[type=radio]')];
    await step(() => blue[7]!.click());
    home.set(sensor, `${path}.cnx`, `#4caf50${ending}`);
    await press('picker.save');
    expect(holder.valueAt(`${path}.brk`)).toBe(`#2196f3${ending}`);
    await expect.poll(newParams).toEqual([sent]);
    document.body.replaceChildren();
  }
});

test('the settings of an input depend on the connected sensor', async () => {
  const types = [
    { name: 'Thermocouple', config_type: 4, system_type: 2006 },
    { name: 'Current', config_type: 1, system_type: 1001 },
    { name: 'Current', config_type: 2, system_type: 1003 },
    'nonsense',
  ];
  const { newParams, holder } = await openSensor(1893, {
    'info.type': { system_type: 2006, config_type: 4 },
    'info.channel_index': 2,
    'lk.config_types_list': types,
  });
  expect([has('device.coldSide.value'), has('device.unit')]).toEqual([true, false]);
  await press('device.coldSide.channel');
  await expect.poll(() => texts('[role=option]')).toHaveLength(8);
  await press('picker.cancel');
  await choose('device.coldSide.channel', 'Channel 3');
  expect([newParams(), has('device.coldSide.value')]).toEqual([
    [{ sensor_cold_side_conf: { channel_num: '3' } }],
    false,
  ]);

  await choose('device.type', 'Current');
  expect(newParams()).toEqual([{ sensor_config_type: 1 }]);
  expect([has('device.coldSide.channel'), has('device.unit')]).toEqual([false, true]);
  expect([holder.valueAt('config.pm_min'), holder.valueAt('config.pm_max')]).toEqual([4, 20]);
});
