import type { OldCabinetClient } from '../../api/oldCabinet';
import type { Json, JsonMap } from '../../json/json';
import { mapsAt, readJsonPath } from '../../json/read';
import { translate } from '../../texts/translate';

/** One reading of a controller, at a time of the controller's own clock. */
export interface Reading {
  time: number;
  value?: number;
  /** The code of the state. */
  code?: number;
  /** Whether the value is outside the sensor's limits. */
  isAlarm?: boolean;
  /** Whether the cloud has filled a gap with it. */
  isFiller?: boolean;
  /** The code of the sensor's error, instead of a value. */
  fault?: number;
  /** The controller's description of an error, in lines. */
  error?: string;
  /** Whether there was no reading at this time. The legend then has no text, instead of a dash. */
  isBlank?: boolean;
}

export interface RecordedLine {
  object: number;
  index: number;
  isStates: boolean;
  /** Whether each value holds until the next one. */
  isStepped: boolean;
  /** Oldest first. */
  readings: readonly Reading[];
}

export interface HistoryQuery {
  objects: readonly number[];
  from: number;
  to: number;
}

type Client = Pick<OldCabinetClient, 'legacyRequest'>;

const second = 1000;
/** Also requested before the chart's start, to know what held there. */
const lead = 15 * 60 * second;
/** The numbers that stand for a missing value. */
const missingValues = [32767, 3276];
/** The cloud's types of points; others are plain values. */
const pointTypes = { fault: 1, noConnection: 2, alarm: 6, state: 7 };
/** The cloud's codes for how a line is drawn. */
const styles = { plain: 1, stepped: 2, states: 4, unseen: 5 };
/** The styles that large cards show. Others, such as lines of two states, would only stretch the scale. */
const largeCardStyles: readonly (number | undefined)[] = [styles.plain, styles.stepped, styles.states];

const numberIn = (map: Json | undefined, name: string) => {
  const value = readJsonPath([name], map, 'number');
  return value === undefined || missingValues.includes(value) ? undefined : value;
};
const integerIn = (map: Json | undefined, name: string) => readJsonPath([name], map, 'integer');

/** Requests the charts that the cloud keeps ready for some objects. */
export async function fetchStoredLines(
  client: Client,
  query: HistoryQuery,
  isForSmallCard: boolean,
): Promise<RecordedLine[]> {
  const params = {
    charts: query.objects.map((id) => ({ object_id: id })),
    timestamp_end: query.to,
    timestamp_raraz: query.from - (isForSmallCard ? 0 : lead),
  };
  const path = 'v1/history/static_charts_val';
  const response = await client.legacyRequest(path, { params, version: 1, quiet: true, timeout: 60 * second });
  const lines = query.objects.flatMap((object) =>
    mapsAt(['charts'], response[object])
      .map((line) => readStoredLine(object, line, isForSmallCard))
      .filter((line) => line !== undefined),
  );
  // Of two lines with the same number, the later one counts.
  return [...new Map(lines.map((line) => [`${line.object}-${line.index}`, line])).values()];
}

function readStoredLine(object: number, line: JsonMap, isForSmallCard: boolean): RecordedLine | undefined {
  const { chart } = line;
  const index = integerIn(line, 'index');
  const style = integerIn(chart, 'style');
  const isShown = isForSmallCard ? style !== styles.unseen : largeCardStyles.includes(style);
  if (index === undefined || !isShown) return undefined;
  const points = mapsAt(['points'], chart);
  const isStates = style === styles.states || points.some((point) => integerIn(point, 'type') === pointTypes.state);
  const readings = inOrder(points.map((point) => readPoint(point, isStates)));
  return { object, index, isStates, isStepped: style === styles.stepped, readings };
}

