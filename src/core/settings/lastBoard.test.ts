import { expect, test } from 'vitest';
import { preferencesIn } from '../../platform/preferences';
import { accountKey } from './accountKey';
import { LastBoard } from './lastBoard';

test('once another window has signed out, this one stores no more of the account', async () => {
  const texts = new Map<string, string>();
  let tell = (_key: string) => {};
  const board = new LastBoard(
    preferencesIn({
      read: (key) => texts.get(key),
      write: (key, text) => texts.set(key, text),
      remove: (key) => texts.delete(key),
      onChangeElsewhere: (listener) => (tell = listener),
    }),
  );
  await board.keep({ workspaces: {} });
  expect(texts.size).toBe(1);
  texts.clear();
  tell(accountKey);
  await board.keep({ workspaces: {} });
  expect(texts.size).toBe(0);
});
