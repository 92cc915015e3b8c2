/*
 * Answers the old cabinet's requests for recorded readings in three shapes, and works out what a
 * meter has used lately and what that costs. The chart routes turn the request into a checked
 * window, look up the records and read their lines through readingsIn, which thins the readings
 * and converts between two clocks. One route then builds typed points, the other two build samples
 * with sampleOf. The expense route takes a shorter path and reads the past directly. Malformed
 * requests and unknown objects end in a refusal, which the helpers throw and the handlers partly
 * return.
 */
import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { readJsonPath } from '../../src/core/json/read';
import { isKind } from '../../src/core/model/old/kinds';
import { type AnswerMap, refuseOld } from '../answers';
import type { Cloud } from '../cloud';
import { type OldLine, oldLinesOf, readingPath, styles } from '../oldChartLines';
import { clockOffset, type OldHome } from '../oldHome';
import type { OldReading } from '../oldPast';

const minute = 60_000;
const maxReadings = 720;
/** The length of a time window without a beginning. */
const defaultLength = 15 * minute;

const pointTypes = { fault: 1, value: 4, alarm: 6, state: 7 };
const sensorError = {
  error_description: { code: 'E17', status: 1, details: 'Sensor', common: ['Check the sensor and its cable'] },
};
/** Lines on which state 1 is a fault. */
const faultLines = [
  ['boilerAdapter', 9],
  ['pwmAdapter', 7],
] as const;

interface Period {
  from: number;
  to: number;
}
/**
 * Digits in a string are refused here, because Number.isInteger does not convert its argument.
 */
const isTime = (value: Json | undefined) => Number.isInteger(value) && Number(value) > 0;

/**
 * Where an open start is allowed, it must be sent as null; a missing one is still refused. An end
 * of 2,000,000 then gives a window from 1,100,000. An empty or reversed window is refused too, so
 * callers can rely on from being less than to.
 */
function periodIn({ timestamp_raraz: start, timestamp_end: end }: JsonMap, allowsOpenStart = false): Period {
  if (!isTime(end) || !(isTime(start) || (allowsOpenStart && start === null))) throw refuseOld('malformed');
  const from = start === null ? Number(end) - defaultLength : Number(start);
  if (from >= Number(end)) throw refuseOld('malformed');
  return { from, to: Number(end) };
}

/** The records of the requested objects. One interface takes ids as numbers, the other as strings. */
function requestedRecords(home: OldHome, charts: Json | undefined, type: 'number' | 'string'): JsonMap[] {
  // The id must be the map's sole member and consist of digits, so Number(id) in recordOf cannot
  // give NaN for it.
  const isValid = (chart: Json) =>
    isJsonMap(chart) &&
    typeof chart.object_id === type &&
    /^\d+$/.test(String(chart.object_id)) &&
    Object.keys(chart).length === 1;
  // An empty list or one bad entry refuses the whole request before a record is looked up.
  if (!Array.isArray(charts) || !charts.length || !charts.every(isValid)) throw refuseOld('malformed');
  return charts.map((chart) => recordOf(home, (chart as JsonMap).object_id));
}

/**
 * Objects are keyed by number, so ids that arrive as strings are converted first. It throws
 * instead of returning the refusal, which lets callers use the result as a record at once.
 */
function recordOf(home: OldHome, id: Json | undefined): JsonMap {
  const entry = home.objects.get(Number(id));
  if (!entry) throw refuseOld('notFound');
  return entry.json;
}

/** The readings of a time window, with times by the controller's clock. */
function readingsIn(home: OldHome, record: JsonMap, line: OldLine, { from, to }: Period): OldReading[] {
  // The step is in whole minutes, rounded up, so that a window has at most 720 of them: 24 hours
  // give 1440 / 720 = 2 minutes, 25 hours give 2.08 and therefore 3, and a window of 15 minutes
  // still gets 1.
  const step = minute * Math.ceil((to - from) / maxReadings / minute);
  // The window is in the controller's time, so the offset is subtracted for the query and added
  // back to each reading. The end is capped at the present, as a window may reach into the future.
  return home.past
    .readings(record, line, from - clockOffset, Math.min(to - clockOffset, Date.now()), step)
    .map((reading) => ({ ...reading, time: reading.time + clockOffset }));
}

