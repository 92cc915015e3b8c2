import { twoDigits } from '../../core/texts/dateText';
import { translate } from '../../core/texts/translate';
import type { AppNavigator } from '../navigation/navigator';
import { pickFromWheel } from './pickFromWheel';

/** Controllers count the offset from UTC in quarter hours. */
const quartersPerHour = 4;
const hourOffsets = Array.from({ length: 24 }, (_, at) => at - 11);

/** The name of a controller's time zone. */
export function zoneName(zone: number): string | undefined {
  const offset = zone / quartersPerHour;
  if (!hourOffsets.includes(offset)) return undefined;
  const sign = offset < 0 ? '-' : '+';
  return `(UTC${sign}${twoDigits(Math.abs(offset))}) ${translate(`zone.${offset}`)}`;
}

/** The phone's UTC offset in whole hours, as a controller's time zone. */
export function localZone(): number {
  return Math.trunc(-new Date().getTimezoneOffset() / 60) * quartersPerHour;
}

/** Asks for a controller's time zone. Undefined if it was left unchanged or cancelled. */
export function pickZone(
  navigator: AppNavigator,
  { title, value }: { title: string; value?: number },
): Promise<number | undefined> {
  return pickFromWheel(navigator, {
    title,
    options: hourOffsets
      .map((offset) => offset * quartersPerHour)
      .map((zone) => ({ value: zone, label: zoneName(zone)! })),
    value,
    shortcut: { value: localZone(), label: translate('Local') },
  });
}
