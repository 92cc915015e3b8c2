import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../json/json';
import { startLists } from '../lists/testLists';
import { settle, versions } from '../realtime/testStreams';
import { fetchObjectUsers, fetchPerson, People } from './people';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A cabinet that gives these responses one after another. */
function answering(...answers: JsonMap[]) {
  return { v3Call: async () => answers.shift()! };
}

test.each(versions)('%s: people are found by kind and name, and reloaded once the app is back', async (version) => {
  const { cloud, home, newCabinet, foreground, setActive } = startLists(version);
  const people = new People(newCabinet, { kind: 'friends', status: 'accepted' }, foreground);
  await people.refresh();
  expect(people.people.map(({ name, alias }) => [name, alias])).toEqual([
    ['Boris', 'Neighbour'],
    ['Vera', ''],
  ]);
  const asking = people.setQuery({ kind: 'technicians', order: 'desc', text: ' orl ' });
  expect([people.people, people.isLoaded]).toEqual([[], false]);
  await asking;
  expect(people.people.map(({ name }) => name)).toEqual(['Orlov Pavel']);
  expect(cloud.calls.at(-1)!.params).toMatchObject({ text: 'orl', order_by: 'name', order: 'desc', statuses: '1' });
  const asked = cloud.calls.length;
  setActive(false);
  setActive(true);
  await settle();
  expect(cloud.calls.length).toBe(asked + 1);
  expect(await fetchPerson(newCabinet, 'friends', 2)).toMatchObject({ name: 'Vera', status: 1 });
  home.share(33, 501, 2);
  expect((await fetchObjectUsers(newCabinet, 33)).users).toMatchObject([{ id: 501, name: 'Boris', permission: 2 }]);
  expect(cloud.missed).toEqual([]);
});

test('a person who is on two pages is listed once, and an empty page ends the list', async () => {
  const pagination = { pages: { quantity: 9 } };
  const cabinet = answering(
    { friends: { 5: { id: 5, name: 'A' }, 4: { id_user: '4' }, 3: 'x', 2: { name: 'no id' } }, pagination },
    { friends: [{ id: 5, name: 'B' }], pagination },
    { friends: [], pagination },
  );
  const people = new People(cabinet, { kind: 'friends', status: 'incoming' });
  await people.refresh();
  await people.loadMore();
  expect([people.people.map(({ id, name }) => `${id}${name}`), people.hasMore]).toEqual([['4', '5B'], true]);
  await people.loadMore();
  expect(people.hasMore).toBe(false);
});

test('a technician is shown by the full name, a friend by the one they chose', async () => {
  const person = { id: 1, name: 'Heat Ltd', surname: 'Orlov', first_name: 'Pavel' };
  const cabinet = answering({ technicians: [person] }, { friends: [person] });
  const people = new People(cabinet, { kind: 'technicians', status: 'accepted' });
  await people.refresh();
  expect(people.people[0]!.name).toBe('Orlov Pavel');
  await people.setQuery({ kind: 'friends' });
  expect(people.people[0]!.name).toBe('Heat Ltd');
});

test('unreadable content is a failure, not an empty list; an empty map may arrive as a list', async () => {
  const people = new People(answering({ content: 'x' }, { content: [] }), { kind: 'friends', status: 'accepted' });
  await people.refresh();
  expect([people.isLoaded, String(people.failure)]).toEqual([false, 'FormatFailure: The content is no object']);
  await people.retry();
  expect([people.isLoaded, people.failure]).toEqual([true, undefined]);
});
