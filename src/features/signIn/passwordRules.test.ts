import { expect, test } from 'vitest';
import { watchedPassword } from './passwordRules';

const edit = (text: string) => ({ text, start: text.length, end: text.length });

test.each([
  ['house-1', 'house-1~', 'house-1~', true],
  ['house-1', 'house-1é', 'house-1', false],
  ['house-1', 'house-1 ', 'house-1', false],
  ['x'.repeat(25), 'x'.repeat(26), 'x'.repeat(26), false],
])('a password of "%s" that becomes "%s" is "%s", which is fine: %s', (before, after, kept, isFine) => {
  const told: boolean[] = [];
  const filter = watchedPassword((isIt) => told.push(isIt));
  expect([filter(edit(before), edit(after)).text, told]).toEqual([kept, [isFine]]);
});
