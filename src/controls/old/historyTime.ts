import type { HistoryTime, OldHistory } from '../../core/charts/old/oldHistory';
import { intervalPresets } from '../../core/model/old/choices';
import { twoDigits } from '../../core/texts/dateText';
import { translate } from '../../core/texts/translate';
import { showActions } from '../../ui/dialogs/showActions';
import { lazy } from '../../ui/navigation/lazy';
import type { AppNavigator } from '../../ui/navigation/navigator';

const PeriodPage = lazy(() => import('./PeriodPage'));

/** Such as "01.03.24 - 05.03.24". */
export function daysText(from: Date, to: Date): string {
  const text = (day: Date) =>
    [day.getDate(), day.getMonth() + 1, day.getFullYear() % 100].map((part) => twoDigits(part)).join('.');
  return `${text(from)} - ${text(to)}`;
}

/** The periods of a small history, by their index in `intervalPresets`. */
const smallPeriods = [
  { scale: 1, name: '1 hour' },
  { scale: 2, name: '3 hours' },
  { scale: 3, name: '12 hours' },
  { scale: 4, name: 'Сутки' },
  { scale: 5, name: '3 суток' },
  { scale: 6, name: 'Неделя' },
];

export function historyTimeText(time: HistoryTime, isSmall = false): string {
  if ('from' in time) return daysText(time.from, time.to);
  const smallPeriod = smallPeriods.find(({ scale }) => isSmall && scale === time.scale);
  return translate(smallPeriod?.name ?? (intervalPresets[time.scale] ?? intervalPresets[1]!).name);
}

/** Lets the user choose the time of a history; a small one offers from an hour to a week. */
export async function pickHistoryTime(navigator: AppNavigator, history: OldHistory): Promise<HistoryTime | undefined> {
  if (!history.isSmall) return navigator.push(PeriodPage, history.time);
  const id = await showActions(navigator, {
    actions: smallPeriods.map(({ scale, name }) => ({ id: `history.period.${scale}`, label: translate(name) })),
    cancelLabel: translate('Cancel'),
  });
  return id === undefined ? undefined : { scale: Number(id.split('.').at(-1)) };
}
