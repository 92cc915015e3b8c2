/*
 * Opens the list against a test home and changes that home step by step. Timers are fake, so the
 * test lets time pass with settle before it compares anything; without that the list would not
 * have taken up the change yet.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { failureCode, notFound } from '../../../../core/api/errors';
import { newDevice, startLists } from '../../../../core/lists/testLists';
import { settle } from '../../../../core/realtime/testStreams';
import { SchemeList } from './schemeList';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a scheme lists the controller with all its objects, and keeps them up to date', async () => {
  const { home, live } = startLists('v4');
  const house = 412;
  // The expected ids come from the home itself: the controller, and the objects whose system_id
  // names it.
  const idsInHome = () =>
    [...home.objects.values()]
      .filter(({ id, system_id: system }) => id === house || system === house)
      .map(({ id }) => id)
      .toSorted();
  const list = new SchemeList(live.session(), house);
  list.open();
  await settle(500);
  const ids = () => list.items.map(({ id }) => id).toSorted();
  expect([list.isLoaded, ids()]).toEqual([true, idsInHome()]);

  home.add(newDevice(9000));
  await settle(500);
  expect(ids()).toContain(9000);
  // The same instance must take the new name and stay in the list, since views hold on to it.
  const pump = list.items.find(({ id }) => id === 9000)!;
  home.set(9000, 'name', 'Well');
  await settle(500);
  expect([pump.name, list.items.includes(pump)]).toEqual(['Well', true]);
  home.remove(9000);
  await settle(500);
  expect(ids()).toEqual(idsInHome());
  list.close();

  // A list opened after the controller is removed must fail, not load as empty.
  home.remove(house);
  const lostList = new SchemeList(live.session(), house);
  lostList.open();
  await settle(500);
  expect(failureCode(lostList.failure)).toBe(notFound);
  lostList.close();
});
