import { expect, test } from 'vitest';
import { canBind } from './template';

test.each([
  ['temperature', 1, [12, 18]],
  ['humidity', 2, [13]],
  ['current', 3, [15]],
  ['carbon monoxide', 4, [35]],
  ['alarms', 5, [3, 4, 5, 6, 7, 8, 9, 11]],
  ['contacts', 6, [10]],
  ['relays', 7, [20]],
])('a zone for %s accepts the devices that report it', (_, type, families) => {
  const taken = (kind: number) =>
    Array.from({ length: 64 }, (_, subtype) => subtype).filter((subtype) =>
      canBind({ type: (kind << 24) | (subtype << 12) | 1 }, { type }),
    );
  expect([taken(1), taken(2)]).toEqual([families, []]);
});
