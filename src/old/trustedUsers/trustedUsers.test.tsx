import { observable, runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { openHome } from '../../../tests/home';
import { Foreground } from '../../core/api/foreground';
import type { App } from '../../core/app';
import type { JsonMap } from '../../core/json/json';
import { parseObjectRecord } from '../../core/model/old/records/parse';
import type { AccessTarget, TrustedUser } from '../../core/model/old/trustedUser';
import { Notices } from '../../core/notices';
import { OldSharing } from '../../core/sharing/old/oldSharing';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { press, step, texts } from '../../ui/navigation/testStage';
import AccessRightsPage from './AccessRightsPage';
import { UserList } from './userList';

const services = { notices: new Notices(), foreground: new Foreground({ isActive: true }) };

const objects = [3101, 3102].map((id) => parseObjectRecord({ id, cloud_type: 385, config: { name: `Sensor ${id}` } }));
const [, pump] = objects;
const garden = { type: 3, name: 'Garden', set_main: 0, project_data: { equipments: [], projects: [] } };

async function openRights(target: AccessTarget, prepare = async (_app: App) => {}) {
  const lifecycle = observable({ isActive: true });
  const home = await openHome({ email: 'otto@home.test', password: 'warm-house-2' }, { lifecycle });
  const { app, navigator } = home;
  await prepare(app);
  const done = vi.fn();
  await step(() => void navigator.push(AccessRightsPage, { target }).then(done));
  const sentData = (path: string) =>
    home.cloud.calls.filter((call) => call.path.endsWith(path)).map(({ params }) => params.data);
  return { ...home, lifecycle, sentData, done };
}

const rows = () => texts('[data-testid^="trustedUsers.7"]').length;

/** Saves, and goes back by a number of pages before a response can arrive. */
const saveAndLeave = (navigator: AppNavigator, pages: number) =>
  step(() => {
    document.querySelector<HTMLElement>('[data-testid="editor.save"]')!.click();
    for (let page = 0; page < pages; page++) navigator.back();
  });

test.each([
  ['waits for the cloud', 0],
  ['goes back before it has answered', 1],
])('only new users of a project get its objects, which stay ticked after a refusal; the owner %s', async (_, pages) => {
  const project = { projectId: 0, isOwn: true, objects };
  const { cloud, lifecycle, navigator, sentData } = await openRights(project, async ({ oldCabinet }) => {
    project.projectId = await oldCabinet.projects.set(undefined, garden);
    await new OldSharing(oldCabinet).grant([703], project);
  });
  await expect.poll(rows).toBe(1);
  await press('access.add');
  await expect.poll(rows).toBe(3);
  await press('trustedUsers.701');
  await press('trustedUsers.703');
  await saveAndLeave(navigator, pages);
  await expect.poll(() => texts('h1').at(-1)).toBe('Access to objects');
  const { id_project, ...grant } = (sentData('set_project_security_for_user').at(-1) as JsonMap[])[0]!;
  expect([id_project, grant]).toEqual([project.projectId, { id_user: 701, security: 'rwx' }]);

  cloud.fail('objects/set_objects_security_for_users', { error: 1002 });
  await press('editor.save');
  const path = 'set_objects_security_for_users';
  await expect.poll(() => sentData(path).length).toBe(1);
  await press('object.3101');
  cloud.fail('objects/list_object_users', { late: 50 });
  await press('editor.save');
  // An object ticked now would be lost when the page closes.
  expect(document.querySelector('[inert] [data-testid="object.3101"]')).not.toBeNull();
  // An owner who puts the phone away at once.
  await step(() => (lifecycle.isActive = false));
  await expect.poll(() => sentData(path).length).toBe(2);
  await step(() => (lifecycle.isActive = true));
  await expect.poll(rows).toBe(2);
  expect(sentData(path).slice(1)).toEqual([[{ id_user: 701, id_object: 3102, security: 'r' }]]);
});

test('a user who is removed from a project at once also loses its objects, whose grant is still in flight', async () => {
  const project = { projectId: 0, isOwn: true, objects };
  const { app, cloud, navigator, sentData } = await openRights(project, async ({ oldCabinet }) => {
    project.projectId = await oldCabinet.projects.set(undefined, garden);
  });
  await press('access.add');
  await expect.poll(rows).toBe(3);
  await press('trustedUsers.701');
  await press('editor.save');
  await expect.poll(() => texts('h1').at(-1)).toBe('Access to objects');
  cloud.fail('objects/set_objects_security_for_users', { late: 100 });
  await saveAndLeave(navigator, 1);
  await press('access.701.remove');
  await expect.poll(() => sentData('remove_project_from_user').length).toBe(1);
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect((await new OldSharing(app.oldCabinet).usersOf(pump!)).users.map(({ id }) => id)).toEqual([703]);
});

test('a user also loses a project if its owner leaves the app right after the removal', async () => {
  const project = { projectId: 0, isOwn: true, objects };
  const { cloud, lifecycle, sentData } = await openRights(project, async ({ oldCabinet }) => {
    project.projectId = await oldCabinet.projects.set(undefined, garden);
    await new OldSharing(oldCabinet).grant([701], project);
  });
  await expect.poll(rows).toBe(1);
  cloud.fail('objects/remove_objects_from_users', { late: 50 });
  await press('access.701.remove');
  runInAction(() => (lifecycle.isActive = false));
  await expect.poll(() => sentData('remove_project_from_user').length).toBe(1);
});

test('a user who has left the page before the cloud answers isn’t asked anything more', async () => {
  const project = { projectId: 0, isOwn: true, objects };
  const { navigator, sentData } = await openRights(project, async ({ oldCabinet }) => {
    project.projectId = await oldCabinet.projects.set(undefined, garden);
  });
  await press('access.add');
  await expect.poll(rows).toBe(3);
  await press('trustedUsers.701');
  await saveAndLeave(navigator, 2);
  await expect.poll(() => sentData('projects/list_project_users').length).toBe(2);
  expect(navigator.entries).toEqual([]);
});

test('a user who was given access is listed even if the cloud’s response was lost', async () => {
  const { app, cloud, navigator } = await openRights(pump!);
  await expect.poll(rows).toBe(1);
  await press('access.add');
  await expect.poll(rows).toBe(3);
  await press('trustedUsers.701');
  cloud.fail('objects/set_objects_security_for_users', 'drop');
  await press('editor.save');
  await expect.poll(() => app.notices.current?.tone).toBe('error');
  await new OldSharing(app.oldCabinet).grant([701], pump!);
  await step(() => navigator.back());
  await expect.poll(rows).toBe(2);
});

test('the page doesn’t say that nobody has access while it loads the first user who was given it', async () => {
  const { cloud, navigator } = await openRights(pump!, ({ oldCabinet }) =>
    new OldSharing(oldCabinet).revoke(703, pump!),
  );
  const hasNobody = () => document.body.textContent.includes('Nobody yet');
  await expect.poll(hasNobody).toBe(true);
  await press('access.add');
  await expect.poll(rows).toBe(3);
  await press('trustedUsers.701');
  cloud.fail('objects/list_object_users', { late: 100 });
  await press('editor.save');
  await expect.poll(() => navigator.entries.length).toBe(1);
  expect(hasNobody()).toBe(false);
  await expect.poll(rows).toBe(1);
});

test('a user with full access to an object keeps it when a project with this object is shared', async () => {
  const project = { projectId: 0, isOwn: true, objects };
  const { app, sentData } = await openRights(project, async ({ oldCabinet }) => {
    project.projectId = await oldCabinet.projects.set(undefined, garden);
    await new OldSharing(oldCabinet).grant([703], pump!, 'full');
  });
  await press('access.add');
  await expect.poll(rows).toBe(3);
  await press('trustedUsers.703');
  await press('editor.save');
  await expect.poll(() => texts('h1').at(-1)).toBe('Access to objects');
  await press('editor.save');
  await expect.poll(rows).toBe(1);
  expect(sentData('set_objects_security_for_users').at(-1)).toEqual([{ id_user: 703, id_object: 3101, security: 'r' }]);
  expect((await new OldSharing(app.oldCabinet).usersOf(pump!)).users).toMatchObject([{ id: 703, security: 'x' }]);
});

test('a change of level or a removal is reverted if the cloud refuses it, and the user is told', async () => {
  const { app, cloud, sentData } = await openRights(pump!);
  await expect.poll(rows).toBe(1);
  for (const [action, path] of [
    ['access.full', 'set_objects_security_for_users'],
    ['access.remove', 'remove_objects_from_users'],
  ] as const) {
    cloud.fail(`objects/${path}`, { error: 1002 });
    await press('trustedUsers.703');
    await press(action);
    await expect.poll(() => sentData(path).length).toBe(1);
    await expect.poll(() => texts('b')).toEqual(['Read access']);
    await expect.poll(() => app.notices.current?.tone).toBe('error');
    app.notices.hide();
  }
});

test('the second tap of a double tap that removes a user can’t reach the next one, who moves up', async () => {
  const { navigator } = await openRights(pump!);
  await expect.poll(rows).toBe(1);
  const { contentChanges } = navigator;
  await press('access.703.remove');
  expect([rows(), navigator.contentChanges]).toEqual([0, contentChanges + 1]);
});

test('a user gets the level that was chosen', async () => {
  const { sentData } = await openRights(pump!);
  await expect.poll(rows).toBe(1);
  for (const [action, security, level] of [
    ['access.full', 'x', 'Full access'],
    ['access.read', 'r', 'Read access'],
  ] as const) {
    await press('trustedUsers.703');
    await press(action);
    await expect.poll(() => texts('b')).toEqual([level]);
    const right = { id_user: 703, id_object: pump!.id, security };
    await expect.poll(() => sentData('set_objects_security_for_users').at(-1)).toEqual([right]);
  }
});

test('giving access back closes the page once the cloud has accepted it', async () => {
  const shared = {
    id: 3101,
    cloud_type: 385,
    security: 'rwx',
    lk: { share_status: 2 },
    owner_info: { email: 'a@b.c' },
  };
  const { cloud, done } = await openRights(parseObjectRecord(shared));
  expect(texts('b')).toEqual(['a@b.c', 'Full access']);
  cloud.fail('objects/delete_objects', { error: 1002 });
  await press('access.refuse');
  await press('access.refuse.confirm');
  await expect.poll(() => texts('[role=alert]')).toHaveLength(1);
  expect(done).not.toHaveBeenCalled();
  await press('access.refuse.confirm');
  await expect.poll(() => done.mock.calls.length).toBe(1);
});

test('a removed user stays away if a list that was requested before the removal arrives late', async () => {
  let users = [1, 2].map((id) => ({ id }) as TrustedUser);
  const responses: (() => void)[] = [];
  const list = new UserList(services, async () => {
    const page = { users, next: undefined };
    await new Promise<void>((resolve) => responses.push(resolve));
    return page;
  });
  void list.refresh();
  responses[0]!();
  await vi.waitUntil(() => list.isLoaded);
  void list.refresh();
  await list.change(users[0]!, null, async () => void (users = users.slice(1)));
  for (const respond of responses) respond();
  await vi.waitUntil(() => !list.isLoading);
  expect(list.users.map(({ id }) => id)).toEqual([2]);
});

test('a removal is sent after an earlier change, which would give the access back if it arrived later', async () => {
  let users = [{ id: 1, security: 'r' }] as TrustedUser[];
  const list = new UserList(services, async () => ({ users, next: undefined }));
  await list.refresh();
  const [user] = users;
  const raise = list.change(user!, { security: 'x' }, async () => {
    await new Promise((resolve) => setTimeout(resolve, 20));
    users = [{ ...user!, security: 'x' }];
  });
  await Promise.all([raise, list.change(user!, null, async () => void (users = []))]);
  await vi.waitUntil(() => !list.isLoading);
  expect([users, list.users]).toEqual([[], []]);
});

test('a removal whose response arrives late doesn’t undo a new grant', async () => {
  const users = [{ id: 1, security: 'r' }] as TrustedUser[];
  const list = new UserList(services, async () => ({ users, next: undefined }));
  await list.refresh();
  let respond = () => {};
  const removal = list.change(users[0]!, null, () => new Promise((resolve) => (respond = resolve)));
  await list.refresh();
  respond();
  await removal;
  await vi.waitUntil(() => !list.isLoading);
  expect(list.users).toEqual(users);
});

test('after a removal the next page starts one earlier, so that nobody is skipped', async () => {
  const users = Array.from({ length: 5 }, (_, at) => ({ id: at + 1 }) as TrustedUser);
  const list = new UserList(services, async (start) => {
    const part = users.slice(start, start + 2);
    return { users: part, next: start + 2 < users.length ? start + 2 : undefined };
  });
  await list.refresh();
  await list.change(users[0]!, null, async () => void users.shift());
  await list.loadMore();
  await list.loadMore();
  expect(list.users.map(({ id }) => id)).toEqual([2, 3, 4, 5]);
});
