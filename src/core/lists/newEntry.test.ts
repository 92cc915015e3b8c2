import { expect, test } from 'vitest';
import { ServerFailure, TimeoutFailure } from '../api/errors';
import { NewEntry } from './newEntry';

/** A list that holds an "Attic" already. Of what is made next, the cloud's answers get lost on demand. */
function start() {
  const kept = [{ id: 1, name: 'Attic' }];
  const list = { items: [...kept], isLoaded: true, failure: undefined as unknown };
  const lost = new TimeoutFailure(0);
  const faults = { arrives: true, answers: true, lists: true };
  const entry = new NewEntry(list, async () => {
    Object.assign(list, faults.lists ? { items: [...kept], failure: undefined } : { failure: lost });
  });
  const send = async () => {
    if (faults.arrives) kept.push({ id: kept.length + 1, name: 'Attic' });
    if (!faults.answers) throw lost;
    return kept.length;
  };
  return { kept, lost, faults, entry, send, make: () => entry.make('Attic', send) };
}

test('what was made without an answer is found on the list, and an older one of that name is not taken for it', async () => {
  const { kept, faults, make } = start();
  faults.answers = false;
  expect(await make()).toEqual({ id: 2, isEarlier: false });
  expect(kept).toHaveLength(2);
});

test('nothing is made again before the list tells whether it is there', async () => {
  const { kept, lost, faults, make } = start();
  Object.assign(faults, { answers: false, lists: false });
  await expect(make()).rejects.toBe(lost);
  faults.answers = true;
  await expect(make()).rejects.toBe(lost);
  faults.lists = true;
  expect(await make()).toEqual({ id: 2, isEarlier: true });
  expect(kept).toHaveLength(2);
});

test('what has never arrived, or was refused, is made with the next attempt', async () => {
  const { kept, lost, faults, entry, make } = start();
  Object.assign(faults, { arrives: false, answers: false });
  await expect(make()).rejects.toBe(lost);
  const refusal = new ServerFailure({ error: 1001 });
  await expect(entry.make('Attic', () => Promise.reject(refusal))).rejects.toBe(refusal);
  Object.assign(faults, { arrives: true, answers: true });
  expect(await make()).toEqual({ id: 2, isEarlier: false });
  expect(kept).toHaveLength(2);
});
