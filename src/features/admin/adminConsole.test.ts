import { expect, test } from 'vitest';
import { makeDevice } from '../../../tests/device';
import { buildSettings } from '../../platform/buildSettings';
import { AdminConsole } from './adminConsole';

async function openConsole() {
  const device = makeDevice();
  const { admin, session } = await device.start();
  await admin.signIn({ email: 'ada@home.test', password: 'warm-house-3' }, buildSettings.newCabinet.production);
  await session.openConsole(admin.accountAddress);
  device.sent();
  return { ...device, session, console: new AdminConsole(admin, session) };
}

test('a newer search wins over a slower one, pages add only new users, and blanks ask nothing', async () => {
  const { cloud, console, sent } = await openConsole();
  cloud.fail('users/list', { late: 50 });
  await Promise.all([console.search('orlenko'), console.search(' home.test ')]);
  expect([console.users.length, console.pageCount, console.hasMore]).toEqual([20, 1, true]);
  await Promise.all([console.loadMore(), console.loadMore()]);
  expect(console.users.length).toBe(40);

  const [first] = console.users;
  cloud.fail('users/list', { body: JSON.stringify({ users: [{ id: first!.id }, { id: 1 }] }) });
  await console.loadMore();
  expect([console.users.length, console.hasMore]).toEqual([41, false]);
  sent();
  await console.search('  ');
  expect([console.users, console.isSearched, sent()]).toEqual([[], false, []]);
});

test('an account on its way leaves the list alone, and a sign-out that fails says why', async () => {
  const { console, platform } = await openConsole();
  await console.search('boris');
  const entering = console.enter(console.users[0]!);
  await console.refresh();
  expect(console.users.length).toBe(5);
  await entering;
  console.entering = undefined;
  platform.secureStore.remove = () => Promise.reject(new Error('Locked'));
  await console.signOut();
  expect([console.isBusy, console.leaveError]).toEqual([false, expect.stringContaining('Не удалось')]);
});

test('a failure keeps what was found, an ended session ends the console', async () => {
  const { cloud, console, session } = await openConsole();
  await console.search('boris');
  const unconfirmed = console.users.find((user) => !user.isConfirmed)!;
  cloud.fail('users/:id/confirm', 'drop');
  await console.confirmEmail(unconfirmed);
  expect(console.error).toBe('Не удалось связаться с сервером. Повторите попытку.');
  await console.confirmEmail(unconfirmed);
  expect([console.error, unconfirmed.isConfirmed, console.users.length]).toEqual(['', true, 5]);

  cloud.fail('users/:id/login', { error: 3009 });
  expect(await console.enter(unconfirmed)).toBe(false);
  await expect.poll(() => session.state).toBe('signedOut');
});
