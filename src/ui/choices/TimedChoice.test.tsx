import { observable, runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { bind } from '../../core/bound';
import { drawNavigator, step, type } from '../navigation/testStage';
import { TimedChoice } from './TimedChoice';

test.each([
  ['that are half typed are replaced by a fixed choice', '30', ['option.0'], 0],
  ['above the maximum are refused', '10000', [], 5],
])('seconds %s', async (_name, typedText, chosenIds, savedSeconds) => {
  const seconds = observable.box(5);
  const bound = bind(
    () => seconds.get(),
    (value: number) => runInAction(() => seconds.set(value)),
  );
  const navigator = await drawNavigator({ foreground: { beforePause: () => () => {} } });
  const fixed = [{ value: 0, label: 'Turn on and hold' }];
  const Page = () => <TimedChoice bound={bound} fixedOptions={fixed} label={() => 'For a time'} max={9999} />;
  await step(() => navigator.push(Page, {}));
  const field = document.querySelector('input')!;
  await step(() => field.focus());
  await type(field, typedText);
  for (const id of chosenIds) await step(() => document.querySelector<HTMLElement>(`[data-testid="${id}"]`)!.click());
  await step(() => navigator.back());
  expect(seconds.get()).toBe(savedSeconds);
  expect(!!document.querySelector('[role="alert"]')).toBe(!chosenIds.length);
  await step(() => navigator.back());
  expect(navigator.entries).toHaveLength(0);
});
