import { expect, test } from 'vitest';
import { refuseOld } from '../../../../cloud/answers';
import { ConnectionFailure, ServerFailure } from '../../api/errors';
import { makeClients } from '../../api/testClients';
import { ObjectRecord } from '../../model/old/records/objectRecord';
import { accessText } from '../../model/old/trustedUser';
import { OldSharing } from './oldSharing';

const pump = new ObjectRecord({ id: 3102 });
const nursery = new ObjectRecord({ id: 11_008, lk: { share_status: 2 } });

test('the users of a project are loaded page by page, and lose access to its own objects with it', async () => {
  const { cloud, oldCabinet } = makeClients('old');
  const sharing = new OldSharing(oldCabinet);
  const all = Array.from({ length: 51 }, (_, at) => ({ id_user: 700 + at, security: 'rwx' }));
  cloud.oldCabinet('projects/list_project_users', ({ params }) => ({
    list: [...all, { name: 'without an id' }].slice(Number(params.list_raraz), Number(params.list_raraz) + 50),
  }));
  cloud.oldCabinet('objects/remove_objects_from_users', () => refuseOld(5000010034));
  cloud.oldCabinet('projects/remove_project_from_user', () => ({}));
  const project = { projectId: 5, isOwn: true, objects: [pump, nursery] };

  const first = await sharing.usersOf(project);
  expect([first.users.length, first.next]).toEqual([50, 50]);
  const last = await sharing.usersOf(project, first.next);
  expect([last.users.map(({ id }) => id), last.next]).toEqual([[750], undefined]);

  await expect(sharing.revoke(750, project)).rejects.toThrow(ServerFailure);
  expect(cloud.calls.slice(-2).map(({ path, params }) => [path.split('/').at(-1), params])).toMatchObject([
    ['remove_objects_from_users', { data: [{ id_user: 750, id_object: 3102 }] }],
    ['remove_project_from_user', { id_user: 750, id_project: 5 }],
  ]);
  cloud.fail('objects/remove_objects_from_users', 'drop');
  await expect(sharing.revoke(750, project)).rejects.toThrow(ConnectionFailure);
  expect(cloud.calls.at(-1)!.path).toMatch(/remove_objects_from_users$/);
});

test('letters stand for access levels', () => {
  const letters = ['r', '100', 'r--', 'w', 'x', '111', '--x', 'rwx', '', 'toString'];
  const [read, full] = ['Read access', 'Full access'];
  expect(letters.map(accessText)).toEqual([read, read, read, 'Write access', full, full, full, '', '', '']);
});
