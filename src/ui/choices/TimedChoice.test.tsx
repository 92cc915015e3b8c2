import { observable, runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { bind } from '../../core/bound';
import { drawNavigator, step, type } from '../navigation/testStage';
import { TimedChoice } from './TimedChoice';

test('seconds that are half typed give way to a fixed choice', async () => {
  const seconds = observable.box(5);
  const bound = bind(
    () => seconds.get(),
    (value: number) => runInAction(() => seconds.set(value)),
  );
  const navigator = await drawNavigator({ foreground: { beforePause: () => () => {} } });
  const fixed = [{ value: 0, label: 'Turn on and hold' }];
  const Page = () => <TimedChoice bound={bound} fixed={fixed} label={() => 'For a time'} max={9999} />;
  await step(() => navigator.push(Page, {}));
  await type(document.querySelector('input')!, '30');
  await step(() => document.querySelector<HTMLElement>('[data-testid="option.0"]')!.click());
  await step(() => navigator.back());
  expect(seconds.get()).toBe(0);
});
