import { expect, test } from 'vitest';
import { openTestObject } from '../../core/catalog/binding/testObject';
import { CloudObject } from '../../core/objects/cloudObject';
import { attentionGroups } from './groups';

test('objects stand by how bad it is, then by controller in one order, which hidden objects keep', () => {
  const { type } = openTestObject().object;
  const [lost, norm] = [0, 7];
  const make = (id: number, status: number, system_id?: number) =>
    new CloudObject({ id, type, name: `N${id}`, state: { status }, ...(system_id && { system_id }) });
  const all = [make(1, lost, 20), make(2, norm, 10), make(3, norm, 20), make(20, lost), make(4, norm, 20)];
  for (const object of all) object.relatedObjects = all;
  const short = (shown: readonly CloudObject[]) =>
    attentionGroups(shown, all).map(({ key, count, systems }) => [
      key,
      count,
      ...systems.map(({ name, members }) => [name, ...members.map(({ id }) => id)]),
    ]);
  expect(short(all)).toEqual([
    ['other', 3, ['N20', 3, 4], [undefined, 2]],
    ['offline', 2, ['N20', 1, 20]],
  ]);
  expect(short(all.slice(1, 3))).toEqual([['other', 2, ['N20', 3], [undefined, 2]]]);
});
