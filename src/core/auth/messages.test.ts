import { when } from 'mobx';
import { expect, test } from 'vitest';
import { memoryPreferences } from '../../platform/preferences';
import { type ServerMessage, ServerMessages } from './messages';

const message = (id: string, more: Partial<ServerMessage> = {}): ServerMessage => ({
  id,
  kind: 'info',
  title: id,
  text: '',
  ...more,
});

/** Closes the messages one after another, and returns their ids. */
async function readAll(messages: ServerMessages): Promise<string[]> {
  const seen: string[] = [];
  for (;;) {
    const isThere = await when(() => !!messages.current, { timeout: 50 }).then(
      () => true,
      () => false,
    );
    if (!isThere) return seen;
    seen.push(messages.current!.message.id);
    messages.current!.close(false);
    await when(() => !messages.current);
  }
}

test('messages come one after another, and none twice at once', async () => {
  const messages = new ServerMessages(memoryPreferences());
  for (const id of ['a', 'b', 'a', 'c']) void messages.show(message(id));
  expect(await readAll(messages)).toEqual(['a', 'b', 'c']);
  void messages.show(message('a'));
  expect(await readAll(messages)).toEqual(['a']);
});

test('held messages appear on release in their first order, or never', async () => {
  const messages = new ServerMessages(memoryPreferences());
  messages.hold();
  for (const id of ['welcome', 'offer', 'welcome']) void messages.show(message(id));
  expect(await readAll(messages)).toEqual([]);
  let isRead = false;
  void messages.release().then(() => (isRead = true));
  await when(() => messages.current !== undefined);
  expect(isRead).toBe(false);
  expect([await readAll(messages), isRead]).toEqual([['welcome', 'offer'], true]);
  messages.hold();
  void messages.show(message('offer'));
  messages.discard();
  void messages.release();
  expect(await readAll(messages)).toEqual([]);
});

test('of those shown once, the last 50 are remembered', async () => {
  const preferences = memoryPreferences();
  await preferences.write(
    'server_messages_dismissed',
    Array.from({ length: 50 }, (_, at) => `old ${at}`),
  );
  const messages = new ServerMessages(preferences);
  void messages.show(message('welcome', { isOnce: true }));
  await readAll(messages);
  void messages.show(message('welcome', { isOnce: true }));
  void messages.show(message('old 1', { isOnce: true }));
  void messages.show(message('old 0', { isOnce: true }));
  expect(await readAll(messages)).toEqual(['old 0']);
});
