import { expect, test } from 'vitest';
import { runCatalog } from '../../core/catalog/catalog';
import { parseCatalog } from '../../core/catalog/parseCatalog';
import { smallDocument, smallType } from '../../core/catalog/smallDocument';
import { CloudObject } from '../../core/objects/cloudObject';
import { attentionGroups, namesOf } from './groups';

test('objects are grouped by severity, then by controller, in an order that hidden objects do not change', () => {
  const type = 0x100c001;
  const states = {
    0: { name: 'noConnection', key: 'one' },
    7: { name: 'norm', tone: 'success', key: 'one' },
    8: { name: 'alarm', tone: 'danger', key: 'one' },
  };
  runCatalog(parseCatalog(JSON.stringify(smallDocument([smallType('0x0100C001')], { states: { states } }))));
  const [lost, alarm, norm] = [0, 8, 7];
  const makeObject = (id: number, status: number, system_id?: number) =>
    new CloudObject({ id, type, name: `N${id}`, state: { status }, ...(system_id && { system_id }) });
  const all = [
    makeObject(1, lost, 20),
    makeObject(2, norm, 10),
    makeObject(3, norm, 20),
    makeObject(20, lost),
    makeObject(4, norm, 20),
    makeObject(5, alarm, 10),
  ];
  for (const object of all) object.relatedObjects = all;
  const summaryOf = (shown: readonly CloudObject[]) =>
    attentionGroups(shown, all).map(({ key, count, systems }) => [
      key,
      count,
      ...systems.map(({ name, members }) => [name, ...members.map(({ id }) => id)]),
    ]);
  expect(summaryOf(all)).toEqual([
    ['alarm', 1, [undefined, 5]],
    ['other', 3, ['N20', 3, 4], [undefined, 2]],
    ['offline', 2, ['N20', 1, 20]],
  ]);
  expect(summaryOf(all.slice(1, 3))).toEqual([['other', 2, ['N20', 3], [undefined, 2]]]);

  // The only controller needs no name.
  const [group] = attentionGroups([all[2]!], [all[2]!, all[3]!]);
  expect(group!.systems.map(({ id, name }) => [id, name])).toEqual([[20, undefined]]);

  // Controllers with the same name are told apart.
  const houses = [10, 20].map((id) => new CloudObject({ id, type, name: 'House', serial_number: `QC${id}` }));
  for (const object of all) object.relatedObjects = [...all.filter(({ id }) => id !== 20), ...houses];
  expect(summaryOf(all.slice(1, 3))).toEqual([['other', 2, ['House QC20', 3], ['House QC10', 2]]]);
});

test('devices with equal names show where they are connected if they have the same controller', () => {
  const leak = (id: number, system_id: number) =>
    new CloudObject({ id, name: 'Leak', system_id, connection: { port: 10, address: id } });
  expect([...namesOf([leak(1, 10), leak(2, 20), leak(3, 10)]).values()].toSorted()).toEqual([
    'Leak',
    'Leak R1',
    'Leak R3',
  ]);
});
