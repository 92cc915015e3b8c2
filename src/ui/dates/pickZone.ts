import { twoDigits } from '../../core/texts/dateText';
import { translate } from '../../core/texts/translate';
import type { AppNavigator } from '../navigation/navigator';
import { pickFromWheel } from './pickFromWheel';

const hours = Array.from({ length: 24 }, (_, at) => at - 11);

/** The name of a controller's time zone, which is an offset from UTC in quarter hours. */
export function zoneName(zone: number): string | undefined {
  const offset = zone / 4;
  if (!hours.includes(offset)) return undefined;
  const sign = offset < 0 ? '-' : '+';
  return `(UTC${sign}${twoDigits(Math.abs(offset))}) ${translate(`zone.${offset}`)}`;
}

/** The phone's UTC offset in whole hours, as a controller's time zone. */
export function localZone(): number {
  return Math.trunc(-new Date().getTimezoneOffset() / 60) * 4;
}

/** Asks for a controller's time zone. Undefined if it was left unchanged or cancelled. */
export function pickZone(
  navigator: AppNavigator,
  { title, value }: { title: string; value?: number },
): Promise<number | undefined> {
  return pickFromWheel(navigator, {
    title,
    options: hours.map((offset) => ({ value: offset * 4, label: zoneName(offset * 4)! })),
    value,
    shortcut: { value: localZone(), label: translate('Local') },
  });
}
