import { observable, runInAction } from 'mobx';
import { expect, onTestFinished, test, vi } from 'vitest';
import { Foreground } from '../api/foreground';
import { makeClients } from '../api/testClients';
import type { JsonMap } from '../json/json';
import { StaleAnswer } from '../turns';
import { EventHistory, ObjectPages, OldProjectList, SystemsPager } from './old/oldLists';
import { type Page, PagedList, type PageStart } from './pagedList';

interface Asked {
  from: PageStart;
  give: (items: string[], hasMore?: boolean) => void;
  fail: (failure?: Error) => void;
}

/** A list with pages provided by the test. */
class HandedList extends PagedList<string> {
  readonly requests: Asked[] = [];

  protected fetch(from: PageStart): Promise<Page<string>> {
    return new Promise((resolve, reject) => {
      const give = (items: string[], hasMore = true) => resolve({ items, hasMore });
      this.requests.push({ from, give, fail: (failure = new Error('broken')) => reject(failure) });
    });
  }
}

function make(foreground?: Foreground) {
  const list = new HandedList(foreground);
  return { list, asked: list.requests };
}

test('scrolling requests each page once, and none after a failure', async () => {
  const { list, asked } = make();
  const first = list.refresh();
  asked[0]!.give(['a', 'b']);
  await first;
  const scrolls = Array.from({ length: 50 }, () => list.loadMore());
  expect(asked.map(({ from }) => from)).toEqual([
    { count: 0, page: 1 },
    { count: 2, page: 2 },
  ]);
  asked[1]!.fail();
  await Promise.all(scrolls);
  await list.loadMore();
  expect(asked).toHaveLength(2);
  expect(list).toMatchObject({ items: ['a', 'b'], failure: new Error('broken'), isLoadingMore: false });

  const retried = list.retry();
  asked[2]!.give(['c'], false);
  await retried;
  await list.loadMore();
  expect(asked[2]!.from).toEqual({ count: 2, page: 2 });
  expect(asked).toHaveLength(3);
  expect(list).toMatchObject({ items: ['a', 'b', 'c'], failure: undefined, hasMore: false });
});

test.each<[end: string, (list: PagedList<string>, page: Asked) => unknown, items: string[]]>([
  ['the last page', (_, page) => page.give(['c'], false), ['a', 'b', 'c']],
  ['a failure', (_, page) => page.fail(), ['a', 'b']],
  ['an answer for another account', (_, page) => page.fail(new StaleAnswer()), ['a', 'b']],
  ['the close', (list, page) => [list.close(), page.give(['c'])], ['a', 'b']],
  ['a refresh', (list, page) => [void list.refresh(), page.give(['c'])], ['a', 'b']],
])('the rest of a list is loaded until %s', async (_, end, items) => {
  const { list, asked } = make();
  const first = list.refresh();
  asked[0]!.give(['a']);
  await first;
  const rest = list.loadRest();
  asked[1]!.give(['b']);
  await expect.poll(() => asked).toHaveLength(3);
  end(list, asked[2]!);
  await rest;
  expect(list.items).toEqual(items);
});

test('a list that can’t be loaded any more is lost after a minute, until a load succeeds', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { list, asked } = make();
  const load = async (answer: 'give' | 'fail') => {
    const loaded = list.refresh();
    if (answer === 'give') asked.at(-1)!.give(['a']);
    else asked.at(-1)!.fail();
    await loaded;
    return list.isLost;
  };
  expect([await load('fail'), await load('give')]).toEqual([false, false]);
  vi.advanceTimersByTime(59_000);
  expect(await load('fail')).toBe(false);
  vi.advanceTimersByTime(1000);
  expect([await load('fail'), await load('give')]).toEqual([true, false]);
});

test('the reason of a failure stands until an answer comes, or the user tries again', async () => {
  const { list, asked } = make();
  const first = list.refresh();
  asked[0]!.give(['a']);
  await first;
  const failed = list.refresh();
  asked[1]!.fail();
  await failed;
  const again = list.refresh();
  expect(list.failure).toEqual(new Error('broken'));
  asked[2]!.give(['a']);
  await again;
  expect(list.failure).toBeUndefined();

  const failedAgain = list.refresh();
  asked[3]!.fail();
  await failedAgain;
  void list.retry();
  expect(list.failure).toBeUndefined();
});

test('a page from before a refresh is dropped, and so is every page after the close', async () => {
  const { list, asked } = make();
  const first = list.refresh();
  asked[0]!.give(['a']);
  await first;
  const more = list.loadMore();
  const again = list.refresh();
  asked[1]!.give(['late']);
  asked[2]!.give(['new']);
  await Promise.all([more, again]);
  expect(list.items).toEqual(['new']);
  const last = list.refresh();
  list.close();
  asked[3]!.give(['closed']);
  await last;
  expect(list.items).toEqual(['new']);
});

