import { beforeAll, expect, test } from 'vitest';
import { linkTo } from '../../../../cloud/oldHome';
import { showRecord } from '../../../controls/old/showRecord';
import type { JsonMap } from '../../../core/json/json';
import { deepCopyJson } from '../../../core/json/write';
import { parseObjectRecord } from '../../../core/model/old/records/parse';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { press, step, texts, type } from '../../../ui/navigation/testStage';
import { openWindow } from '../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([
    import('../ObjectWindow'),
    import('../kinds/modbusThermostat'),
    import('../../../ui/choices/OptionSheet'),
  ]);
});

const [air, floor, programme, circuit] = [4401, 4402, 4403, 4404];

async function open({ opened = air, next = 2, alone = {} as JsonMap } = {}) {
  const window = await openWindow((home) => {
    home.put(programme, 32776, 'Boiler room', 3012);
    home.put(circuit, 32780, 'Radiators', programme);
    const more = { 'config.pm_min': 15, 'config.pm_max': 25 };
    home.put(air, 1892, 'Air', 3012, { ...more, local_id: 71, 'info.channel_index': 1, 'config.sa_mode': alone });
    home.put(floor, 1892, 'Floor', 3012, { ...more, local_id: 72, 'info.channel_index': next });
    home.set(air, 'config.second_prog_therm', linkTo(circuit));
    return opened;
  });
  window.newRequests();
  return window;
}

const sensors = () => texts('h2').filter((title) => title?.endsWith('sensor'));

test.each([
  ['as another phone has just set it', 28, 28],
  ['as the page shows it where the new one would cross', 16, 25],
])('a limit of the floor is sent to its own channel, with the other limit %s', async (_name, set, out) => {
  const { home, holder, newCommands } = await open();
  expect(sensors()).toEqual(['Air sensor', 'Floor sensor']);
  const limits = [...document.querySelectorAll<HTMLElement>('[data-testid="device.limits"]')];
  await step(() => limits[1]!.click());
  await type(document.querySelector('input[inputmode]')!, '18');
  // Meanwhile another phone changes the other limit.
  home.set(floor, 'config.pm_max', set);
  await step(() => holder.reload());
  await press('nav.back');
  expect(newCommands()).toEqual([
    [floor, { pm_min: 18 }],
    [floor, { pm_max: out }],
  ]);
});

test('whichever channel is opened, the page is that of the whole thermostat', async () => {
  const { newCommands } = await open({ opened: floor });
  expect(sensors()).toEqual(['Air sensor', 'Floor sensor']);
  await press('thermostat.screenOff');
  expect(newCommands()).toEqual([[air, { display: { auto: true } }]]);
});

test("a thermostat that only measures the air doesn't mistake the next thermostat for its floor", async () => {
  await open({ next: 1 });
  expect(sensors()).toEqual(['Air sensor']);
});

test('a thermostat can be assigned to a circuit of a programme, or to none', async () => {
  const { newCommands } = await open();
  const shown = (row: string) => texts(`[data-testid="thermostat.${row}"] ~ *`).join();
  expect(shown('second_prog_therm')).toContain('Radiators');
  for (const [slot, option] of [
    ['second_prog_therm', 'Use none'],
    ['prog_therm', 'Radiators'],
  ] as const) {
    await press(`thermostat.${slot}`);
    await expect.poll(() => document.querySelector(`[data-testid="object.${programme}"]`)).not.toBeNull();
    await press(`object.${programme}`);
    await expect.poll(() => document.querySelector('[role=option]')).not.toBeNull();
    const first = document.querySelector<HTMLElement>('[role=option]')!;
    expect(first.textContent).toContain(option);
    await step(() => first.click());
  }
  expect(newCommands()).toEqual([
    [air, { second_prog_therm_id: -1 }],
    [air, { prog_therm_id: circuit }],
  ]);
  expect(shown('prog_therm')).toContain('Radiators');
});

