import { afterEach, expect, test, vi } from 'vitest';
import { memorySecureStore } from '../../platform/secureStore';
import { makeClients } from '../api/testClients';
import { EmailChange, secondsToResend } from './emailChange';

afterEach(() => vi.useRealTimers());

const minute = 60_000;

function begin() {
  const clients = makeClients('new');
  const store = memorySecureStore();
  /** Opens the change as after a restart, with the same e-mail in other letter case. */
  const open = async (email = 'Ann@home.test') => {
    const change = new EmailChange(clients.newCabinet, store, clients.access.address, email);
    await change.load();
    return change;
  };
  return { ...clients, open };
}

test('a pending change waits for its code for less than an hour', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const { open, cloud } = begin();
  expect(await (await open('ann@home.test')).send(' new@home.test ')).toBe(true);
  vi.setSystemTime(Date.now() + 59 * minute);
  const { pending } = await open();
  expect([pending?.email, (await open('other@home.test')).pending]).toEqual(['new@home.test', undefined]);

  const change = await open();
  await change.resend();
  expect([secondsToResend(change.pending!), cloud.mails.length]).toEqual([30, 2]);
  await change.resend();
  expect(cloud.mails.length).toBe(2);
  vi.setSystemTime(Date.now() + minute);
  expect((await open()).pending).toBeUndefined();
  vi.setSystemTime(Date.now() - 30 * minute);
  expect((await open()).pending).toBeUndefined();
});

test('takes the code from a pasted link', async () => {
  const { open, cloud } = begin();
  const change = await open();
  await change.send('new@home.test');
  expect([await change.confirm('000'), change.pending?.email]).toEqual([false, 'new@home.test']);
  const link = `HTTPS://home.test/confirm?from=mail&code=${cloud.mails[0]!.code}`;
  expect([await change.confirm(link), change.error, (await open()).pending]).toEqual([true, '', undefined]);
  expect(cloud.accounts[0]!.email).toBe('new@home.test');
});

test.each([
  ['POST', 2008, 'a code is on its way already', true],
  ['POST', 2001, 'the address is refused', false],
  ['PUT', 2009, 'the address has been taken meanwhile', false],
  ['PUT', 1001, 'the request is refused', true],
])('after %s with %i, since %s, a code is awaited: %s', async (method, error, _, isPending) => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const { open, cloud } = begin();
  const change = await open();
  if (method === 'PUT') await change.send('new@home.test');
  vi.setSystemTime(Date.now() + minute);
  cloud.fail(`${method} users/email`, { error });
  await (method === 'PUT' ? change.resend() : change.send('new@home.test'));
  expect([change.pending !== undefined, change.error !== '']).toEqual([isPending, true]);
  expect((await open()).pending !== undefined).toBe(isPending);
});
