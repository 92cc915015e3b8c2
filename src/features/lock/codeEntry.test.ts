import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AppLock } from '../../core/auth/appLock';
import { CodeEntry, type LockPurpose } from './codeEntry';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Types on the keypad of a lock with the code 1234. "<" erases, a space waits a second. */
async function type(purpose: LockPurpose, keys: string, accept = () => {}) {
  const codes: string[] = [];
  const lock = {
    isRight: async (code: string) => code === '1234',
    setCode: async (code: string) => void codes.push(code),
    takesBiometrics: false,
  };
  const failures: unknown[] = [];
  const accepted = vi.fn<() => void>(accept);
  const on = { accepted, failed: (failure: unknown) => failures.push(failure) };
  const entry = new CodeEntry(purpose, lock as unknown as AppLock, on);
  for (const key of keys) {
    if (key === ' ') await vi.advanceTimersByTimeAsync(1000);
    else if (key === '<') entry.erase();
    else entry.press(Number(key));
  }
  await vi.advanceTimersByTimeAsync(0);
  const { title, stage, typedCodes } = entry;
  return { title, typed: typedCodes[stage], codes, accepted: accepted.mock.calls.length, failures };
}

test.each<[LockPurpose, string, Partial<Awaited<ReturnType<typeof type>>>]>([
  ['first', '', { title: 'Set access code' }],
  ['first', '1234', { title: 'Enter access code again', typed: '' }],
  ['first', '1234123512', { title: 'Entered access codes are different', typed: '1235' }],
  ['first', '12341235 ', { title: 'Set access code', typed: '' }],
  ['first', '12345<<678 ', { codes: [], typed: '678' }],
  ['first', '56785678 ', { codes: ['5678'], accepted: 1 }],
  ['change', '1234', { title: 'Enter new access code' }],
  ['change', '0000', { title: 'Wrong access code' }],
  ['change', '0000 ', { title: 'Enter old access code', typed: '' }],
  ['confirm', '00001234 ', { accepted: 0, typed: '' }],
  ['confirm', '0000 1234 ', { accepted: 1, codes: [] }],
  ['unlock', '<123<34 ', { accepted: 1 }],
])('%s: "%s"', async (purpose, keys, expected) => {
  expect(await type(purpose, keys)).toMatchObject(expected);
});

test('a failure after the right code empties the entry', async () => {
  const failure = new Error('No home');
  const fail = () => {
    throw failure;
  };
  expect(await type('unlock', '1234 ', fail)).toMatchObject({ typed: '', failures: [failure] });
});

test('only one biometric prompt opens at a time, and none while the app unlocks', async () => {
  const askBiometrics = vi.fn<() => Promise<boolean>>(async () => true).mockResolvedValueOnce(false);
  const lock = { askBiometrics } as unknown as AppLock;
  const entry = new CodeEntry('unlock', lock, { accepted: () => new Promise(() => {}), failed() {} });
  await Promise.all([entry.askBiometrics(), entry.askBiometrics()]);
  expect(askBiometrics).toHaveBeenCalledTimes(1);
  void entry.askBiometrics();
  await vi.waitUntil(() => entry.isBusy);
  await entry.askBiometrics();
  expect(askBiometrics).toHaveBeenCalledTimes(2);
});
