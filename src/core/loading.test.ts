import { runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { makeClients } from './api/testClients';
import { EventHistory, OldProjectList } from './lists/old/oldLists';
import { Loading } from './loading';

test('a request made in the background is sent once the app is back, unless its page has closed', async () => {
  const { cloud, lifecycle, oldCabinet } = makeClients('old');
  cloud.oldCabinet('objects/list', () => ({ list: [{ id: 1 }] }));
  cloud.oldCabinet('projects/get_projects', () => ({ list: [{ id: 2 }], item_count: 1 }));
  runInAction(() => (lifecycle.isActive = false));
  const [answer, left] = [0, 1].map(() => new Loading(() => oldCabinet.legacyListItems('objects/list')));
  const list = new OldProjectList(oldCabinet);
  const loaded = Promise.all([answer!.load(), list.refresh()]);
  const gone = left!.load();
  left!.close();
  await gone;
  expect([answer!.state, list.isLoading, cloud.calls]).toEqual(['loading', true, []]);

  runInAction(() => (lifecycle.isActive = true));
  await loaded;
  expect([answer!.value, answer!.error, list.failure]).toEqual([[{ id: 1 }], undefined, undefined]);
  expect([list.items.length, cloud.calls.length]).toEqual([1, 2]);
});

test('a request that breaks off in the background is repeated silently; otherwise its failure shows', async () => {
  const { cloud, lifecycle, oldCabinet, told } = makeClients('old');
  cloud.oldCabinet('history/events_history', () => ({ events: [] }));
  const history = new EventHistory(oldCabinet, { from: new Date(0), to: new Date() });
  cloud.fail('history/events_history', 'drop');
  const loaded = history.refresh();
  runInAction(() => (lifecycle.isActive = false));
  runInAction(() => (lifecycle.isActive = true));
  await loaded;
  expect([history.isLoaded, history.failure, told.notices, cloud.calls.length]).toEqual([true, undefined, [], 2]);

  cloud.fail('history/events_history', 'drop');
  await history.refresh();
  expect([history.failure, told.notices.length, cloud.calls.length]).toEqual([expect.any(Error), 1, 3]);
});
