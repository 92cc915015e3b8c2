import { observable, runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { Selection } from './selection';

const row = (id: number) => ({ id });

test('rows that leave the list are deselected, and those that failed stay selected', async () => {
  const shownRows = observable.box([1, 2, 3, 4].map(row));
  const selection = new Selection(() => shownRows.get());
  const ids = () => selection.items.map(({ id }) => id);
  selection.begin(row(2));
  selection.toggle(row(1));
  selection.toggle(row(2));
  selection.toggleAll();
  expect(ids()).toEqual([1, 2, 3, 4]);
  runInAction(() => shownRows.set([1, 2, 3].map(row)));
  runInAction(() => shownRows.set([1, 2, 3, 4].map(row)));
  expect(ids()).toEqual([1, 2, 3]);

  const fail = () => Promise.reject(new Error('refused'));
  await selection.run(fail, (error) => (error as Error).message);
  expect([selection.error, ids()]).toEqual(['refused', [1, 2, 3]]);
  const running = selection.run(
    async ([first]) => [first!],
    () => '',
  );
  selection.leave();
  selection.toggle(row(4));
  expect([selection.isBusy, selection.error, ids()]).toEqual([true, undefined, [1, 2, 3]]);
  await running;
  expect([selection.isOn, ids()]).toEqual([true, [1]]);
  await selection.run(
    async () => {},
    () => '',
  );
  expect([selection.isOn, ids()]).toEqual([false, []]);
});
