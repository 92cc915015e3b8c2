/*
 * Tests AdminConsole together with the admin sign-in and the session, against the cloud that
 * makeDevice provides. `openConsole` brings them to the opened console; the tests then spoil
 * single answers with `cloud.fail` and check the list, the errors, the session and the notices.
 */
import { expect, test } from 'vitest';
import { makeDevice } from '../../../tests/device';
import { buildSettings } from '../../platform/buildSettings';
import { AdminConsole } from './adminConsole';

async function openConsole() {
  const device = makeDevice();
  const { admin, session, notices } = await device.start();
  await admin.signIn({ email: 'ada@home.test', password: 'warm-house-3' }, buildSettings.newCabinet.production);
  await session.openConsole(admin.accountAddress);
  // Discards the requests of the sign-in, so that later checks see just their own.
  device.sent();
  return { ...device, session, notices, adminConsole: new AdminConsole(admin, session, notices) };
}

test('a newer search wins over a slower one, pages add only new users, and blanks send no request', async () => {
  const { cloud, adminConsole, sent } = await openConsole();
  // The answer to 'orlenko' comes last, when its turn is over, and is dropped. The 20 users belong
  // to the second search.
  cloud.fail('users/list', { late: 50 });
  await Promise.all([adminConsole.search('orlenko'), adminConsole.search(' home.test ')]);
  expect([adminConsole.users.length, adminConsole.pageCount, adminConsole.hasMore]).toEqual([20, 1, true]);
  // The second call returns at once because a page is loading, so the list grows from 20 to 40 and
  // not to 60.
  await Promise.all([adminConsole.loadMore(), adminConsole.loadMore()]);
  expect(adminConsole.users.length).toBe(40);

  const [first] = adminConsole.users;
  // One user is already listed and one is new, so 40 becomes 41.
  cloud.fail('users/list', { body: JSON.stringify({ users: [{ id: first!.id }, { id: 1 }] }) });
  await adminConsole.loadMore();
  expect([adminConsole.users.length, adminConsole.hasMore]).toEqual([41, false]);
  sent();
  await adminConsole.search('  ');
  expect([adminConsole.users, adminConsole.isSearched, sent()]).toEqual([[], false, []]);
});

test('opening an account leaves the list alone, and a sign-out that fails says why', async () => {
  const { adminConsole, platform } = await openConsole();
  await adminConsole.search('boris');
  const entering = adminConsole.enter(adminConsole.users[0]!);
  // Has no effect while the account is being opened; otherwise it would empty the list first.
  await adminConsole.refresh();
  expect(adminConsole.users.length).toBe(5);
  await entering;
  // A successful enter leaves this set. Without the reset the console would still be busy, and
  // signOut would return before it reaches the store.
  adminConsole.enteringId = undefined;
  platform.secureStore.remove = () => Promise.reject(new Error('Locked'));
  await adminConsole.signOut();
  expect([adminConsole.isBusy, adminConsole.leaveError]).toEqual([false, expect.stringContaining('Не удалось')]);
});

test('a failure keeps what was found, an ended session ends the console and says so', async () => {
  const { cloud, adminConsole, session, notices } = await openConsole();
  await adminConsole.search('boris');
  const unconfirmed = adminConsole.users.find((user) => !user.isConfirmed)!;
  cloud.fail('users/:id/confirm', 'drop');
  await adminConsole.confirmEmail(unconfirmed);
  expect(adminConsole.error).toBe('Не удалось связаться с сервером. Повторите попытку.');
  await adminConsole.confirmEmail(unconfirmed);
  expect([adminConsole.error, unconfirmed.isConfirmed, adminConsole.users.length]).toEqual(['', true, 5]);

  cloud.fail('users/:id/login', { error: 3009 });
  // The session ends on its own after enter has returned, hence the poll. The notice matters
  // because the console, with its error text, closes.
  expect(await adminConsole.enter(unconfirmed)).toBe(false);
  await expect.poll(() => session.state).toBe('signedOut');
  expect(notices.current?.title).toContain('сессия Admin истекла');
});
