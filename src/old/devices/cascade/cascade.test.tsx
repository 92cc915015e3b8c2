import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { defaultCircuitSettings } from '../../../../cloud/oldCircuitSettings';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { press, step, texts } from '../../../ui/navigation/testStage';
import { isOn, openWindow } from '../testWindow';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([import('../ObjectWindow'), import('../kinds/heating'), import('./CascadePage')]);
});

const programme = 4500;
const [first, second, third, pump] = [4501, 4502, 4503, 4504];

/** Opens a cascade that lists the second boiler before the first, with an unknown one in between. */
async function open(list = [second, 99, first]) {
  const window = await openWindow((home) => {
    const config = { ...defaultCircuitSettings(32776), wrapper_global_control_state: {}, boiler_cascade: { list } };
    home.put(programme, 32776, 'Boiler room', 3012, { system_info_dev: 0x70, config });
    for (const id of [first, second, third])
      home.put(id, 32777, `Boiler ${id}`, programme, { 'config.in_rotation': true });
    home.put(pump, 32780, 'Radiators', programme);
    return programme;
  });
  await press('cascade.settings');
  await expect.poll(listedIds).toEqual(list.filter((id) => id !== 99));
  window.newRequests();
  return window;
}

const listedIds = () =>
  [...document.querySelectorAll<HTMLElement>('[data-testid^="grip."]')].map((grip) =>
    Number(grip.dataset.testid!.slice(5)),
  );
const moveUp = (id: number) =>
  step(() =>
    document
      .querySelector(`[data-testid="grip.${id}"]`)!
      .dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowUp', bubbles: true })),
  );
const entry = (id: number, rotation = true) => ({ object_id: id, rotation });
const arranged = (...list: object[]) => [[programme, { cascade_params: { list } }]];

test('a boiler that is moved keeps its place, unless the cloud refuses', async () => {
  const { newCommands, cloud, noticeTitles } = await open();
  await moveUp(first);
  expect([listedIds(), newCommands()]).toEqual([[first, second], arranged(entry(first), entry(second))]);
  cloud.fail('task/set_prog_therm', { error: 5000010034 });
  await expect.poll(() => document.querySelector('[inert] [data-testid^="grip."]')).toBeNull();
  await moveUp(second);
  await expect.poll(() => noticeTitles).toHaveLength(1);
  expect([listedIds(), document.querySelector('[inert] [data-testid^="grip."]')]).toEqual([[first, second], null]);
});

test('a boiler that leaves the rotation becomes the last, and the first when it is back', async () => {
  const { newCommands, cloud, noticeTitles } = await open();
  await press(`cascade.${second}.rotation`);
  expect([listedIds(), isOn(`cascade.${second}.rotation`)]).toEqual([[first, second], false]);
  await press(`cascade.${second}.rotation`);
  expect([listedIds(), isOn(`cascade.${second}.rotation`)]).toEqual([[second, first], true]);
  expect(newCommands()).toEqual([
    ...arranged(entry(first), entry(second, false)),
    ...arranged(entry(second), entry(first)),
  ]);
  cloud.fail('task/set_prog_therm', { error: 5000010034 });
  await press(`cascade.${second}.rotation`);
  await expect.poll(() => noticeTitles).toHaveLength(1);
  expect([listedIds(), isOn(`cascade.${second}.rotation`)]).toEqual([[second, first], true]);
});

test('a boiler stays out of the rotation while the controller has not reported it yet', async () => {
  const { newCommands, home, holder } = await open();
  await press(`cascade.${second}.rotation`);
  await expect.poll(() => document.querySelector('[inert] [data-testid^="grip."]')).toBeNull();
  newCommands();
  home.set(second, 'config.in_rotation', true);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 15_000 });
  onTestFinished(() => void vi.useRealTimers());
  await step(() => holder.reload());
  expect(isOn(`cascade.${second}.rotation`)).toBe(false);
  await moveUp(second);
  expect(newCommands()).toEqual(arranged(entry(second, false), entry(first)));
});

test("only boilers outside the cascade can be added, and the others return to the programme's order", async () => {
  const { newCommands } = await open();
  await press('cascade.add');
  expect(texts('input[type=checkbox]')).toHaveLength(1);
  await press(`object.${third}`);
  await press('cascade.save');
  expect(newCommands()).toEqual(arranged(entry(first), entry(second), entry(third)));
});
