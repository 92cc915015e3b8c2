import { expect, test, vi } from 'vitest';
import { DoubtFailure, ServerFailure, TimeoutFailure } from '../api/errors';
import { Marks } from './marks';
import { makeStore } from './testStore';

test('several objects are marked together, or not at all', async () => {
  const { cloud, newCabinet, listed } = makeStore('v3');
  const marks = new Marks(newCabinet);
  const objects = [33, 518].map(listed);
  const hidden = () => objects.map((object) => object.valueAt('hidden'));
  cloud.fail('objects/hidden', { error: 5010 });
  await expect(marks.set(objects, 'hidden', true)).rejects.toBeInstanceOf(ServerFailure);
  expect(hidden()).not.toContain(true);
  await marks.set(objects, 'hidden', true);
  expect(hidden()).toEqual([true, true]);
  expect(cloud.calls.at(-1)!.params).toEqual({ status: true, ids: [33, 518] });
});

test('a mark whose answer got lost counts as set once the cloud has reported it; before, it is in doubt', async () => {
  const { newCabinet, listed } = makeStore('v4');
  const call = newCabinet.v3Call.bind(newCabinet);
  const lose = (report: () => void) =>
    vi.spyOn(newCabinet, 'v3Call').mockImplementationOnce(async (...request) => {
      await call(...request);
      report();
      throw new TimeoutFailure(0);
    });
  const object = listed(33);
  const marks = new Marks(newCabinet);
  lose(() => {});
  await expect(marks.set([object], 'hidden', true)).rejects.toBeInstanceOf(DoubtFailure);
  lose(() => object.applySnapshot({ hidden: true }));
  await marks.set([object], 'hidden', true);
});
