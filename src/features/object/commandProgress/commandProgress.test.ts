import { observable, runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { Foreground } from '../../../core/api/foreground';
import type { CloudObject } from '../../../core/objects/cloudObject';
import type { ProcessFinished } from '../../../core/objects/processTable';
import { makeStore } from '../../../core/objects/testStore';
import { Signal } from '../../../core/realtime/signal';
import { settle, versions } from '../../../core/realtime/testStreams';
import { type CommandTask, CommandProgress } from './commandProgress';

const settled = () => new Promise((resolve) => setTimeout(resolve));

async function start(task: Partial<CommandTask> = {}, early?: number, lifecycle = { isActive: true }) {
  const finished = new Signal<ProcessFinished>();
  const finish = (id: string, code: number) => finished.emit({ key: `command:${id}`, code } as ProcessFinished);
  const send = async () => {
    if (early !== undefined) finish('c1', early);
    return { id: 'c1', doneText: 'created', failureText: 'failed' };
  };
  const object = { finished } as CloudObject;
  const progress = new CommandProgress({ title: 'Backup', object, send, ...task }, new Foreground(lifecycle));
  progress.open();
  await settled();
  return { progress, finish };
}
const created = { isDone: true, text: 'created' };
const failed = { isDone: false, text: 'failed' };

test('the result of the command ends it, even if it arrives before the response', async () => {
  expect((await start({}, 0x40002)).progress.outcome).toEqual(created);
  const { progress, finish } = await start();
  finish('other', 1);
  expect(progress.outcome).toBeUndefined();
  finish('c1', 1);
  finish('c1', 0);
  expect(progress.outcome).toEqual(failed);
});

test('it ends by itself when no result can arrive any more', async () => {
  const isRunning = observable.box(false);
  const task = { isRunning: () => isRunning.get() };
  const { progress, finish } = await start(task);
  expect(progress.outcome).toBeUndefined();
  runInAction(() => isRunning.set(true));
  runInAction(() => isRunning.set(false));
  // The same event carries the result.
  finish('c1', 0);
  await settled();
  expect(progress.outcome).toEqual(created);

  const lost = await start(task);
  runInAction(() => isRunning.set(true));
  runInAction(() => isRunning.set(false));
  await settled();
  expect(lost.progress.outcome).toEqual(failed);

  vi.useFakeTimers();
  const lifecycle = observable({ isActive: true });
  const late = start({ timeout: 255_000 }, undefined, lifecycle);
  await vi.advanceTimersByTimeAsync(255_001);
  expect((await late).progress.outcome).toEqual(failed);

  const missed = start({ timeout: 255_000 }, undefined, lifecycle);
  await vi.advanceTimersByTimeAsync(100);
  runInAction(() => (lifecycle.isActive = false));
  await vi.advanceTimersByTimeAsync(600_000);
  expect((await missed).progress.outcome).toBeUndefined();
  runInAction(() => (lifecycle.isActive = true));
  await vi.advanceTimersByTimeAsync(255_001);
  expect((await missed).progress.outcome).toEqual({ isDone: true, text: '' });
  vi.useRealTimers();
});

test('a refusal by the cloud ends it at once', async () => {
  const { progress } = await start({ send: () => Promise.reject(new Error('No right')) });
  expect(progress.outcome).toEqual({ isDone: false, text: 'No right' });
});

test.each(versions)(
  'a command that succeeds while the app is in the background is not reported as failed (%s)',
  async (version) => {
    vi.useFakeTimers();
    const { store, listed, setActive, foreground } = makeStore(version, [{ id: 7001, type: 0x1018001 }]);
    const object = listed(7000);
    store.openObject(object);
    await settle();
    const key = 'backup.create';
    const task: CommandTask = {
      title: 'Backup',
      object,
      send: async () => ({
        id: await object.sendObjectCommand(14, {}, new Set([key])),
        doneText: 'created',
        failureText: 'failed',
      }),
      isRunning: () => object.isPathPending(key),
      hasFailed: () => object.hasPathFailed(key),
    };
    const progress = new CommandProgress(task, foreground);
    progress.open();
    await settle(100);
    setActive(false);
    await settle(60_000);
    setActive(true);
    await settle(30_000);
    vi.useRealTimers();
    expect(progress.outcome).toEqual({ isDone: true, text: '' });
  },
);
