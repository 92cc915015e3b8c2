import { expect, test, vi } from 'vitest';
import { Notices } from '../../core/notices';
import { confirmInAlert, confirmInSheet } from '../dialogs/confirmInDialog';
import { drawNavigator, press, pressBeside, step, texts } from '../navigation/testStage';
import { confirm } from './confirm';

test.each([
  ['a sheet', confirm],
  ['an alert', confirmInAlert],
  ['an action sheet', confirmInSheet],
])('%s stays open until its work is done, and can be confirmed again after a failure', async (_, ask) => {
  const navigator = await drawNavigator();
  let end = { done: () => {}, failed: (_error: Error) => {} };
  const run = vi.fn(() => new Promise<void>((done, failed) => (end = { done, failed })));
  const answers: boolean[] = [];
  await step(() => {
    const question = { title: 'Delete?', confirmText: 'Delete', run, errorText: (error: unknown) => String(error) };
    void ask(navigator, question).then((isDone) => answers.push(isDone));
  });
  await press('service.confirm');
  await press('service.confirm');
  await step(() => navigator.back());
  await pressBeside();
  expect([run.mock.calls.length, navigator.entries.length]).toEqual([1, 1]);

  await step(() => end.failed(new Error('offline')));
  expect(texts('[role=alert]')).toEqual(['Error: offline']);
  await press('service.confirm');
  expect(texts('[role=alert]')).toEqual([]);
  await step(() => end.done());
  expect([answers, navigator.entries.length]).toEqual([[true], 0]);
});

test('a failure is shown as a notice if a link has closed the question', async () => {
  const notices = new Notices();
  const navigator = await drawNavigator({ notices });
  let fail = (_error: Error) => {};
  const run = () => new Promise<void>((_, failed) => (fail = failed));
  const question = { title: 'Delete?', confirmText: 'Delete', run, errorText: (error: unknown) => String(error) };
  await step(() => void confirm(navigator, question));
  expect(document.querySelector('[role=dialog]')!.getAttribute('aria-label')).toBe('Delete?');
  await press('service.confirm');
  await step(() => navigator.close(navigator.top!));
  await step(() => fail(new Error('offline')));
  expect(notices.current?.title).toBe('Delete: Error: offline');
});
