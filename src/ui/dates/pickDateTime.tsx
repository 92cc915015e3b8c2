import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { twoDigits } from '../../core/texts/dateText';
import { toDisplayTime, type WallTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { lazy } from '../navigation/lazy';
import type { AppNavigator } from '../navigation/navigator';
import { anyTime, choices, clockSpan, fit, type Part, type Span, turnPart } from './timeParts';
import { monthName, type TimeKind } from './timeText';
import { Wheel, Wheels } from './Wheel';
import { type Shortcut, useTurning, WheelSheet } from './WheelSheet';

const MonthGrid = lazy(() => import('./MonthGrid'));

export interface TimeQuestion {
  kind: TimeKind;
  /** By default the current time. If this is a getter, the open sheet follows it. */
  value?: WallTime;
  title?: string;
  earliest?: WallTime;
  latest?: WallTime;
}

const dateParts: Part[] = ['day', 'month', 'year'];
const timeParts: Part[] = ['hour', 'minute'];
const partsOf: Record<TimeKind, Part[]> = {
  moment: [...dateParts, ...timeParts],
  clock: [...dateParts, ...timeParts],
  date: dateParts,
  time: timeParts,
  day: ['day', 'month'],
};

/** The current time plus some days: on the phone's own clock for a controller, otherwise in the chosen time zone. */
export function presentTime(kind: TimeKind, days = 0): WallTime {
  const moment = new Date(Date.now() + days * 86_400_000);
  if (kind !== 'clock') return toDisplayTime(moment);
  return {
    year: moment.getFullYear(),
    month: moment.getMonth() + 1,
    day: moment.getDate(),
    hour: moment.getHours(),
    minute: moment.getMinutes(),
    second: moment.getSeconds(),
  };
}

const DateTimeSheet = observer(function DateTimeSheet(props: TimeQuestion & { close: (time?: WallTime) => void }) {
  const { kind, title, close } = props;
  const widest = kind === 'clock' ? clockSpan : anyTime;
  const span: Span = { earliest: props.earliest ?? widest.earliest, latest: props.latest ?? widest.latest };
  const [opened] = useState(() => presentTime(kind));
  const { shown, turn, save } = useTurning(fit(props.value ?? opened, span), close);
  const [isGrid, setGrid] = useState(false);

  const toPresent = (label: string, days: number) => ({
    label,
    onPress: () => {
      const present = presentTime(kind, days);
      const time = fit(present, span);
      turn(kind === 'clock' ? { ...time, second: present.second || 1 } : time);
    },
  });
  const isOfDays = kind === 'moment' || kind === 'date' || kind === 'day';
  const shortcuts: Shortcut[] = [toPresent(translate(isOfDays ? 'Today' : 'Now'), 0)];
  if (kind === 'moment' || kind === 'day') shortcuts.push(toPresent(translate('Tomorrow'), 1));
  if (partsOf[kind].includes('year'))
    shortcuts.push({ label: translate('Calendar'), isSelected: isGrid, onPress: () => setGrid(!isGrid) });

  const wheel = (part: Part) => {
    const values = choices(part, shown, span);
    return (
      <Wheel
        key={part}
        label={translate(`dates.${part}`)}
        texts={values.map((value) => rowText(part, value))}
        index={values.indexOf(shown[part])}
        onTurn={(index) => turn(turnPart(shown, part, values[index]!, span))}
        id={`picker.${part}`}
      />
    );
  };

  const wheels = partsOf[kind].filter((part) => !isGrid || timeParts.includes(part));
  return (
    <WheelSheet
      title={title ?? translate(kind === 'time' ? 'Time' : 'Date')}
      shortcuts={shortcuts}
      onSave={save}
      onCancel={() => close()}
    >
      {isGrid && <MonthGrid time={shown} span={span} onChange={turn} />}
      {wheels.length > 0 && <Wheels>{wheels.map(wheel)}</Wheels>}
    </WheelSheet>
  );
});

function rowText(part: Part, value: number): string {
  if (part === 'month') return monthName(value);
  return timeParts.includes(part) ? twoDigits(value) : String(value);
}

/**
 * Asks for a time on wheels. Undefined if it was left unchanged or cancelled. Only a clock set to the current time has
 * seconds, at least one, which tells it from one that was only looked at.
 */
export function pickDateTime(navigator: AppNavigator, question: TimeQuestion): Promise<WallTime | undefined> {
  return navigator.sheet(DateTimeSheet, question);
}