function readPoint(point: JsonMap, isStates: boolean): Reading | undefined {
  const time = integerIn(point, 'timestamp');
  if (time === undefined) return undefined;
  const type = integerIn(point, 'type');
  const isFiller = readJsonPath(['fake'], point, 'boolean') ?? false;
  if (type === pointTypes.noConnection) return { time, isFiller, isBlank: true };
  const value = numberIn(point, 'value');
  if (type === pointTypes.fault) return { time, fault: value, isFiller };
  if (!isStates) return { time, value, isFiller, isAlarm: type === pointTypes.alarm };
  const description = readJsonPath(['error', 'error_description'], point, 'map');
  const fault = readJsonPath(['status'], description, 'boolean') && readJsonPath(['code'], description, 'text');
  const error = fault ? `${translate('Error')} ${fault}` : undefined;
  return { time, value, code: value === undefined ? undefined : Math.trunc(value), isFiller, error };
}

/** Requests the samples of some objects, with their states. With `isSingle`, each has one line, with the index 1. */
export async function fetchSampledLines(
  client: Client,
  { objects, from, to }: HistoryQuery,
  isSingle: boolean,
): Promise<RecordedLine[]> {
  const answers = await Promise.all(
    objects.map(async (object) => {
      const params = { timestamp_raraz: from, timestamp_end: to, charts: [{ object_id: String(object) }] };
      const response = await client.legacyRequest('history/charts', { params, quiet: true, timeout: 90 * second });
      // The request names one object, so all charts are its own, whatever the member that holds them is called.
      const lines = Object.values(response).flatMap((member) => mapsAt(['charts'], member));
      return lines.flatMap((line): RecordedLine[] => {
        const index = isSingle ? 1 : integerIn(line, 'index');
        if (index === undefined) return [];
        const readings = inOrder(mapsAt(['values'], line).map(readSample));
        return [{ object, index, isStates: false, isStepped: false, readings }];
      });
    }),
  );
  return answers.flat();
}

function readSample(sample: JsonMap): Reading | undefined {
  const time = integerIn(sample, 'timestamp');
  if (time === undefined) return undefined;
  const description = readJsonPath(['error', 'error_description'], sample, 'map');
  const errorTexts = [
    readJsonPath(['code'], description, 'text'),
    ...(readJsonPath(['common'], description, 'texts') ?? []),
  ];
  const error = errorTexts.filter(Boolean).join('\n') || undefined;
  const value = error ? undefined : numberIn(sample, 'value');
  return { time, value, code: integerIn(sample, 'state'), error, isBlank: value === undefined && !error };
}

function inOrder(readings: (Reading | undefined)[]): Reading[] {
  return readings.filter((reading) => reading !== undefined).sort((one, other) => one.time - other.time);
}

/** Joins a line from two responses. Where they overlap, the earlier one counts, except for its fillers. */
export function joinReadings(earlier: readonly Reading[], later: readonly Reading[]): readonly Reading[] {
  const lastReal = earlier.findLastIndex(({ isFiller }) => !isFiller);
  const lastRealTime = earlier[lastReal]?.time ?? -Infinity;
  const newReadings = later.filter(({ time }) => time > lastRealTime);
  if (!newReadings.length) return earlier;
  const keptReadings =
    lastReal < 0 ? earlier.filter(({ time }) => time < newReadings[0]!.time) : earlier.slice(0, lastReal + 1);
  return withoutRepeatedFillers([...keptReadings, ...newReadings]);
}

/** Drops fillers that equal both their neighbours, which would otherwise pile up with each refresh. */
function withoutRepeatedFillers(readings: readonly Reading[]): readonly Reading[] {
  return readings.filter(({ isFiller, value, fault }, index) => {
    const [before, after] = [readings[index - 1], readings[index + 1]];
    const isSame = (other: Reading | undefined) => !!other && other.value === value && other.fault === fault;
    return !isFiller || !isSame(before) || !isSame(after);
  });
}

/** Drops fillers that have only fillers as neighbours. */
export function withoutIsolatedFillers(readings: readonly Reading[]): readonly Reading[] {
  const isReal = (reading: Reading | undefined) => !!reading && !reading.isFiller;
  return readings.filter(
    (reading, index) => isReal(reading) || isReal(readings[index - 1]) || isReal(readings[index + 1]),
  );
}
