import { observer } from 'mobx-react-lite';
import { twoDigits } from '../../core/texts/dateText';
import { translate } from '../../core/texts/translate';
import type { AppNavigator } from '../navigation/navigator';
import { Wheel, Wheels } from './Wheel';
import { useWheelValue, WheelSheet } from './WheelSheet';

export interface DurationQuestion {
  title: string;
  /** If this is a getter, the open sheet follows it. */
  seconds: number | undefined;
  min?: number;
  max?: number;
  /** Hours, minutes and seconds by their first letters. */
  wheels: 'hm' | 'hms' | 'ms';
}

const units = {
  h: { size: 3600, count: 24, label: 'Hours', short: 'hour.short' },
  m: { size: 60, count: 60, label: 'Minutes', short: 'minute.short' },
  s: { size: 1, count: 60, label: 'Seconds', short: 'second.short' },
};
type Unit = keyof typeof units;

const DurationSheet = observer(function DurationSheet(props: DurationQuestion & { close: (seconds?: number) => void }) {
  const { title, seconds: storedSeconds, min = 0, max = Infinity, wheels, close } = props;
  const closeIfChanged = (seconds?: number) => close(seconds === storedSeconds ? undefined : seconds);
  const isAllowed = (seconds: number) => seconds >= min && seconds <= max;
  const { shownValue: shownSeconds, turn, save } = useWheelValue(storedSeconds ?? min, closeIfChanged, isAllowed);

  const shownUnits = [...wheels] as Unit[];
  const valueOf = (unit: Unit) => Math.floor(shownSeconds / units[unit].size) % units[unit].count;
  // The first turn drops what no wheel shows, such as the hours of a delay in minutes.
  const turnTo = (unit: Unit, next: number) =>
    turn(shownUnits.reduce((sum, other) => sum + (other === unit ? next : valueOf(other)) * units[other].size, 0));

  const drawWheel = (unit: Unit) => {
    const { count, label, short } = units[unit];
    return (
      <Wheel
        key={unit}
        label={translate(label)}
        texts={Array.from({ length: count }, (_, at) => twoDigits(at))}
        index={valueOf(unit)}
        onTurn={(next) => turnTo(unit, next)}
        unit={translate(short)}
        id={`picker.${unit}`}
      />
    );
  };

  return (
    <WheelSheet title={title} warning={limitWarning(shownSeconds, min, max)} onSave={save} onCancel={() => close()}>
      <Wheels>{shownUnits.map(drawWheel)}</Wheels>
    </WheelSheet>
  );
});

function limitWarning(seconds: number, min: number, max: number): string | undefined {
  if (seconds > max) return translate('The longest delay is {}', durationInWords(max, true));
  return seconds < min ? translate('The shortest delay is {}', durationInWords(min, min >= 3600)) : undefined;
}

function durationInWords(seconds: number, hasHours: boolean): string {
  const [hours, minutes, restSeconds] = [seconds / 3600, (seconds / 60) % 60, seconds % 60]
    .map(Math.trunc)
    .map(twoDigits);
  return hasHours
    ? translate('{} hours {} minutes {} seconds', hours!, minutes!, restSeconds!)
    : translate('{} minutes {} seconds', minutes!, restSeconds!);
}

/**
 * Asks for a duration on wheels. Undefined if it was left unchanged or cancelled. A duration outside the limits is
 * shown, but can't be saved.
 */
export function pickDuration(navigator: AppNavigator, question: DurationQuestion): Promise<number | undefined> {
  return navigator.sheet(DurationSheet, question);
}
