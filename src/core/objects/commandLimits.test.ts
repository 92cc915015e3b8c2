import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { commandBody, resultLimit } from './commandLimits';

test.each<[number, JsonMap, JsonMap]>([
  [5, {}, { command: 5 }],
  [15, { a: 1 }, { command: 15, payload: { a: 1 }, timeout: 60 }],
  [0, {}, { command: 0, timeout: 60 }],
])('command %i with %j', (code, payload, body) => {
  expect(commandBody(code, payload)).toEqual(body);
});

test.each([
  [0, 195],
  [31, 195],
  [14, 255],
  [5, 435],
  [undefined, 435],
])('the result of command %s may take %i s', (code, seconds) => {
  expect(resultLimit(code)).toBe(seconds * 1000);
});
