import { expect, test } from 'vitest';
import { type ListState, nextOrder, readState, readStatuses, writeState } from './listState';

test('an address sets the initial state of a list', () => {
  const address = (query: string) => Object.fromEntries(new URLSearchParams(query));
  const plain = { isFlat: false, mark: undefined, search: '', order: undefined };
  expect(readState({}, false)).toEqual(plain);
  expect(readState(address('display_type=tiles&order_by=age&order=desc'), true)).toEqual({ ...plain, isFlat: true });
  expect(readState(address('display_type=hierarchy&hidden&favorite=0&text=boiler'), true)).toEqual({
    ...plain,
    mark: 'favorite',
    search: 'boiler',
  });
  expect(readState(address('display_type=flat&order_by=connection&order=desc'), false)).toEqual({
    ...plain,
    isFlat: true,
    order: { by: 'connection', isDescending: true },
  });
  expect(readStatuses(address('state_statuses=8, 15,,x,Infinity,0'))).toEqual(['8', '15', '0']);
});

test.each<ListState>([
  { isFlat: false, mark: undefined, search: '', order: undefined },
  { isFlat: true, mark: 'hidden', search: 'a&b=ü', order: { by: 'name', isDescending: true } },
])('the state of a list can be restored from its address', (state) => {
  for (const isUsuallyFlat of [false, true]) expect(readState(writeState(state), isUsuallyFlat)).toEqual(state);
});

test('choosing a sort key again reverses the order', () => {
  const byName = nextOrder(undefined, 'name');
  const back = nextOrder(byName, 'name');
  expect([byName?.isDescending, back?.isDescending, nextOrder(back, 'name')?.isDescending]).toEqual([
    false,
    true,
    false,
  ]);
  expect(nextOrder(back, 'connection')).toEqual({ by: 'connection', isDescending: false });
  expect(nextOrder(back)).toBeUndefined();
});
