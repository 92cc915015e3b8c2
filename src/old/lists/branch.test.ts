import { expect, test } from 'vitest';
import { parseObjectRecord } from '../../core/model/old/records/parse';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { branchOf } from './branch';

const row = (id: number, system: number, type = 1889) => {
  const record = parseObjectRecord({ id, id_system: system, cloud_type: type });
  return { id, record } as ObjectHolder;
};

test('devices are joined to the controller directly above them, up to the last one', () => {
  const rows = [row(1, 12, 14720), row(2, 12), row(3, 12), row(4, 13, 14721), row(5, 13), row(6, 14), row(7, 13)];
  // The controller of the sixth is hidden, and the last isn't below its controller.
  const branches = rows.map((holder) => branchOf(holder, rows));
  expect(branches).toEqual([undefined, 'on', 'end', undefined, 'end', undefined, undefined]);
});
