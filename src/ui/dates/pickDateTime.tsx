import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { twoDigits } from '../../core/texts/dateText';
import { toDisplayTime, type WallTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { lazy } from '../navigation/lazy';
import type { AppNavigator } from '../navigation/navigator';
import { toPhoneTime } from './phoneTime';
import { clampTime, clockSpan, dayLength, fullSpan, type Part, type Span, turnPart, valuesOf } from './timeParts';
import { monthName, type TimeKind } from './timeText';
import { Wheel, Wheels } from './Wheel';
import { type Shortcut, useWheelValue, WheelSheet } from './WheelSheet';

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
type ShortcutName = 'now' | 'today' | 'tomorrow' | 'calendar';

/** The wheels for each kind of time, and the buttons above them. */
const sheets: Record<TimeKind, { parts: Part[]; shortcuts: ShortcutName[] }> = {
  moment: { parts: [...dateParts, ...timeParts], shortcuts: ['today', 'tomorrow', 'calendar'] },
  clock: { parts: [...dateParts, ...timeParts], shortcuts: ['now', 'calendar'] },
  date: { parts: dateParts, shortcuts: ['today', 'calendar'] },
  time: { parts: timeParts, shortcuts: ['now'] },
  day: { parts: ['day', 'month'], shortcuts: [] },
};

/** The current time plus some days: on the phone's own clock for a controller, otherwise in the chosen time zone. */
export function presentTime(kind: TimeKind, days = 0): WallTime {
  const moment = new Date(Date.now() + days * dayLength);
  return kind === 'clock' ? toPhoneTime(moment) : toDisplayTime(moment);
}

const DateTimeSheet = observer(function DateTimeSheet(props: TimeQuestion & { close: (time?: WallTime) => void }) {
  const { kind, title, close } = props;
  const kindSpan = kind === 'clock' ? clockSpan : fullSpan;
  const span: Span = { earliest: props.earliest ?? kindSpan.earliest, latest: props.latest ?? kindSpan.latest };
  const [openingTime] = useState(() => presentTime(kind));
  const { shownValue: shownTime, turn, save } = useWheelValue(clampTime(props.value ?? openingTime, span), close);
  const [hasCalendar, setCalendar] = useState(false);

  const turnToPresent = (days = 0) => {
    const present = presentTime(kind, days);
    const time = clampTime(present, span);
    turn(kind === 'clock' ? { ...time, second: present.second || 1 } : time);
  };
  const shortcuts: Record<ShortcutName, Shortcut> = {
    now: { label: translate('Now'), onPress: () => turnToPresent() },
    today: { label: translate('Today'), onPress: () => turnToPresent() },
    tomorrow: { label: translate('Tomorrow'), onPress: () => turnToPresent(1) },
    calendar: { label: translate('Calendar'), isSelected: hasCalendar, onPress: () => setCalendar(!hasCalendar) },
  };

  const drawWheel = (part: Part) => {
    const values = valuesOf(part, shownTime, span);
    return (
      <Wheel
        key={part}
        label={translate(`dates.${part}`)}
        texts={values.map((value) => rowText(part, value))}
        index={values.indexOf(shownTime[part])}
        onTurn={(index) => turn(turnPart(shownTime, part, values[index]!, span))}
        hasField={part === 'year'}
        id={`picker.${part}`}
      />
    );
  };

  const shownParts = sheets[kind].parts.filter((part) => !hasCalendar || timeParts.includes(part));
  return (
    <WheelSheet
      title={title ?? translate(kind === 'time' ? 'Time' : 'Date')}
      shortcuts={sheets[kind].shortcuts.map((name) => shortcuts[name])}
      onSave={save}
      onCancel={() => close()}
    >
      {hasCalendar && <MonthGrid time={shownTime} span={span} onChange={turn} />}
      {shownParts.length > 0 && <Wheels>{shownParts.map(drawWheel)}</Wheels>}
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
