import { expect, test } from 'vitest';
import { drawNavigator, press, pressBeside, step, texts, type } from '../navigation/testStage';
import { decide } from './decide';
import type { Ask, Step } from './decision';

/** Starts a script of three questions; the second and third depend on the previous answer. */
async function startScript() {
  const navigator = await drawNavigator();
  const steps: Step<string>[] = [];
  const question = (ask: Ask, title: string) =>
    ask<string>({
      title,
      content(questionStep) {
        steps.push(questionStep);
        return ['a', 'b'].map((name) => (
          <button key={name} onClick={() => questionStep.answer(name)}>
            {name}
          </button>
        ));
      },
    });
  const script = async (ask: Ask) => {
    const first = await question(ask, 'First?');
    const second = await question(ask, `Second after ${first}?`);
    return `${first}${second}${await question(ask, `Third after ${second}?`)}`;
  };
  let result: Promise<string | undefined>;
  await step(() => (result = decide(navigator, script)));
  return { navigator, steps, result: result! };
}

test('going back asks the previous question again, and a new answer changes those after it', async () => {
  const { navigator, result } = await startScript();
  await press('a');
  await press('b');
  expect(texts('h2')).toEqual(['Third after b?']);
  await press('decision.back');
  expect(texts('h2')).toEqual(['Second after a?']);
  await step(() => navigator.back());
  expect(texts('h2')).toEqual(['First?']);
  await press('b');
  expect(texts('h2')).toEqual(['Second after b?']);
  await press('a');
  await press('a');
  expect(await result).toBe('baa');
  expect(texts('h2')).toEqual([]);
});

test('a request that a step has sent before "Back" can answer once the step is shown again', async () => {
  const { steps } = await startScript();
  await press('a');
  const slowStep = steps.at(-1)!;
  await press('decision.back');
  await step(() => slowStep.answer('b'));
  expect(texts('h2')).toEqual(['First?']);
  await press('a');
  await step(() => slowStep.answer('b'));
  expect(texts('h2')).toEqual(['Third after b?']);
});

test('a question stays open while a page covers it', async () => {
  const { navigator, result } = await startScript();
  await press('a');
  await step(() => void navigator.push(() => <h2>Above</h2>, {}));
  await step(() => navigator.back());
  expect(texts('h2')).toEqual(['Second after a?']);
  await press('b');
  await press('b');
  expect(await result).toBe('abb');
});

test('an earlier step can no longer answer, a tap outside changes nothing, and Escape ends the script', async () => {
  const { steps, result } = await startScript();
  const [first] = steps;
  await press('a');
  await pressBeside();
  await step(() => first!.answer('late'));
  await step(() => first!.cancel());
  expect(texts('h2')).toEqual(['Second after a?']);
  await step(() => dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' })));
  expect(await result).toBeUndefined();
  expect(texts('h2')).toEqual([]);
});

test.each([
  ['closes an untouched question', async () => {}, []],
  [
    'leaves a question open in which something was typed',
    () => type(document.querySelector('input')!, '12'),
    ['Name?'],
  ],
  ['leaves a question open in which a button was pressed', () => press('Red'), ['Name?']],
])('a tap outside the sheet %s', async (_, touch, remainingTitles) => {
  const navigator = await drawNavigator();
  const content = () => (
    <>
      <input />
      <button>Red</button>
    </>
  );
  await step(() => void decide(navigator, (ask) => ask({ title: 'Name?', content })));
  await touch();
  await pressBeside();
  expect(texts('h2')).toEqual(remainingTitles);
});

test('the focus moves to the next step', async () => {
  await startScript();
  document.querySelector<HTMLElement>('section button')!.focus();
  await press('a');
  expect(document.activeElement).toBe(document.querySelectorAll('section')[1]);
  expect(document.activeElement!.getAttribute('aria-label')).toBe('Second after a?');
});

test('a failure of the script closes the page and reaches the caller', async () => {
  const navigator = await drawNavigator();
  let result: Promise<unknown>;
  await step(() => {
    result = decide(navigator, async (ask) => {
      await ask({ title: 'Sure?', content: (own) => <button onClick={() => own.answer(true)}>Yes</button> });
      throw new Error('Refused');
    });
    result.catch(() => {});
  });
  await press('Yes');
  await expect(result!).rejects.toThrow('Refused');
  expect(texts('h2')).toEqual([]);
});
