import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { conditionHolds, parseConditions } from './conditions';

const values: JsonMap = { one: 1, half: 0.5, zero: 0, yes: true, none: null, device: 7, text: 'a' };
const source = {
  valueAt: (path: string) => values[path],
  hasValue: (path: string) => path in values,
  typeOf: (id: number) => (id === 7 ? 0x1028003 : undefined),
};
const holds = (rule: JsonMap) => parseConditions(rule).every((condition) => conditionHolds(condition, source));

test.each<[JsonMap, boolean]>([
  [{}, true],
  [{ visibleWhen: 'none' }, true],
  [{ visibleWhen: 'missing' }, false],
  [{ visibleWhen: { path: 'one', equals: 1 } }, true],
  [{ visibleWhen: { path: 'yes', equals: 'true' } }, true],
  [{ visibleWhen: { path: 'missing', equals: 'undefined' } }, true],
  [{ visibleIf: [{ path: 'none', present: false }] }, false],
  [{ visibleIf: [{ path: 'missing', empty: true }] }, true],
  [{ visibleIf: [{ path: 'zero', empty: true }] }, true],
  [{ visibleIf: [{ path: 'half', set: true }] }, true],
  [{ visibleIf: [{ path: 'text', set: true }] }, false],
  [{ visibleIf: [{ path: 'one', in: ['1', '2'] }] }, true],
  [{ visibleIf: [{ path: 'one', notIn: ['1', '2'] }] }, false],
  [{ visibleIf: [{ path: 'one', in: '2' }] }, true],
  [{ visibleIf: [{ path: 'device', objectClass: [0x1028000] }] }, true],
  [{ visibleIf: [{ path: 'one', objectClass: [0x1028000] }] }, false],
  [{ visibleIf: [{ any: [] }] }, false],
  [{ visibleIf: [{ all: [] }, { path: 'one' }] }, true],
  [
    {
      visibleIf: [
        {
          any: [
            { path: 'zero', set: true },
            { path: 'one', set: true },
          ],
        },
      ],
    },
    true,
  ],
])('%j is %s', (rule, expected) => {
  expect(holds(rule)).toBe(expected);
});
