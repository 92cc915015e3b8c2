import { afterEach, expect, test, vi } from 'vitest';
import { SampleHome } from '../../../../tests/showcase/sampleHome';
import { TileStage } from '../../../../tests/showcase/TileStage';
import type { JsonMap } from '../../../core/json/json';
import { setJsonAtPath } from '../../../core/json/write';
import { Notices } from '../../../core/notices';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { draw, press, step } from '../../../ui/navigation/testStage';
import { HeatingMode } from './HeatingMode';

afterEach(() => void vi.useRealTimers());

const refusal = 'Command is unavailable in the current device state';
const change = (path: string, value: number) => (object: CloudObject) =>
  object.patch([{ jsonpath: `$.${path}`, operation: 'update', value }]);

async function show() {
  const notices = new Notices();
  const home = new SampleHome(notices);
  const object = home.open(0x2007001, { id: 5 });
  setJsonAtPath(object.ownJson, ['dashboard', 'mode', 'global'], 2);
  await draw(
    <TileStage notices={notices}>
      <HeatingMode object={object} />
    </TileStage>,
  );
  vi.useFakeTimers();
  return { object, notices, payloads: () => home.commands.commands.map(({ payload }) => payload) };
}

test.each<[string, (object: CloudObject) => unknown, JsonMap[], string?]>([
  [
    'is sent, even to an offline device',
    change('state.status', 0),
    [{ settings: { standard: { setpoint: { value: 22 } } } }],
  ],
  [
    'is sent together with the next one, a second later',
    async () => {
      await step(() => vi.advanceTimersByTime(1000));
      await press('control.setpoint.increase');
    },
    [{ settings: { standard: { setpoint: { value: 23 } } } }],
  ],
  [
    'is sent before another mode that is tapped',
    () => press('control.working-mode.3'),
    [{ settings: { standard: { setpoint: { value: 22 } } } }, { mode: 3 }],
  ],
  ['is dropped when the mode changes elsewhere', change('dashboard.mode.global', 3), [], refusal],
])('a step of the temperature %s', async (_, happen, sent, notice) => {
  const { object, notices, payloads } = await show();
  await press('control.setpoint.increase');
  await step(() => happen(object));
  await step(() => vi.advanceTimersByTime(2000));
  expect(notices.current?.title).toBe(notice);
  expect(payloads()).toEqual(sent);
});

test('a step shows even while the field has the focus', async () => {
  await show();
  const field = document.querySelector('input')!;
  const before = Number(field.value);
  await step(() => field.focus());
  await press('control.setpoint.increase');
  expect(Number(field.value)).toBe(before + 1);
});

test('the temperature is locked from the tap on another mode until that mode is active', async () => {
  const { object, payloads } = await show();
  const isLocked = () => document.querySelector('[data-testid="control.setpoint.increase"]')!.matches(':disabled');
  expect(isLocked()).toBe(false);
  await press('control.working-mode.3');
  expect(isLocked()).toBe(true);
  await step(() => vi.advanceTimersByTime(1000));
  expect([payloads(), object.isPathPending('mode'), isLocked()]).toEqual([[{ mode: 3 }], true, true]);
  await step(() => vi.advanceTimersByTimeAsync(5000));
  expect([object.isPathPending('mode'), isLocked()]).toEqual([false, false]);
});
