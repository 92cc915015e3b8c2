import { observable, runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { Selection } from './selection';

const row = (id: number) => ({ id });

test('rows that leave the list are deselected, and those that failed stay selected', async () => {
  const shown = observable.box([1, 2, 3, 4].map(row));
  const selection = new Selection(() => shown.get());
  const ids = () => selection.items.map(({ id }) => id);
  selection.begin(row(2));
  selection.toggle(row(1));
  selection.toggle(row(2));
  selection.toggleAll();
  expect(ids()).toEqual([1, 2, 3, 4]);
  runInAction(() => shown.set([1, 2, 3].map(row)));
  runInAction(() => shown.set([1, 2, 3, 4].map(row)));
  expect(ids()).toEqual([1, 2, 3]);

  const fail = () => Promise.reject(new Error('refused'));
  await selection.run(fail, (error) => (error as Error).message);
  expect([selection.error, ids()]).toEqual(['refused', [1, 2, 3]]);
  const work = selection.run(
    async ([first]) => [first!],
    () => '',
  );
  selection.leave();
  selection.toggle(row(4));
  expect([selection.isBusy, selection.error, ids()]).toEqual([true, undefined, [1, 2, 3]]);
  await work;
  expect([selection.isOn, ids()]).toEqual([true, [1]]);
  await selection.run(
    async () => {},
    () => '',
  );
  expect([selection.isOn, ids()]).toEqual([false, []]);
});
