import type { JsonMap } from '../src/core/json/json';
import { readJsonPath } from '../src/core/json/read';
import { isKind } from '../src/core/model/old/kinds';
import { oldLinesOf, styles } from './oldChartLines';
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

const guardEvent: Category = { filter: 'system_event', code: 1 };
const otherEvent: Category = { filter: 'system_event', code: 2 };
const phoneEvent = (code: number): Category => ({ filter: 'call_sms', code });
const mailEvent: Category = { filter: 'mail', code: 1 };

/** Sample events, which controllers report in rotation. */
const sampleEvents: readonly (readonly [Category, string])[] = [
  [otherEvent, 'The clock was set by the network'],
  [phoneEvent(2), 'SMS to +79001234567: all is well at home'],
  [otherEvent, 'Settings were saved'],
  [phoneEvent(1), 'SMS from +79001234567: balance'],
  [guardEvent, 'The guard was switched off by a key: Otto’s key'],
  [mailEvent, 'E-mail: the controller is online again'],
  [otherEvent, 'A radio device was found: Terrace window'],
  [phoneEvent(4), 'Call to +79001234567: low temperature'],
  [guardEvent, 'The guard was switched on by the app'],
  [phoneEvent(3), 'Call from +79007654321'],
];
const sampleInterval = 13 * minute;

const modes = ['summer', 'economy', 'standard', 'comfort'];
/** The chart line with a boiler's errors. */
const errorLine = 9;

const notifyingKinds = ['system', 'climateSensor', 'discreteSensor'] as const;
const connectionTexts = ['no connection', 'online again'];
const alarmTexts = ['alarm', 'normal again'];

/** The events of an old-cabinet home: reported ones, and sample ones for its past. */
export class OldJournal {
  private readonly reportedEvents: (OldEvent & { system: number })[] = [];

  /** Called with each event that is sent to phones. */
  onNotice?: (event: OldEvent) => void;

  constructor(private readonly past: OldPast) {}

  report(system: number, event: Omit<OldEvent, 'time'>) {
    const reportedEvent = { ...event, system, time: Date.now() };
    this.reportedEvents.push(reportedEvent);
    if (event.isNotice) this.onNotice?.(reportedEvent);
  }

  /** The events sent to phones, newest first. */
  notices(records: readonly JsonMap[], from: number, to: number): OldEvent[] {
    const events: OldEvent[] = this.reportedEvents.filter((event) => event.isNotice && isIn(event, from, to));
    const sources = records.filter((json) => notifyingKinds.some((kind) => isKind({ json }, kind)));
    const interval = 5 * hour;
    for (let count = Math.ceil(from / interval); sources.length && count * interval <= to; count++) {
      const record = sources[(7 * count) % sources.length]!;
      const text = isKind({ json: record }, 'system') ? connectionTexts[count % 2]! : alarmTexts[count % 2]!;
      events.push({ time: count * interval, text: `${String(record.name)}: ${text}`, objectId: Number(record.id) });
    }
    return newestFirst(events);
  }

  eventsOfSystem(system: number, from: number, to: number): OldEvent[] {
    const events: OldEvent[] = this.reportedEvents.filter((event) => event.system === system && isIn(event, from, to));
    for (let count = Math.ceil(from / sampleInterval); count * sampleInterval <= to; count++) {
      const [category, text] = sampleEvents[(count + system) % sampleEvents.length]!;
      events.push({ time: count * sampleInterval, text, category });
    }
    return newestFirst(events);
  }

  /** An object's events: states as in its charts, and some readings. */
  eventsOfObject(record: JsonMap, from: number, to: number): OldEvent[] {
    const id = Number(record.id);
    if (isKind({ json: record }, 'notification'))
      return this.eventsOfSystem(Number(record.id_system), from, to).filter(
        ({ category }) => category?.filter === 'call_sms',
      );
    const reportedEvents = this.reportedEvents.filter((event) => event.objectId === id && isIn(event, from, to));
    const name = readJsonPath(['name'], record, 'text') ?? '';
    const chartEvents = [...this.stateChanges(record, from, to), ...this.sampleReadings(record, from, to)];
    return newestFirst([
      ...reportedEvents,
      ...chartEvents.map(({ time, text }) => ({ time, text: `${name}: ${text}`, objectId: id })),
    ]);
  }

  private stateChanges(record: JsonMap, from: number, to: number): OldEvent[] {
    const step = minute * Math.ceil((to - from) / minute / 2000);
    const lines = oldLinesOf(record).filter(
      ({ style, index }) => style !== styles.line && this.listsStates(record, index),
    );
    return lines.flatMap((line) => {
      const readings = this.past.readings(record, line, from, to, step);
      const changes = readings.filter(({ value }, index) => index > 0 && readings[index - 1]!.value !== value);
      return changes.map(({ time, value }) => ({
        time,
        text: this.stateText(record, line.index, value, line.onState),
      }));
    });
  }

  /** A reading every two hours. */
  private sampleReadings(record: JsonMap, from: number, to: number): OldEvent[] {
    const line = oldLinesOf(record).find(({ style }) => style === styles.line);
    if (!line) return [];
    const events: OldEvent[] = [];
    const interval = 2 * hour;
    const shift = (Number(record.id) * 7_919_000) % interval;
    for (let time = interval * Math.ceil((from - shift) / interval) + shift; time <= to; time += interval) {
      const { value, isFault } = this.past.readingAt(record, line, time);
      if (value === noValue) continue;
      events.push({ time, text: isFault ? 'the sensor doesn’t answer' : `${value.toFixed(1)} ${line.unit}`.trim() });
    }
    return events;
  }

  /** Whether the journal lists the states of a chart line. A burner changes too often for that. */
  private listsStates(record: JsonMap, line: number): boolean {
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
