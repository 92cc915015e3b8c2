import { catalogText } from './catalogTexts';
import { clockText } from './dateText';
import { toDisplayTime, type WallTime } from './displayTime';
import { shownLanguage } from './language';
import { pluralText } from './translate';

const minute = 60_000;
const hour = 60 * minute;
const day = 24 * hour;

/**
 * "5 minutes ago", "Yesterday, 14:05", "3 March, 14:05".
 * @param inSentence whether it follows other words
 */
export function relativeTime(instant: Date, now: Date, inSentence = false): string {
  const age = now.getTime() - instant.getTime();
  const word = (name: string) => {
    const text = catalogText(`app.${name}`);
    return inSentence ? text.toLocaleLowerCase(shownLanguage()) : text;
  };
  if (Math.abs(age) < minute) return word('justNow');
  if (age > 0 && age < hour) return pluralText('minutesAgo', Math.trunc(age / minute));

  const then = toDisplayTime(instant);
  const today = toDisplayTime(now);
  const daysAgo = (midnightOf(today) - midnightOf(then)) / day;
  const date = daysAgo === 0 ? word('today') : daysAgo === 1 ? word('yesterday') : dateOf(then, today.year);
  return `${date}, ${clockText(then)}`;
}

const midnightOf = (time: WallTime) => Date.UTC(time.year, time.month - 1, time.day);

/** "March 3"; the year is added unless it is this one. */
export function dateOf(time: WallTime, thisYear: number): string {
  const year = time.year === thisYear ? undefined : 'numeric';
  const form = new Intl.DateTimeFormat(shownLanguage(), { day: 'numeric', month: 'long', year, timeZone: 'UTC' });
  return form.format(midnightOf(time));
}