test('the return to the app refreshes an opened list, at most every 300 seconds', async () => {
  vi.useFakeTimers();
  const lifecycle = observable({ isActive: true });
  const { list, asked } = make(new Foreground(lifecycle));
  const comeBack = () => {
    runInAction(() => (lifecycle.isActive = false));
    runInAction(() => (lifecycle.isActive = true));
  };
  comeBack();
  expect(asked).toHaveLength(0);
  void list.refresh();
  asked[0]!.give([]);
  await vi.advanceTimersByTimeAsync(0);
  comeBack();
  asked[1]!.give([]);
  await vi.advanceTimersByTimeAsync(299_999);
  comeBack();
  expect(asked).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(1);
  comeBack();
  expect(asked).toHaveLength(3);
  asked[2]!.give([]);
  await vi.advanceTimersByTimeAsync(0);
  // The network corrects a clock that was fast.
  vi.setSystemTime(Date.now() - 3_600_000);
  comeBack();
  expect(asked).toHaveLength(4);
  vi.useRealTimers();
});

test.each([
  [100, true, 100],
  [99, false, undefined],
])('after a page of %i that includes other objects, more is %s', async (count, hasMore, nextStart) => {
  const { cloud, oldCabinet } = makeClients('old');
  const starts: unknown[] = [];
  cloud.oldCabinet('user/info_about_systems', () => ({ count: 7, count_offline: 2 }));
  cloud.oldCabinet('objects/list_systems', ({ params }) => {
    starts.push(params.list_raraz);
    const others = [{ id: 1, cloud_type: 32704 }, null];
    const systems = Array.from({ length: count - others.length }, (_, id) => ({ id, cloud_type: 14727 }));
    return { list: params.list_raraz ? [] : [...others, ...systems] };
  });
  const pager = new SystemsPager(oldCabinet);
  await pager.refresh();
  expect(pager).toMatchObject({ hasMore, summary: { count: 7, offline: 2 }, items: { length: count - 2 } });
  await pager.loadMore();
  expect(starts[1]).toBe(nextStart);
});

test('a journal requests its period and kinds, and a notice tells of its failure, but not for a programme', async () => {
  const { cloud, oldCabinet, told } = makeClients('old');
  const asked: JsonMap[] = [];
  cloud.oldCabinet('history/events_history', ({ params }) => {
    asked.push(params);
    return { events: [{ text: 'Leak', timestamp: 5 }] };
  });
  const period = { from: new Date(1000), to: new Date(2000) };
  const journal = new EventHistory(oldCabinet, { ...period, systemId: 3, mail: 1 });
  await journal.refresh();
  expect(journal.items).toEqual([{ text: 'Leak', timestamp: 5 }]);
  expect(asked).toMatchObject([{ list_raraz: 0, timestamp_raraz: 1000, timestamp_end: 2000, system_id: 3, mail: 1 }]);

  for (const path of ['history/events_history', 'history/program_events'])
    cloud.oldCabinet(path, () => ({ success: false }));
  await journal.refresh();
  expect(told.notices).toHaveLength(1);
  await journal.setQuery({ programId: 4 });
  expect(journal).toMatchObject({ failure: { name: 'ServerFailure' }, items: [] });
  expect(told.notices).toHaveLength(1);
});

test('chosen objects come first, and a page of nothing but them does not end the list', async () => {
  const { cloud, oldCabinet } = makeClients('old');
  const pages = [[{ id: 1 }], [{ id: 2 }], []];
  cloud.oldCabinet('objects/list', () => ({ list: pages.shift() }));
  const objects = new ObjectPages(oldCabinet, 'list', { search_text: 'a' }, [{ id: 1, name: 'Chosen' }]);
  await objects.refresh();
  expect(objects.visible).toEqual([{ id: 1, name: 'Chosen' }]);
  await objects.loadMore();
  expect(objects.visible).toEqual([{ id: 1, name: 'Chosen' }, { id: 2 }]);
});

test('projects load until the cloud has no more', async () => {
  const { cloud, oldCabinet } = makeClients('old');
  const home = Array.from({ length: 41 }, (_, id) => ({ id, name: `P${id}` }));
  cloud.oldCabinet('projects/get_projects', ({ params: { list_raraz: from } }) => ({
    list_raraz: from!,
    item_count: home.length,
    // Beyond the end, the cloud repeats the list.
    list: Number(from) < home.length ? home.slice(Number(from), Number(from) + 40) : home,
  }));
  const projects = new OldProjectList(oldCabinet);
  await projects.refresh();
  expect([projects.items.length, projects.hasMore]).toEqual([40, true]);
  await projects.loadMore();
  expect([projects.items.at(-1)?.name, projects.items.length, projects.hasMore]).toEqual(['P40', 41, false]);
});
