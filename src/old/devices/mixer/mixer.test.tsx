import { beforeAll, expect, test } from 'vitest';
import { mixerSettings } from '../../../../cloud/oldMixers';
import type { JsonMap } from '../../../core/json/json';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { press, texts, type } from '../../../ui/navigation/testStage';
import { openWindow } from '../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([
    import('../ObjectWindow'),
    import('../kinds/mixer'),
    import('../kinds/mixingUnit'),
    import('../../../ui/fields/pickNumber'),
  ]);
});

const id = 4301;
const programme = 4302;

async function open(kind: number, setpoint: number, more: JsonMap = {}) {
  const window = await openWindow((home) => {
    home.put(programme, 32778, 'Warm floor', 3012);
    home.put(id, kind, 'Mixer', 3012, { ...mixerSettings(setpoint), ...more });
    return id;
  });
  window.newRequests();
  return window;
}

test.each([
  ['a mixer', 8, 45.6, '46', { config_value: 47 }],
  ['a mixing unit', 160, 45.9, '45', { value: 46 }],
])('the setpoint of %s changes in whole degrees', async (_, kind, setpoint, shown, sent) => {
  const { newCommands } = await open(kind, setpoint);
  expect(texts('[data-testid="mixer.setpoint"] ~ *').join()).toContain(String(setpoint));
  await press('mixer.setpoint');
  expect(document.querySelector<HTMLInputElement>('input[inputmode]')!.value).toBe(shown);
  await press('editor.plus');
  await press('editor.done');
  expect(newCommands()).toEqual([[id, sent]]);
});

test('limits beyond the allowed range are shown as they are, and kept', async () => {
  const { newCommands } = await open(8, 45, { 'config.min': 20, 'config.max': 95 });
  expect(texts('[data-testid="device.limits"] ~ *').join()).toContain('95');
  await press('device.limits');
  await press('nav.back');
  expect(newCommands()).toEqual([]);
});

test('a coefficient has two decimals', async () => {
  const { newCommands } = await open(8, 45, { 'config.pid.td': 1.5 });
  await press('mixer.td');
  const field = document.querySelector<HTMLInputElement>('input[inputmode]')!;
  expect(field.value).toBe('1.50');
  await type(field, '2.25');
  await press('editor.done');
  expect(newCommands()).toEqual([[id, { pid: { td: 2.25 } }]]);
});

test.each([
  ['xp', 101],
  ['ti', 15.01],
  ['td', 2.5],
])('a press on plus changes %s to %f', async (name, changed) => {
  const { newCommands } = await open(8, 45, { 'config.pid': { xp: 100, ti: 15, td: 1.5 } });
  await press(`mixer.${name}`);
  await press('editor.plus');
  await press('editor.done');
  expect(newCommands()).toEqual([[id, { pid: { [name]: changed } }]]);
});

test('a programme that controls a mixer is named, and keeps its setpoint', async () => {
  const { newCommands } = await open(8, 45, { 'lk.control_locked': true, 'lk.under_control': { id: programme } });
  await press('mixer.setpoint');
  await press('mixer.regulation');
  expect([document.querySelector('[data-testid="editor.done"]'), newCommands()]).toEqual([null, []]);
  await press('object.programme');
  await expect.poll(() => texts('h1')).toContain('Warm floor');
});

test('the coefficients return to the factory settings only after a confirmation', async () => {
  const { newCommands } = await open(8, 45);
  await press('mixer.factoryPid');
  await press('Cancel');
  expect(newCommands()).toEqual([]);
  await press('mixer.factoryPid');
  await press('Set');
  expect(newCommands()).toEqual([[id, { config_pid: 'default' }]]);
});
