import { observable, runInAction } from 'mobx';
import { expect, it } from 'vitest';
import { drawNavigator, press, step } from '../navigation/testStage';
import { pickDuration } from './pickDuration';

const minutes = () => document.querySelector('[data-testid="picker.m"]')!;

it('news move the wheels until the user does, and are no change of the user', async () => {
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
  const ask = () => step(() => pickDuration(navigator, question).then((answer) => answers.push(answer)));

  await ask();
  await step(() => runInAction(() => seconds.set(300)));
  expect(minutes().getAttribute('aria-valuetext')).toBe('05');
  await step(() => navigator.back());
  expect(answers).toEqual([undefined]);

  await ask();
  const key = new KeyboardEvent('keydown', { key: 'ArrowUp', bubbles: true });
  await step(() => minutes().dispatchEvent(key));
  await step(() => runInAction(() => seconds.set(240)));
  await step(() => navigator.back());
  await ask();
  await press('picker.save');
  expect(answers).toEqual([undefined, 360, 240]);
});
