import { expect, test, vi } from 'vitest';
import { holdToRepeat } from './holdToRepeat';
import { localBound } from './localBound';
import { highRules, lowRules, NumberDraft, type NumberRules } from './numberDraft';

function draft(value: number | undefined, rules: Partial<NumberRules> = {}) {
  return new NumberDraft(localBound(value) as never, { min: 0, max: 100, decimals: 1, ...rules });
}

/** Types a text and leaves the field. Returns its text, value and problem. */
function type(field: NumberDraft, text: string) {
  field.type(text);
  field.endTyping();
  return [field.text, field.bound.value, field.problem];
}

test('steps from the shown number, and stops or wraps at the ends', () => {
  const plain = draft(99.8);
  expect([plain.step(0.5), plain.text, plain.canStep(1)]).toEqual([false, '100.0', false]);
  const fine = draft(0.1, { decimals: 2 });
  fine.step(0.01);
  expect(fine.bound.value).toBe(0.11);

  const coarse = draft(20.5, { decimals: 0, max: 21 });
  expect([coarse.text, coarse.canStep(1)]).toEqual(['21', true]);
  coarse.step(1);
  expect(coarse.bound.value).toBe(21);

  const round = draft(100, { decimals: 0, wraps: true });
  round.step(1);
  expect(round.text).toBe('0');
  round.step(-1);
  expect(round.text).toBe('100');
  round.type('');
  expect([round.step(1), round.bound.value]).toEqual([false, 100]);
});

test('a lenient field takes the nearest allowed number, and refuses a text that is no number', () => {
  const field = draft(20);
  expect(type(field, '150')).toEqual(['100.0', 100, undefined]);
  expect(type(field, '21,5')).toEqual(['21.5', 21.5, undefined]);
  expect(type(field, '')).toEqual(['', 21.5, 'unreadable']);
  expect(type(draft(20, { isSilent: true }), '-')).toEqual(['20.0', 20, undefined]);
  expect(type(draft(undefined), '')).toEqual(['', undefined, undefined]);
  const empty = draft(undefined, { emptyValue: 0 });
  expect([empty.text, empty.bound.value, ...type(empty, '0')]).toEqual(['0.0', undefined, '0.0', 0, undefined]);
});

test('a strict field refuses a number outside the range each time it is left', () => {
  const field = draft(5, { min: -100, decimals: 0, isStrict: true });
  for (const [text, problem] of [
    ['', 'unreadable'],
    ['101', 'outside'],
  ] as const) {
    expect(type(field, text)).toEqual([text, 5, problem]);
    field.endTyping();
    expect(field.problem).toBe(problem);
  }
  expect(type(field, '12.6')).toEqual(['13', 13, undefined]);
  expect(type(field, '-100')).toEqual(['-100', -100, undefined]);
});

function pair(from: number, to: number, gap: number, rules: NumberRules) {
  const low: NumberDraft = new NumberDraft(
    localBound(from),
    lowRules(rules, gap, () => high),
  );
  const high: NumberDraft = new NumberDraft(
    localBound(to),
    highRules(rules, gap, () => low),
  );
  return { low, high };
}

test('limits keep their exact gap', () => {
  const { low, high } = pair(21.5, 50, 2.1, { min: 0, max: 100, decimals: 1, isStrict: true });
  expect(type(low, '48,5')).toEqual(['48.5', 21.5, 'outside']);
  expect(low.max).toBe(47.9);
  expect(type(low, '47.9')).toEqual(['47.9', 47.9, undefined]);
  type(low, '20.1');
  expect(type(high, '22.2')).toEqual(['22.2', 22.2, undefined]);
  high.drag(21);
  high.endDrag();
  expect(high.bound.value).toBe(22.2);
});

test('a refused limit is checked again once the other has changed, and dropped once a thumb is dragged', () => {
  const { low, high } = pair(20, 45, 1, { min: 0, max: 85, decimals: 0, isStrict: true });
  expect(type(low, '50')).toEqual(['50', 20, 'outside']);
  expect(type(high, '60')).toEqual(['60', 60, undefined]);
  expect([low.bound.value, low.problem]).toEqual([50, undefined]);

  type(low, '70');
  high.drag(65);
  high.endDrag();
  expect([low.text, low.problem, high.bound.value]).toEqual(['50', undefined, 65]);
});

test('a change from elsewhere replaces a refused limit, but not one that is being typed', () => {
  const { low, high } = pair(20, 45, 0, { min: 0, max: 100, decimals: 0 });
  type(low, '');
  high.type('6');
  low.bound.set(25);
  high.bound.set(50);
  low.dropRefusedTexts();
  expect([low.text, low.problem, high.text]).toEqual(['25', undefined, '6']);
});

test('a held button steps after a delay, then faster and faster, until no further step is possible', () => {
  vi.useFakeTimers();
  let total = 0;
  const step = vi.fn((times: number) => (total += times) < 500);
  const letGo = holdToRepeat(step);
  vi.advanceTimersByTime(499);
  expect(total).toBe(0);
  vi.advanceTimersByTime(1 + 7 * 250);
  expect(total).toBe(8);
  vi.advanceTimersByTime(16 * 250);
  expect(total).toBe(168);
  vi.runAllTimers();
  expect(total).toBe(568);

  const letGoAtOnce = holdToRepeat(() => true);
  expect([letGo(), letGoAtOnce(), vi.getTimerCount()]).toEqual([true, false, 0]);
  vi.useRealTimers();
});