test.each<[row: string, most: JsonMap]>([
  ['screenTime', { display: { delay: 30 } }],
  ['brightness', { display: { brightness: 100 } }],
  ['period', { sa_mode: { timings: { period: 60 } } }],
  ['emergencyTime', { sa_mode: { timings: { on: 20 } } }],
  ['floorLimit', { sa_mode: { floor_temp_limit: 40 } }],
])('with a period of 20 minutes, the maximum of %s is %j', async (row, most) => {
  const { newCommands } = await open({ alone: { type: 2, timings: { period: 20, on: 5 } } });
  await press(`thermostat.${row}`);
  await type(document.querySelector('input[inputmode]')!, '999');
  await press('editor.done');
  expect(newCommands()).toEqual([[air, most]]);
});

const [otherAir, otherFloor] = [4411, 4412];

/** Adds another thermostat, which the app doesn't know yet. */
async function addAnother() {
  const { home, navigator, newRequests, ...others } = await open();
  await press('nav.back');
  await expect.poll(() => navigator.entries).toEqual([]);
  home.put(otherAir, 1892, 'Air', 3012, { local_id: 81, 'info.channel_index': 1 });
  home.put(otherFloor, 1892, 'Floor', 3012, { local_id: 82, 'info.channel_index': 2 });
  const listed = home.get(otherFloor)!;
  const showFloor = () => step(() => void showRecord(navigator, parseObjectRecord(listed)));
  const charts = () => newRequests().flatMap(({ params }) => (params.charts as JsonMap[] | undefined) ?? []);
  return { ...others, listed, showFloor, charts };
}

test('the page of a listed floor channel waits for the air channel, whose history and settings it shows', async () => {
  const { listed, showFloor, charts, holderAt } = await addAnother();
  holderAt(otherFloor).applySnapshot(deepCopyJson(listed));
  await showFloor();
  await expect.poll(sensors).toEqual(['Air sensor', 'Floor sensor']);
  await press('history.show');
  await expect.poll(charts).toEqual([{ object_id: otherAir }, { object_id: otherFloor }]);
});

test('a history that was shown without the air channel starts anew once that has loaded', async () => {
  const { cloud, showFloor, charts, holderAt } = await addAnother();
  cloud.fail('objects/get_object_by_local_id', 'drop');
  await showFloor();
  await expect.poll(sensors).toEqual(['Floor sensor']);
  await press('history.show');
  await expect.poll(charts).toEqual([{ object_id: otherFloor }]);
  await step(() => holderAt(otherFloor).reload());
  await press('history.show');
  await expect.poll(charts).toEqual([{ object_id: otherAir }, { object_id: otherFloor }]);
});

test('the settings of the whole thermostat appear once the air channel has loaded', async () => {
  const { cloud, showFloor, newCommands, holderAt } = await addAnother();
  cloud.fail('objects/get_object_by_local_id', 'drop');
  await showFloor();
  await expect.poll(sensors).toEqual(['Floor sensor']);
  const own = '[data-testid^="thermostat."], [data-testid="device.journal"], [data-testid="device.favorite"]';
  expect(document.querySelector(own)).toBeNull();
  await step(() => holderAt(otherFloor).reload());
  await press('thermostat.screenOff');
  await press('device.journal');
  expect(newCommands()).toEqual([
    [otherAir, { display: { auto: true } }],
    [otherAir, { flags: { journal: 1 } }],
  ]);
});

test('a known air channel is shown at once, even if its next copy never arrives', async () => {
  const { cloud, home, navigator } = await open({ next: 1 });
  await press('nav.back');
  await expect.poll(() => navigator.entries).toEqual([]);
  cloud.fail('objects/get_object', 'hang');
  await step(() => void showRecord(navigator, parseObjectRecord(home.get(air)!)));
  await expect.poll(sensors, { timeout: 1000 }).toEqual(['Air sensor']);
});
