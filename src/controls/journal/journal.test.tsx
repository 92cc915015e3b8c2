import { runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import JournalPage from '../../features/access/JournalPage';
import { holdSight } from '../../ui/lists/testSight';
import { press, step, texts } from '../../ui/navigation/testStage';

async function openJournal(props: Parameters<typeof JournalPage>[0]) {
  const home = await openHome();
  const reachEnd = holdSight();
  await step(() => void home.navigator.push(JournalPage, props));
  const { calls } = home.cloud;
  /** What the last question for events said, beside its page. */
  const asked = () => {
    const { page: _page, per_page: _size, ...filters } = calls.findLast(({ path }) => path.endsWith('journal'))!.params;
    return filters;
  };
  const rows = () => texts('[data-testid^="journal.record."]').length;
  await expect.poll(rows).toBe(50);
  return { ...home, asked, rows, reachEnd };
}

test('a journal shows what one person has done, and the oldest first', async () => {
  const { asked } = await openJournal({});
  await press('journal.member');
  await press('journal.member.kind.technicians');
  await expect.poll(() => texts('section span')).toContain('Orlov Pavel');
  await press('journal.member.7');
  await expect.poll(asked).toEqual({ technician_id: '7' });
  await press('journal.member');
  await expect.poll(() => texts('[data-testid="journal.member.7"][aria-pressed=true]')).toHaveLength(1);
  await press('journal.member.all');
  await expect.poll(asked).toEqual({});
  await press('journal.order');
  await expect.poll(asked).toEqual({ sort: 'asc' });
});

test('whoever comes back to the app finds what has happened meanwhile, unless he has read on', async () => {
  const { app, cloud, rows, reachEnd } = await openJournal({});
  await reachEnd();
  await expect.poll(rows).toBeGreaterThan(50);
  const questions = () => cloud.calls.filter(({ path }) => path.endsWith('journal')).length;
  const comeBack = async () => {
    for (const isActive of [false, true]) await step(() => runInAction(() => (app.foreground.isActive = isActive)));
  };
  const before = questions();
  const scroller = [...document.querySelectorAll('main')].at(-1)!;
  scroller.scrollTop = 1;
  await comeBack();
  expect(questions()).toBe(before);
  scroller.scrollTop = 0;
  await comeBack();
  await expect.poll(questions).toBe(before + 1);
});

test('the journal of objects keeps its rows when no more can be had, and opens each', async () => {
  const { cloud, asked, rows, reachEnd } = await openJournal({ objectIds: [33, 91] });
  expect(asked()).toEqual({ object_ids: '33,91' });
  expect(texts('[data-testid^="journal."][aria-pressed]')).toEqual(['Period', 'Newest first']);
  cloud.fail('journal', { error: 5022 });
  await reachEnd();
  await expect.poll(() => texts('[role=alert]').join()).toContain('Refresh');
  expect(rows()).toBe(50);
  await press('journal.retry');
  await expect.poll(rows).toBeGreaterThan(50);
  const [row] = document.querySelectorAll<HTMLElement>('[data-testid^="journal.record."]');
  await press(row!.dataset.testid!);
  await expect.poll(() => texts('h1')).toEqual(['Event']);
});
