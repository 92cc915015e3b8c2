/*
 * Shows the rows and wheels for dates, times, durations and time zones. Times gives each row a
 * bound value to edit in place. Delays instead opens a picker through the navigator, waits for its
 * answer and puts it into the state that its row displays.
 */
import { useState } from 'react';
import type { WallTime } from '../../../src/core/texts/displayTime';
import { DateTimeRow } from '../../../src/ui/dates/DateTimeRow';
import { pickDuration } from '../../../src/ui/dates/pickDuration';
import { pickZone, zoneName } from '../../../src/ui/dates/pickZone';
import { useNavigator } from '../../../src/ui/navigation/page';
import { Row } from '../../../src/ui/rows/Row';
import { Section } from '../../../src/ui/rows/Section';
import { useBound } from '../useBound';

/**
 * The 31st is a useful start: turning the month to April, which has 30 days, makes the picker deal
 * with a day that doesn't exist. The seconds aren't zero, so a row that drops or keeps them can be
 * told apart.
 */
const march = { year: 2024, month: 3, day: 31, hour: 9, minute: 7, second: 30 };

export function Times() {
  // Four values with the same start, one for each kind, so that editing one row leaves the others
  // alone.
  const moment = useBound<WallTime>(march);
  const clock = useBound<WallTime>(march);
  const time = useBound<WallTime>(march);
  const day = useBound<WallTime>(march);
  return (
    <Section title="Время" look="card">
      <DateTimeRow title="Начало отпуска" kind="moment" bound={moment} id="moment" />
      <DateTimeRow title="Время контроллера" kind="clock" bound={clock} id="clock" />
      <DateTimeRow title="Подъём" kind="time" bound={time} id="time" />
      <DateTimeRow title="Начало сезона" kind="day" bound={day} id="day" />
    </Section>
  );
}

export function Delays() {
  const navigator = useNavigator();
  // One more than the picker's maximum of 9999, so the wheels open with a value out of range.
  // 10,000 s is 2 h 46 min 40 s.
  const [seconds, setSeconds] = useState(10_000);
  const [zone, setZone] = useState(12);
  // An undefined answer keeps the old delay. `??` and not `||`, because 0 seconds is a proper
  // answer and must replace it.
  const askDelay = async () =>
    setSeconds(
      (await pickDuration(navigator, { title: 'Выбег насоса', seconds, max: 9999, wheels: 'hms' })) ?? seconds,
    );
  // The state holds the zone's number, and zoneName turns it into the text of the row. Here too 0
  // counts as an answer.
  const askZone = async () => setZone((await pickZone(navigator, { title: 'Часовой пояс', value: zone })) ?? zone);
  return (
    <Section title="Барабаны" look="card">
      <Row title="Выбег насоса" value={`${seconds} с`} onPress={() => void askDelay()} id="delay" />
      <Row title="Часовой пояс" value={zoneName(zone)} onPress={() => void askZone()} id="zone" />
    </Section>
  );
}
