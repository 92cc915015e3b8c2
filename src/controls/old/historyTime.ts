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

/** The periods of a small history, as indexes of `intervalPresets`. */
const smallScales = [1, 2, 3, 4, 5, 6];
/** Their names, where they differ. */
const smallNames: Readonly<Record<number, string | undefined>> = { 4: 'Сутки', 5: '3 суток', 6: 'Неделя' };

const periodName = (scale: number, isSmall: boolean) =>
  translate((isSmall && smallNames[scale]) || (intervalPresets[scale] ?? intervalPresets[1]!).name);

export const historyTimeText = (time: HistoryTime, isSmall = false): string =>
  'from' in time ? daysText(time.from, time.to) : periodName(time.scale, isSmall);

/** Lets the user choose the time of a history; a small one offers from an hour to a week. */
export async function pickHistoryTime(navigator: AppNavigator, history: OldHistory): Promise<HistoryTime | undefined> {
  if (!history.isSmall) return navigator.push(PeriodPage, history.time);
  const scale = await showActions(navigator, {
    actions: smallScales.map((one) => ({ id: String(one), label: periodName(one, true) })),
    cancelLabel: translate('Cancel'),
  });
  return scale === undefined ? undefined : { scale: Number(scale) };
}
