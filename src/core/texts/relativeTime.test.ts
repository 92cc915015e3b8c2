import { beforeEach, expect, test } from 'vitest';
import { setCatalogTexts } from './catalogTexts';
import { setTimezone } from './displayTime';
import { relativeTime } from './relativeTime';
import { setTexts } from './translate';

beforeEach(() => {
  setTexts('en', { 'minutesAgo.one': '{} minute ago', 'minutesAgo.other': '{} minutes ago' });
  const words = { justNow: 'Just now', today: 'Today', yesterday: 'Yesterday' };
  setCatalogTexts(new Map(Object.entries(words).map(([name, en]) => [`app.${name}`, { en }])));
  setTimezone(3);
});

test.each([
  ['2026-03-10T08:59:01Z', 'Just now', 'just now'],
  ['2026-03-10T09:00:59Z', 'Just now', 'just now'],
  ['2026-03-10T08:01:00Z', '59 minutes ago', '59 minutes ago'],
  ['2026-03-10T08:00:00Z', 'Today, 11:00', 'today, 11:00'],
  ['2026-03-10T09:02:00Z', 'Today, 12:02', 'today, 12:02'],
  // Another day in the displayed time zone.
  ['2026-03-09T20:59:00Z', 'Yesterday, 23:59', 'yesterday, 23:59'],
  ['2026-03-08T06:05:00Z', 'March 8, 09:05', 'March 8, 09:05'],
  ['2025-03-10T06:05:00Z', 'March 10, 2025, 09:05', 'March 10, 2025, 09:05'],
])('%s reads as "%s"', (instant, alone, inSentence) => {
  const now = new Date('2026-03-10T09:00:00Z');
  expect(relativeTime(new Date(instant), now)).toBe(alone);
  expect(relativeTime(new Date(instant), now, true)).toBe(inSentence);
});