const isFaultState = (record: JsonMap, { index }: OldLine, value: number) =>
  value === 1 && faultLines.some(([kind, line]) => line === index && isKind({ json: record }, kind));

/** Whether a sensor's reading is beyond its limits. */
function isAlarm(record: JsonMap, { path }: OldLine, value: number): boolean {
  // A missing limit becomes infinite and so never raises an alarm. A reading equal to a limit is
  // still within it.
  const limit = (name: string) => readJsonPath(['config', name], record, 'number');
  return path === readingPath && (value < (limit('pm_min') ?? -Infinity) || value > (limit('pm_max') ?? Infinity));
}

/**
 * The order matters: a line of states keeps the state type even for a faulty reading, and a fault
 * takes precedence over an alarm.
 */
function pointTypeOf(record: JsonMap, line: OldLine, { value, isFault }: OldReading): number {
  if (line.style === styles.states) return pointTypes.state;
  if (isFault) return pointTypes.fault;
  return isAlarm(record, line, value) ? pointTypes.alarm : pointTypes.value;
}

/**
 * Gives false when there is no fault. Callers spread the result, and spreading false adds no
 * members, so "error" appears just on faulty readings.
 */
const sensorErrorOf = (record: JsonMap, line: OldLine, { value, isFault }: OldReading) =>
  (isFault || isFaultState(record, line, value)) && { error: sensorError };

/** A chart's points. The edges of the window repeat the nearest reading. */
function pointsIn(home: OldHome, record: JsonMap, line: OldLine, window: Period): AnswerMap[] {
  // On lines with an onState the value becomes 1 for that state and 0 for others. The type and the
  // error are still derived from the unconverted reading, since their checks compare raw states
  // and limits.
  const points = readingsIn(home, record, line, window).map((reading) => ({
    timestamp: reading.time,
    type: pointTypeOf(record, line, reading),
    value: line.onState === undefined ? reading.value : Number(reading.value === line.onState),
    fake: false,
    ...sensorErrorOf(record, line, reading),
  }));
  // Both ends are taken before points are added, so a single reading serves as first and last.
  // With a window from 1000 to 5000 and one reading at 3000, the points are at 1000, 3000 and
  // 5000, the outer two marked as fake. Without readings the list stays empty.
  const [first, last] = [points[0], points.at(-1)];
  if (first && first.timestamp > window.from) points.unshift({ ...first, timestamp: window.from, fake: true });
  if (last && last.timestamp < window.to) points.push({ ...last, timestamp: window.to, fake: true });
  return points;
}

const chartParams = ['charts', 'timestamp_end', 'timestamp_raraz'];

