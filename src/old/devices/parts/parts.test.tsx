import { beforeAll, expect, test } from 'vitest';
import type { JsonMap } from '../../../core/json/json';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { press, step, texts, type } from '../../../ui/navigation/testStage';
import { openWindow } from '../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([import('../ObjectWindow'), import('../kinds/climateSensor'), import('../kinds/discreteSensor')]);
});

const sensor = 4001;

const openSensor = (kind: number, more: JsonMap) =>
  openWindow((home) => {
    home.put(sensor, kind, 'Sensor', 3012, more);
    return sensor;
  });

test('the delay before an alarm is in seconds, but in minutes for power supply sensors', async () => {
  for (const [kind, shown, sent] of [
    [1441, '90 sec', 150],
    [738, '90 min', 91],
  ] as const) {
    const window = await openSensor(kind, { 'config.pm_delay_alarm': 90 });
    expect(texts('[data-testid="device.delay"] ~ *').join()).toContain(shown);
    window.newRequests();
    await press('device.delay');
    const minutes = document.querySelector('[data-testid="picker.m"]')!;
    await step(() => minutes.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowUp', bubbles: true })));
    await press('picker.save');
    expect(window.newRequests().map(({ params }) => params.pm_delay_alarm)).toEqual([sent]);
    document.body.replaceChildren();
  }
});

test("a correction is sent with one decimal, and hidden if the controller doesn't support it", async () => {
  const { newRequests } = await openSensor(1889, { system_info_dev: 0x40 });
  newRequests();
  await press('device.correction');
  await type(document.querySelector('input[inputmode]')!, '1.26');
  await press('nav.back');
  expect(newRequests().map(({ params }) => params.correction)).toEqual([1.3]);
  document.body.replaceChildren();

  await openSensor(1889, { system_info_dev: 0x31 });
  expect(document.querySelector('[data-testid="device.correction"]')).toBeNull();
});

test('a correction is sent when the app goes to the background, unless it is half typed', async () => {
  const { newRequests, lifecycle } = await openSensor(1889, { system_info_dev: 0x40, 'config.correction': 1 });
  newRequests();
  await press('device.correction');
  await press('editor.plus');
  expect(newRequests()).toEqual([]);
  await step(() => (lifecycle.isActive = false));
  expect(newRequests().map(({ params }) => params.correction)).toEqual([1.1]);
  await step(() => (lifecycle.isActive = true));
  await type(document.querySelector('input[inputmode]')!, '2');
  for (const isActive of [false, true]) await step(() => (lifecycle.isActive = isActive));
  expect(newRequests()).toEqual([]);
  await type(document.querySelector('input[inputmode]')!, '2.5');
  await press('nav.back');
  expect(newRequests().map(({ params }) => params.correction)).toEqual([2.5]);
});

test("a correction can be reset to 0 even if the sensor's scale begins higher", async () => {
  const { newRequests } = await openSensor(1893, {
    'info.type.system_type': 1001,
    'config.remap': { linear_min: 100, linear_max: 1000, units: 'l' },
    'config.correction': -12.5,
  });
  newRequests();
  await press('device.correction');
  await type(document.querySelector('input[inputmode]')!, '0');
  await press('nav.back');
  expect(newRequests().map(({ params }) => params.correction)).toEqual([0]);
});
