import { afterEach, expect, test, vi } from 'vitest';
import { ServerFailure } from '../api/errors';
import { makeClients } from '../api/testClients';
import { AccountCalls } from './accountCalls';

afterEach(() => vi.restoreAllMocks());

type Change = (calls: AccountCalls, old: string, wanted: string) => Promise<void>;
type Remove = (calls: AccountCalls, password: string) => Promise<void>;

test.each<['new' | 'old', Change, Remove]>([
  [
    'new',
    (calls, old, wanted) => calls.changePassword(old, wanted),
    (calls, password) => calls.deleteAccount(password),
  ],
  ['old', (calls, old, wanted) => calls.changeOldPassword(old, wanted, wanted), (calls) => calls.deleteOldAccount()],
])('no password for the %s cabinet is logged or shown', async (cabinet, change, remove) => {
  const clients = makeClients(cabinet);
  const { cloud, operations, told } = clients;
  const log = vi.spyOn(console, 'debug').mockImplementation(() => {});
  const calls = new AccountCalls(clients);
  const ann = cloud.accounts[0]!;

  await expect(change(calls, 'not-mine-1', 'brand-new-2')).rejects.toBeInstanceOf(ServerFailure);
  await change(calls, 'warm-house-1', 'brand-new-2');
  expect(ann.password).toBe('brand-new-2');
  await remove(calls, 'brand-new-2');
  expect(cloud.accounts).not.toContain(ann);

  const written = JSON.stringify([log.mock.calls, operations.records, told]);
  expect(written).toMatch(/users\/password|user\/change_password/);
  expect(written).not.toMatch(/not-mine-1|brand-new-2|warm-house-1/);
});
