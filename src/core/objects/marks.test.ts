import { expect, test } from 'vitest';
import { ServerFailure } from '../api/errors';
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
