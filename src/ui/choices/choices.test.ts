import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { localBound } from '../fields/localBound';
import { type FilterGroup, findCases, toggleAll, toggleCase } from './filters';
import { TimedDraft } from './timedDraft';

const ticks = ({ isEnabled, cases }: FilterGroup) => [!isEnabled, ...cases.map((one) => one.isOn)];

it('unticks "All" with its first case, and ticks it again only by a tap on "All"', () => {
  const cases = ['Online', 'Offline'].map((title) => ({ title, isOn: true }));
  let group: FilterGroup = { title: 'Link', cases, isEnabled: false };
  group = toggleCase(group, group.cases[0]!);
  expect(ticks(group)).toEqual([false, false, true]);
  group = toggleCase(group, group.cases[0]!);
  expect(ticks(group)).toEqual([false, true, true]);
  group = toggleAll(group);
  expect(ticks(group)).toEqual([true, true, true]);
  expect(ticks(toggleAll(group))).toEqual([false, false, false]);
});

it('finds a text anywhere in a title', () => {
  const cases = ['Cabin', 'ABC', 'A-B'].map((title) => ({ title, isOn: true }));
  expect(findCases(cases, 'ab').map(({ title }) => title)).toEqual(['Cabin', 'ABC']);
});

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function makeDraft(first: number, fixed: number[]) {
  const reports: number[] = [];
  const bound = localBound(first);
  const { set } = bound;
  bound.set = (value) => {
    reports.push(value);
    set(value);
  };
  return { draft: new TimedDraft(bound, fixed), reports };
}

it('remembers the seconds while a fixed value is chosen', () => {
  const { draft, reports } = makeDraft(120, [0, 65535]);
  draft.choose(65535);
  draft.choose('timed');
  draft.choose('timed');
  expect(reports).toEqual([65535, 120]);

  const held = makeDraft(0, [0]);
  held.draft.choose('timed');
  held.draft.setSeconds(0);
  vi.runAllTimers();
  expect(held.draft.isTimed).toBe(false);
  held.draft.choose('timed');
  expect(held.reports).toEqual([1, 0, 1]);
});

it('debounces the report of seconds, and reports them at once when it is left', () => {
  const { draft, reports } = makeDraft(5, [0]);
  for (const seconds of [30, 60, 90]) draft.setSeconds(seconds);
  vi.advanceTimersByTime(699);
  expect(reports).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(reports).toEqual([90]);

  draft.setSeconds(45);
  draft.flush();
  expect(reports).toEqual([90, 45]);
});
