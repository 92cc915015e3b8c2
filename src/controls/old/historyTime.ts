import { historyLength, type HistoryTime, type OldHistory } from '../../core/charts/old/oldHistory';
import { intervalPresets } from '../../core/model/old/choices';
import { twoDigits } from '../../core/texts/dateText';
import { translate } from '../../core/texts/translate';
import { pickOption } from '../../ui/choices/pickOption';
import { lazy } from '../../ui/navigation/lazy';
import type { AppNavigator } from '../../ui/navigation/navigator';

const PeriodPage = lazy(() => import('./PeriodPage'));

const hour = 3_600_000;

/** Such as "01.03.24 - 05.03.24". */
export function daysText(from: Date, to: Date): string {
  const text = (day: Date) =>
    [day.getDate(), day.getMonth() + 1, day.getFullYear() % 100].map((part) => twoDigits(part)).join('.');
  return `${text(from)} - ${text(to)}`;
}

export function historyTimeText(time: HistoryTime): string {
  return 'from' in time
    ? daysText(time.from, time.to)
    : translate((intervalPresets[time.scale] ?? intervalPresets[1]!).name);
}

/** Lets the user choose the time of a history; a small one offers from an hour to a week. */
export async function pickHistoryTime(navigator: AppNavigator, history: OldHistory): Promise<HistoryTime | undefined> {
  const { time, isSmall } = history;
  if (!isSmall) return navigator.push(PeriodPage, time);
  const scale = await pickOption(navigator, {
    title: translate('Период'),
    options: intervalPresets
      .map(({ name }, value) => ({ value, label: translate(name) }))
      .filter(({ value }) => historyLength(value) >= hour && historyLength(value) <= 7 * 24 * hour),
    value: 'scale' in time ? time.scale : undefined,
    id: 'history.period',
  });
  return scale === undefined ? undefined : { scale };
}
