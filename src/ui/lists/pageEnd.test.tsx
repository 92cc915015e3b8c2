import { observable, runInAction } from 'mobx';
import { Activity, useState } from 'react';
import { beforeAll, expect, test, vi } from 'vitest';
import type { App } from '../../core/app';
import { type Page, PagedList, type PageStart } from '../../core/lists/pagedList';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { AppContext, ConnectionContext } from '../appContext';
import { draw, press, step, texts } from '../navigation/testStage';
import { mockIntersections } from './mockIntersections';
import { PageEnd } from './PageEnd';
import { useRefresh } from './useRefresh';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

class ManualList extends PagedList<string> {
  readonly requests: { page: number; give: (page: Page<string>) => void; refuse: (failure: Error) => void }[] = [];

  protected fetch({ page }: PageStart): Promise<Page<string>> {
    return new Promise((give, refuse) => void this.requests.push({ page, give, refuse }));
  }
}

/** Draws the end of a list whose pages are answered by the test. */
async function drawEnd() {
  const reachEnd = mockIntersections();
  const list = new ManualList();
  const { requests } = list;
  const give = (items: string[]) => step(() => requests.at(-1)!.give({ items, hasMore: true }));
  const refuse = () => step(() => requests.at(-1)!.refuse(new Error('Offline')));
  const connection = observable({ isLost: false, lastHeard: 0 });
  const setLost = (isLost: boolean) => step(() => runInAction(() => (connection.isLost = isLost)));
  const access = { failureText: (error: Error) => error.message };
  const show = vi.fn();
  let cover = (_isCovered: boolean) => {};
  let pull = async () => {};
  function View() {
    const [isCovered, setCovered] = useState(false);
    cover = setCovered;
    pull = useRefresh(list);
    return (
      <Activity mode={isCovered ? 'hidden' : 'visible'}>
        <PageEnd list={list} retryId="retry" />
      </Activity>
    );
  }
  await draw(
    <AppContext value={{ access, notices: { show } } as unknown as App}>
      <ConnectionContext value={connection}>
        <View />
      </ConnectionContext>
    </AppContext>,
  );
  const requestedPages = () => requests.map(({ page }) => page);
  return {
    list,
    reachEnd,
    give,
    refuse,
    setLost,
    requestedPages,
    cover: (isCovered: boolean) => step(() => cover(isCovered)),
    pull: () => step(() => void pull()),
    told: () => show.mock.calls.splice(0).map(([{ title }]) => title),
  };
}

test('reaching the end during a refresh loads more rows after it', async () => {
  const { list, reachEnd, give, requestedPages } = await drawEnd();
  await step(() => list.refresh());
  await give(['a']);
  await step(() => list.refresh());
  await reachEnd();
  await give(['a']);
  expect(requestedPages()).toEqual([1, 1]);
  await reachEnd();
  expect(requestedPages()).toEqual([1, 1, 2]);
});

test('a refused page is retried only by the user', async () => {
  const { list, reachEnd, give, refuse, requestedPages } = await drawEnd();
  await step(() => list.refresh());
  await refuse();
  expect(texts('h2')).toEqual(['Offline']);
  await press('Retry');
  await give(['a']);
  await reachEnd();
  await refuse();
  await reachEnd();
  expect([texts('[role=alert] p'), requestedPages()]).toEqual([['Offline'], [1, 1, 2]]);
  await press('Refresh');
  await give(['b']);
  expect([list.items, texts('[role=alert]'), requestedPages()]).toEqual([['a', 'b'], [], [1, 1, 2, 2]]);
});

test('a page that a lost connection has stopped is loaded once that is back and the view is shown', async () => {
  const { list, reachEnd, give, refuse, setLost, cover, requestedPages } = await drawEnd();
  await step(() => list.refresh());
  await give(['a']);
  const loseEnd = async () => {
    await reachEnd();
    await setLost(true);
    await refuse();
  };
  await loseEnd();
  expect(requestedPages()).toEqual([1, 2]);
  await setLost(false);
  await expect.poll(requestedPages).toEqual([1, 2, 2]);
  await give(['b']);
  await loseEnd();
  await cover(true);
  await setLost(false);
  expect(requestedPages()).toEqual([1, 2, 2, 3]);
  await cover(false);
  await expect.poll(requestedPages).toEqual([1, 2, 2, 3, 3]);
});

test('a failed pull shows a notice, unless the failure is shown in place of the rows', async () => {
  const { give, refuse, pull, told } = await drawEnd();
  await pull();
  await refuse();
  expect(told()).toEqual([]);
  await pull();
  await give(['a']);
  expect(told()).toEqual([]);
  await pull();
  await refuse();
  expect([told(), texts('[role=alert] p')]).toEqual([['Offline'], ['Offline']]);
});