/** The old cabinet's charts, and the cost of electricity. */
export function oldHistory(cloud: Cloud) {
  cloud.oldCabinet('v1/history/static_charts_val', chartParams, ({ user: { oldHome }, params }) => {
    const window = periodIn(params, true);
    const chartsOf = (record: JsonMap) =>
      oldLinesOf(record).map((line) => ({
        index: line.index,
        unit: line.unit,
        chart: {
          index: line.index,
          style: line.style,
          point_types: line.style === styles.states ? pointTypes.state : pointTypes.value,
          piecemeal: false,
          points: pointsIn(oldHome, record, line, window),
        },
      }));
    const records = requestedRecords(oldHome, params.charts, 'number');
    // Ids become the keys beside charts_info, so an object requested twice appears once.
    // JavaScript puts such numeric keys first in ascending order, whatever the order of the
    // request.
    return {
      charts_info: {},
      ...Object.fromEntries(records.map((record) => [Number(record.id), { charts: chartsOf(record) }])),
    };
  });

  cloud.oldCabinet('history/charts', chartParams, ({ user: { oldHome }, params }) => {
    // Unlike the route above, this one refuses a start of null.
    const window = periodIn(params);
    const seriesOf = (record: JsonMap) =>
      oldLinesOf(record).map((line) => ({
        index: line.index,
        unit: line.unit,
        values: readingsIn(oldHome, record, line, window).map((reading) => sampleOf(record, line, reading)),
      }));
    const records = requestedRecords(oldHome, params.charts, 'string');
    return Object.fromEntries(records.map((record) => [Number(record.id), { charts: seriesOf(record) }]));
  });

  cloud.oldCabinet(
    'history/chart_value_data',
    ['object_id', 'timestamp_end', 'timestamp_raraz'],
    ({ user: { oldHome }, params }) => {
      const window = periodIn(params);
      if (typeof params.object_id !== 'string') return refuseOld('malformed');
      const record = recordOf(oldHome, params.object_id);
      // Just the object's first line is answered; an object without lines gets an empty list, not
      // a refusal.
      const [line] = oldLinesOf(record);
      const readings = line ? readingsIn(oldHome, record, line, window) : [];
      return {
        list: readings.map((reading) => {
          // The members are picked one by one to leave out the error that sampleOf may add.
          // Without a line there are no readings, so this callback runs only when line is set.
          const { timestamp, state, value } = sampleOf(record, line!, reading);
          return { timestamp, state, value };
        }),
      };
    },
  );

  // What a meter has counted in the last minutes, and its price
  cloud.oldCabinet('v1/task/counter_expenses', ['object_id', 'period'], ({ user: { oldHome }, params }) => {
    const { object_id: id, period } = params;
    // The period is a number of minutes. Zero is refused, as are ids or periods sent as strings.
    if (!Number.isInteger(id) || !Number.isInteger(period) || Number(period) <= 0) return refuseOld('malformed');
    const record = recordOf(oldHome, id);
    // If several lines are in kW, the last one counts.
    const power = oldLinesOf(record).findLast(({ unit }) => unit === 'kW');
    if (!power) return refuseOld('malformed');
    const to = Date.now();
    // Both ends are in the cloud's own time, without the clock offset, because the period ends now
    // and the times of the readings are not used. Faulty readings and values from 1000 up are
    // dropped so that they do not distort the mean.
    const readings = oldHome.past
      .readings(record, power, to - Number(period) * minute, to, minute * Math.ceil(Number(period) / maxReadings))
      .filter(({ value, isFault }) => !isFault && value < 1000);
    // Dividing by at least 1 makes the mean 0 instead of NaN when no reading is left.
    const meanPower = readings.reduce((sum, { value }) => sum + value, 0) / Math.max(1, readings.length);
    // Minutes become hours here: a mean of 2 kW over 90 minutes is 2 * 90 / 60 = 3 kWh, which at a
    // price of 5 costs 15. The cost is worked out from the unrounded energy, and without a price
    // it is 0.
    const energy = (meanPower * Number(period)) / 60;
    const price = readJsonPath(['lk_settings', 'tariff_1', 'price'], record, 'number') ?? 0;
    return { period_expense: Number(energy.toFixed(3)), period_price: Number((energy * price).toFixed(2)) };
  });
}

/** For devices that are on or off, "state" has the code; for all others, "value" has the reading or state. */
function sampleOf(record: JsonMap, line: OldLine, reading: OldReading) {
  const { time: timestamp, value } = reading;
  const isOnOrOff = line.onState !== undefined;
  // An on-or-off device with code 7 gives value 1 and state 7. A reading of 21.5 gives value 21.5
  // and state 0, while a line in the style of states gives its state as the value and 1 as the
  // state.
  return {
    timestamp,
    value: isOnOrOff ? 1 : value,
    state: isOnOrOff ? value : Number(line.style === styles.states),
    ...sensorErrorOf(record, line, reading),
  };
}
