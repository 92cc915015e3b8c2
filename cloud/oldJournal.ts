import type { JsonMap } from '../src/core/json/json';
import { readJsonPath } from '../src/core/json/read';
import { isKind } from '../src/core/model/kinds';
import { oldLinesOf, styles } from './oldHabits';
import { noValue, type OldPast } from './oldPast';

const minute = 60_000;
const hour = 60 * minute;

/** The category of a controller's event, as the journal filters it. */
export interface Category {
  filter: 'call_sms' | 'mail' | 'system_event';
  code: number;
}

export interface OldEvent {
  time: number;
  text: string;
  /** The device or programme that the event is about; by default the controller. */
  objectId?: number;
  category?: Category;
  /** Whether the event is also sent to phones. */
  isNotice?: boolean;
}

const guard: Category = { filter: 'system_event', code: 1 };
const other: Category = { filter: 'system_event', code: 2 };
const sms = (code: number): Category => ({ filter: 'call_sms', code });
const mail: Category = { filter: 'mail', code: 1 };

/** Sample events, which controllers report in rotation. */
const routine: readonly (readonly [Category, string])[] = [
  [other, 'The clock was set by the network'],
  [sms(2), 'SMS to +79001234567: all is well at home'],
  [other, 'Settings were saved'],
  [sms(1), 'SMS from +79001234567: balance'],
  [guard, 'The guard was switched off by a key: Otto’s key'],
  [mail, 'E-mail: the controller is online again'],
  [other, 'A radio device was found: Terrace window'],
  [sms(4), 'Call to +79001234567: low temperature'],
  [guard, 'The guard was switched on by the app'],
  [sms(3), 'Call from +79007654321'],
];
const routineTime = 13 * minute;

const modes = ['summer', 'economy', 'standard', 'comfort'];
/** The chart line with a boiler's errors. */
const errorLine = 9;

const noticed = ['system', 'climateSensor', 'discreteSensor'] as const;
const connection = ['no connection', 'online again'];
const alarm = ['alarm', 'normal again'];

/** The events of an old-cabinet home: reported ones, and sample ones for its past. */
export class OldJournal {
  private readonly reported: (OldEvent & { system: number })[] = [];

  /** Called with each event that is sent to phones. */
  onNotice?: (event: OldEvent) => void;

  constructor(private readonly past: OldPast) {}

  tell(system: number, event: Omit<OldEvent, 'time'>) {
    const told = { ...event, system, time: Date.now() };
    this.reported.push(told);
    if (event.isNotice) this.onNotice?.(told);
  }

  /** The events sent to phones, newest first. */
  notices(records: readonly JsonMap[], from: number, to: number): OldEvent[] {
    const events: OldEvent[] = this.reported.filter((event) => event.isNotice && isIn(event, from, to));
    const about = records.filter((json) => noticed.some((kind) => isKind({ json }, kind)));
    const rhythm = 5 * hour;
    for (let count = Math.ceil(from / rhythm); about.length && count * rhythm <= to; count++) {
      const record = about[(7 * count) % about.length]!;
      const text = isKind({ json: record }, 'system') ? connection[count % 2]! : alarm[count % 2]!;
      events.push({ time: count * rhythm, text: `${String(record.name)}: ${text}`, objectId: Number(record.id) });
    }
    return newestFirst(events);
  }

  ofSystem(system: number, from: number, to: number): OldEvent[] {
    const events: OldEvent[] = this.reported.filter((event) => event.system === system && isIn(event, from, to));
    for (let count = Math.ceil(from / routineTime); count * routineTime <= to; count++) {
      const [category, text] = routine[(count + system) % routine.length]!;
      events.push({ time: count * routineTime, text, category });
    }
    return newestFirst(events);
  }

  /** An object's events: states as in its charts, and some readings. */
  ofObject(record: JsonMap, from: number, to: number): OldEvent[] {
    const id = Number(record.id);
    if (isKind({ json: record }, 'notification'))
      return this.ofSystem(Number(record.id_system), from, to).filter(
        ({ category }) => category?.filter === 'call_sms',
      );
    const events: OldEvent[] = this.reported.filter((event) => event.objectId === id && isIn(event, from, to));
    const name = readJsonPath(['name'], record, 'text') ?? '';
    const add = (time: number, text: string) => events.push({ time, text: `${name}: ${text}`, objectId: id });
    const step = minute * Math.ceil((to - from) / minute / 2000);
    for (const line of oldLinesOf(record)) {
      if (line.style === styles.line || !this.tellsStates(record, line.index)) continue;
      const readings = this.past.readings(record, line, from, to, step);
      for (const [at, { time, value }] of readings.entries())
        if (at > 0 && readings[at - 1]!.value !== value) add(time, this.stateText(record, line.index, value, line.on));
    }
    const reading = oldLinesOf(record).find(({ style }) => style === styles.line);
    const rhythm = 2 * hour;
    const shift = (id * 7_919_000) % rhythm;
    if (reading)
      for (let time = rhythm * Math.ceil((from - shift) / rhythm) + shift; time <= to; time += rhythm) {
        const { value, isFault } = this.past.readingAt(record, reading, time);
        if (value !== noValue)
          add(time, isFault ? 'the sensor doesn’t answer' : `${value.toFixed(1)} ${reading.unit}`.trim());
      }
    return newestFirst(events);
  }

  /** Whether the journal lists the states of a chart line. A burner changes too often for that. */
  private tellsStates(record: JsonMap, line: number): boolean {
    return line === (isKind({ json: record }, 'boilerAdapter') ? errorLine : 1);
  }

  private stateText(record: JsonMap, line: number, value: number, on?: number): string {
    if (line === errorLine) return value ? 'error E17' : 'the error has gone';
    if (isKind({ json: record }, 'security')) return value ? 'armed' : 'disarmed';
    if (isKind({ json: record }, 'programme')) return modes[value] ? `mode ${modes[value]}` : `set to ${value}°`;
    const names = readJsonPath(['config', 'state_name'], record, 'texts') ?? ['on', 'off'];
    return names[value === on ? 0 : 1] ?? '';
  }
}

const isIn = ({ time }: OldEvent, from: number, to: number) => time >= from && time <= to;
const newestFirst = (events: OldEvent[]) => events.toSorted((one, other) => other.time - one.time);
