import { observable, runInAction } from 'mobx';
import { expect, it, onTestFinished, vi } from 'vitest';
import { drawNavigator, press, step, type } from '../navigation/testStage';
import { DateTimeRow } from './DateTimeRow';
import { pickDateTime } from './pickDateTime';
import { pickDuration } from './pickDuration';
import type { TimeKind } from './timeText';

const wheel = (id: string) => document.querySelector(`[data-testid="picker.${id}"]`)!;
const minutes = () => wheel('m');
const key = (name: string) => new KeyboardEvent('keydown', { key: name, bubbles: true });

it('a new value moves the wheels until the user does, and is not returned as a change', async () => {
  const navigator = await drawNavigator();
  const seconds = observable.box(120);
  const question = {
    title: 'Delay',
    wheels: 'ms' as const,
    get seconds() {
      return seconds.get();
    },
  };
  const answers: (number | undefined)[] = [];
  const openWheels = () => step(() => pickDuration(navigator, question).then((answer) => answers.push(answer)));

  await openWheels();
  await step(() => runInAction(() => seconds.set(300)));
  expect(minutes().getAttribute('aria-valuetext')).toBe('05');
  await step(() => navigator.back());
  expect(answers).toEqual([undefined]);

  await openWheels();
  await step(() => minutes().dispatchEvent(key('ArrowUp')));
  await step(() => runInAction(() => seconds.set(240)));
  await step(() => navigator.back());
  await openWheels();
  await press('picker.save');
  expect(answers).toEqual([undefined, 360, undefined]);

  await openWheels();
  await step(() => minutes().dispatchEvent(key('ArrowUp')));
  await step(() => minutes().dispatchEvent(key('Escape')));
  expect(answers).toEqual([undefined, 360, undefined, undefined]);
});

it('a changed duration is what the wheels show, without hours that no wheel has shown', async () => {
  const navigator = await drawNavigator();
  const picked = pickDuration(navigator, { title: 'Delay', wheels: 'ms', seconds: 7325 });
  await step(() => undefined);
  await step(() => wheel('m').dispatchEvent(key('Home')));
  await step(() => wheel('s').dispatchEvent(key('Home')));
  await press('picker.save');
  expect(await picked).toBe(0);
});

it.each<[kind: TimeKind, minute: number]>([
  ['time', 0],
  ['clock', 1],
])('a stored midnight opens on the wheels of a %s at minute %d', async (kind, minute) => {
  const navigator = await drawNavigator();
  const midnight = { year: 1970, month: 1, day: 1, hour: 0, minute: 0, second: 0 };
  const answer = pickDateTime(navigator, { kind, value: midnight });
  await step(() => undefined);
  await press('picker.save');
  expect(await answer).toEqual({ ...midnight, minute });
});

it('a date can lie in another year', async () => {
  const navigator = await drawNavigator();
  const newYear = { year: 2026, month: 1, day: 1, hour: 0, minute: 0, second: 0 };
  const answer = pickDateTime(navigator, { kind: 'date', value: newYear, latest: newYear });
  await step(() => undefined);
  await step(() => wheel('year').dispatchEvent(key('ArrowDown')));
  await step(() => wheel('month').dispatchEvent(key('End')));
  await press('picker.save');
  expect(await answer).toEqual({ ...newYear, year: 2025, month: 12 });
});

it('a year can be typed, but not one beyond the latest', async () => {
  const navigator = await drawNavigator();
  const newYear = { year: 2026, month: 1, day: 1, hour: 0, minute: 0, second: 0 };
  const answer = pickDateTime(navigator, { kind: 'date', value: newYear, latest: newYear });
  await step(() => undefined);
  const field = wheel('year.field') as HTMLInputElement;
  for (const year of ['1999', '2031']) {
    await step(() => field.focus());
    await type(field, year);
    await step(() => field.blur());
  }
  expect(field.value).toBe('1999');
  await press('picker.save');
  expect(await answer).toEqual({ ...newYear, year: 1999 });
});

it('a clock that was only looked at is not set', async () => {
  const navigator = await drawNavigator({});
  const noon = { year: 2024, month: 3, day: 1, hour: 12, minute: 0, second: 40 };
  const set = vi.fn();
  const bound = { value: noon, isBusy: false, isEnabled: true, set };
  await step(() => void navigator.push(() => <DateTimeRow title="Clock" kind="clock" bound={bound} id="clock" />, {}));
  await press('clock');
  await press('picker.save');
  expect(set).not.toHaveBeenCalled();
  await press('clock');
  await step(() => wheel('minute').dispatchEvent(key('ArrowUp')));
  await press('picker.save');
  expect(set).toHaveBeenCalledWith({ ...noon, minute: 1, second: 0 });
});

it.each([
  [40, 40],
  [0, 1],
])('a clock can be set to the current time within the same minute: second %i is sent as %i', async (second, sent) => {
  const navigator = await drawNavigator({});
  const noon = { year: 2024, month: 3, day: 1, hour: 12, minute: 0, second: 5 };
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 2, 1, 12, 0, second) });
  onTestFinished(() => void vi.useRealTimers());
  const set = vi.fn();
  const bound = { value: noon, isBusy: false, isEnabled: true, set };
  await step(() => void navigator.push(() => <DateTimeRow title="Clock" kind="clock" bound={bound} id="clock" />, {}));
  await press('clock');
  const nowButton = [...document.querySelectorAll('button')].filter(({ textContent }) => textContent === 'Now').at(-1)!;
  await step(() => nowButton.click());
  await press('picker.save');
  expect(set).toHaveBeenCalledWith({ ...noon, second: sent });
});
