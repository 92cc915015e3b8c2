import { runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import JournalPage from '../../features/access/JournalPage';
import { mockIntersections } from '../../ui/lists/mockIntersections';
import { press, step, texts } from '../../ui/navigation/testStage';

async function openJournal(props: Parameters<typeof JournalPage>[0]) {
  const home = await openHome();
  const reachEnd = mockIntersections();
  await step(() => void home.navigator.push(JournalPage, props));
  const { calls } = home.cloud;
  /** The filters of the last request for events. */
  const lastFilters = () => {
    const { page: _page, per_page: _size, ...filters } = calls.findLast(({ path }) => path.endsWith('journal'))!.params;
    return filters;
  };
  const rows = () => texts('[data-testid^="journal.record."]').length;
  await expect.poll(rows).toBe(50);
  return { ...home, lastFilters, rows, reachEnd };
}

test('a journal can be filtered by person and show the oldest events first', async () => {
  const { lastFilters } = await openJournal({});
  await press('journal.member');
  await press('journal.member.kind.technicians');
  await expect.poll(() => texts('section span')).toContain('Orlov Pavel');
  await press('journal.member.7');
  await expect.poll(lastFilters).toEqual({ technician_id: '7' });
  await press('journal.member');
  await expect.poll(() => texts('[data-testid="journal.member.7"][aria-pressed=true]')).toHaveLength(1);
  await press('journal.member.all');
  await expect.poll(lastFilters).toEqual({});
  await press('journal.order');
  await expect.poll(lastFilters).toEqual({ sort: 'asc' });
});

test('the journal reloads when the user returns to the app, unless he has scrolled', async () => {
  const { app, cloud, rows, reachEnd } = await openJournal({});
  await reachEnd();
  await expect.poll(rows).toBeGreaterThan(50);
  const requestCount = () => cloud.calls.filter(({ path }) => path.endsWith('journal')).length;
  const comeBack = async () => {
    for (const isActive of [false, true]) await step(() => runInAction(() => (app.foreground.isActive = isActive)));
  };
  const before = requestCount();
  const scroller = [...document.querySelectorAll('main')].at(-1)!;
  scroller.scrollTop = 1;
  await comeBack();
  expect(requestCount()).toBe(before);
  scroller.scrollTop = 0;
  await comeBack();
  await expect.poll(requestCount).toBe(before + 1);
});

test('the journal of objects keeps its rows when loading more fails, and a row opens its event', async () => {
  const { cloud, lastFilters, rows, reachEnd } = await openJournal({ objectIds: [33, 91] });
  expect(lastFilters()).toEqual({ object_ids: '33,91' });
  expect(texts('[data-testid^="journal."][aria-pressed]')).toEqual(['Period', 'Newest first']);
  cloud.fail('journal', { error: 5022 });
  await reachEnd();
  await expect.poll(() => texts('[role=alert]').join()).toContain('Retry');
  expect(rows()).toBe(50);
  await press('journal.retry');
  await expect.poll(rows).toBeGreaterThan(50);
  const [row] = document.querySelectorAll<HTMLElement>('[data-testid^="journal.record."]');
  await press(row!.dataset.testid!);
  await expect.poll(() => texts('h1')).toEqual(['Event']);
});
