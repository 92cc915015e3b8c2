import { expect, test } from 'vitest';
import { memoryFiles } from '../../platform/files';
import { PushHistory } from './pushHistory';

const push = (title: string) => ({ timeStamp: '01 March 2026, 09:05', title, body: 'Leak', data: { id: '7' } });

test('keeps up to 399 pushes, newest first, then the last 200', async () => {
  const files = memoryFiles();
  const history = new PushHistory(files);
  const receivedAt = new Date(Date.UTC(2026, 2, 1, 9, 5));
  await files.replace('fcmPushList.jsonl', '{"timeStamp":"earlier"}\n'.repeat(397));
  await Promise.all(['1', '2'].map((title) => history.add({ ...push(title), receivedAt })));
  const full = await history.read();
  expect(full).toHaveLength(399);
  expect(full.slice(0, 2)).toEqual([
    { ...push('2'), receivedAt },
    { ...push('1'), receivedAt },
  ]);
  await history.add(push('3'));
  const kept = await history.read();
  expect(kept).toHaveLength(200);
  expect(kept.slice(0, 4).map(({ title }) => title)).toEqual(['3', '2', '1', '']);
  await history.clear();
  expect(await history.read()).toEqual([]);
});

test('a broken line does not affect the others', async () => {
  const files = memoryFiles();
  const lines = ['{"timeStamp":"a","received_at":"soon"}', '[]', ' ', '{"title":"b"}', '{"timeStamp":"c","title":5}'];
  await files.replace('pushList.txt', [...lines, '{"timeStamp":"d","body":"e"}', '{"timeSt'].join('\r\n'));
  const entry = { title: '', body: '', data: {} };
  expect(await new PushHistory(files).readOld()).toEqual([
    { ...entry, timeStamp: 'd', body: 'e' },
    { ...entry, timeStamp: 'a' },
  ]);
});
