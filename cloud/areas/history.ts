/*
 * Answers requests for charts, live charts and telemetry from the past of a home. Request times
 * are in seconds and are multiplied by 1000 for calls to Past. The state line goes through spans,
 * which tell when a state began, and other lines are sampled with valueAt at fixed steps. Chart
 * answers hold parallel lists in which unknown points have a type but no value, so a reader must
 * walk the types to match values to times. A live chart sends its history once and then follows
 * the same lines with a timer.
 */
import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { type AnswerMap, allowOnly, pageOf, refuse } from '../answers';
import { linesOf, stateLine } from '../chartLines';
import type { Cloud } from '../cloud';
import type { Home } from '../home';
import type { Past, Span } from '../past';
import type { Stream } from '../streams';

const stepSeconds = 60;
const day = 24 * 3600;
const updateInterval = 3000;
const now = () => Math.floor(Date.now() / 1000);
/**
 * Chart values travel as whole hundredths, so 21.456 becomes 2146. Telemetry sends its values
 * unscaled.
 */
const hundredths = (value: number) => Math.round(100 * value);

/** Types of points. "Frequent" means too many changes to list. */
const pointTypes = { nothing: 0, value: 1, frequent: 2 };
function pointTypeOf({ value, isFrequent }: Span): number {
  // Must come first, as a frequent span may lack a value and would then pass for an unknown one.
  if (isFrequent) return pointTypes.frequent;
  return value === undefined ? pointTypes.nothing : pointTypes.value;
}

interface ChartRequest {
  object: JsonMap;
  lines: number[];
}

/** Parses "graphs": objects, each with its chart lines as strings. Unknown ones are left out. */
function chartRequestsIn(home: Home, text: Json | undefined): ChartRequest[] {
  const isValid = (entry: Json): entry is { object_id: number; index: string[] } =>
    isJsonMap(entry) &&
    Number.isInteger(entry.object_id) &&
    Array.isArray(entry.index) &&
    entry.index.length > 0 &&
    entry.index.every((line) => typeof line === 'string' && /^\d+$/.test(line));
  let charts: Json;
  try {
    charts = JSON.parse(String(text)) as Json;
  } catch {
    // Thrown, not returned, because the caller would take a returned refusal for the list of
    // charts.
    throw refuse('invalidParameters');
  }
  if (!Array.isArray(charts) || !charts.length || !charts.every(isValid)) throw refuse('invalidParameters');
  return charts.flatMap(({ object_id: id, index }) => {
    const object = home.objects.get(id);
    if (!object) return [];
    const objectLines = linesOf(object);
    // Lines that the object doesn't have are dropped, but the object stays, even with no lines
    // left.
    return { object, lines: index.map(Number).filter((line) => objectLines.includes(line)) };
  });
}

/** Parses parameters that are integers as strings. Only "graphs" may come along. */
function numbersIn(params: JsonMap, names: readonly string[]): number[] {
  const { graphs: _, ...numberParams } = params;
  const isValid = names.every((name) => /^-?\d{1,11}$/.test(String(numberParams[name])));
  // The pattern has already refused missing names, which read as "undefined". With those ruled
  // out, a differing count means that an unknown parameter came along.
  if (!isValid || Object.keys(numberParams).length !== names.length) throw refuse('invalidParameters');
  return names.map((name) => Number(numberParams[name]));
}

const linesByObject = (
  chartRequests: readonly ChartRequest[],
  describeLine: (object: JsonMap, line: number) => AnswerMap,
) =>
  Object.fromEntries(
    chartRequests.map(({ object, lines }) => [
      Number(object.id),
      Object.fromEntries(lines.map((line) => [line, describeLine(object, line)])),
    ]),
  );

/** The average, lowest and highest reading of each step. */
function readingIntervals(past: Past, object: JsonMap, line: number, begin: number, end: number): AnswerMap {
  const intervals = { types: [] as number[], avg: [] as number[], min: [] as number[], max: [] as number[] };
  // The end is exclusive: a range of 180 seconds gives three steps, at 0, 60 and 120 seconds after
  // the beginning.
  for (let time = begin; time < end; time += stepSeconds) {
    const value = past.valueAt(object, line, 1000 * time);
    intervals.types.push(value === undefined ? pointTypes.nothing : pointTypes.value);
    // Skips the value lists only, after the type has been added. Readings of 20, unknown and 21
    // give the types [1, 0, 1] but the averages [2000, 2100].
    if (value === undefined) continue;
    // The sine makes the spread vary over time, yet the last factor stays between 0.2 and 2.2, so
    // the lowest reading can't pass the highest. A reading of 20 gets a spread of about 0.03 to
    // 0.29. A setting has none, and its three values are equal.
    const spread = past.isSetting(object, line) ? 0 : (0.05 + 0.004 * Math.abs(value)) * (1.2 + Math.sin(time / 500));
    intervals.avg.push(hundredths(value));
    intervals.min.push(hundredths(value - spread));
    intervals.max.push(hundredths(value + spread));
  }
  return intervals;
}

/** When states begin, each in steps since the one before. Several in one step count as frequent changes. */
function stateIntervals(past: Past, object: JsonMap, begin: number, end: number): AnswerMap {
  // Keys are steps since the beginning. They must be added in order of time, since stateChanges
  // takes the differences between neighbours in the order of insertion.
  const byStep = new Map<number, Span>();
  for (const span of past.spans(object, 1000 * begin, 1000 * end)) {
    const stepIndex = Math.floor((span.from / 1000 - begin) / stepSeconds);
    // With states A at 10 s and B at 30 s, step 0 first holds A and then turns frequent, without a
    // value. B is then entered at step 1, so that the state which lasts isn't lost.
    byStep.set(stepIndex, byStep.has(stepIndex) ? { from: span.from, isFrequent: true } : span);
    // "Frequent" covers this step only
    if (byStep.get(stepIndex)!.isFrequent && !span.isFrequent) byStep.set(stepIndex + 1, span);
  }
  return stateChanges(byStep);
}

function stateChanges(spans: ReadonlyMap<number, Span>): AnswerMap {
  const times = [...spans.keys()];
  // The first time counts from zero, so the keys 0, 3 and 4 become 0, 3 and 1. Spans without a
  // value add no status, which makes that list shorter than the types.
  return {
    time: times.map((time, index) => time - (times[index - 1] ?? 0)),
    types: [...spans.values()].map(pointTypeOf),
    statuses: [...spans.values()].flatMap(({ value }) => value ?? []),
  };
}

/** The history that a live chart begins with. Times are in seconds, each since the one before. */
function liveHistory(past: Past, object: JsonMap, line: number, begin: number, end: number): AnswerMap {
  if (line === stateLine) {
    const spans = past.spans(object, 1000 * begin, 1000 * end);
    // Keys are whole seconds here, not steps. Of several spans that begin within one second, the
    // last one stays.
    return stateChanges(new Map(spans.map((span) => [Math.floor(span.from / 1000) - begin, span])));
  }
  const intervals = { time: [] as number[], types: [] as number[], values: [] as number[] };
  let lastTime = begin;
  // The last step is cut short to land on the end: a range of 150 seconds is read at 0, 60, 120
  // and 150.
  for (let time = begin; ; time = Math.min(end, time + stepSeconds)) {
    const value = past.valueAt(object, line, 1000 * time);
    // A run of unknown readings is stored as one point, at its start. Readings of 20, unknown,
    // unknown and 21, a minute apart, give the times [0, 60, 120], the types [1, 0, 1] and the
    // values [2000, 2100].
    if (value !== undefined || intervals.types.at(-1) !== pointTypes.nothing) {
      intervals.time.push(time - lastTime);
      intervals.types.push(value === undefined ? pointTypes.nothing : pointTypes.value);
      if (value !== undefined) intervals.values.push(hundredths(value));
      lastTime = time;
    }
    if (time >= end) return intervals;
  }
}

/** The type of a chart line's current point, and its value if it is known. */
function currentPoint(past: Past, object: JsonMap, line: number): [type: number, value: number | undefined] {
  if (line === stateLine) {
    // Asks for a window of one millisecond, for which spans must return at least one entry.
    const [span] = past.spans(object, 1000 * now(), 1000 * now() + 1);
    return [pointTypeOf(span!), span!.value];
  }
  const value = past.valueAt(object, line, Date.now());
  return value === undefined ? [pointTypes.nothing, undefined] : [pointTypes.value, hundredths(value)];
}

/** Sends the history until now, then every few seconds the points of the lines that have changed. */
function streamChart(stream: Stream, home: Home, chartRequests: readonly ChartRequest[], begin: number): () => void {
  const end = now();
  const describeLine = (object: JsonMap, line: number) => ({
    intervals: liveHistory(home.past, object, line, begin, end),
  });
  stream.send('create', { time: { begin, end }, graphs: linesByObject(chartRequests, describeLine) });

  const followedLines = chartRequests.flatMap(({ object, lines }) =>
    lines.map((line) => ({ object, line, lastPoint: currentPoint(home.past, object, line) })),
  );
  const timer = setInterval(() => {
    const graphs: Record<number, Record<number, AnswerMap>> = {};
    for (const followed of followedLines) {
      const { object, line, lastPoint } = followed;
      const [type, value] = currentPoint(home.past, object, line);
      // Compares rounded values, so a change from 21.449 to 21.451 sends nothing.
      if (type === lastPoint[0] && value === lastPoint[1]) continue;
      followed.lastPoint = [type, value];
      (graphs[Number(object.id)] ??= {})[line] = { points: [[type, now(), value]] };
    }
    if (Object.keys(graphs).length) stream.send('update', { graphs });
  }, updateInterval);
  // Readings change only while the home is watched
  const unwatch = home.watch(() => {});
  return () => {
    // Both have to end together: a timer left running would go on sending to the stream, and the
    // home would stay watched.
    clearInterval(timer);
    unwatch();
  };
}

/** Readings every ten minutes, or states when they change. */
function telemetryPoints(past: Past, object: JsonMap, line: number, begin: number, end: number): AnswerMap[] {
  if (line === stateLine)
    return past.spans(object, 1000 * begin, 1000 * end).map(({ from, value }) => ({
      created_at: Math.floor(from / 1000),
      line_index: line,
      value: null,
      status: value ?? null,
    }));
  const points: AnswerMap[] = [];
  const step = 10 * stepSeconds;
  // Times are multiples of 600 seconds, whatever the beginning: 1250 starts at 1800. Requests with
  // different ranges thus get points at the same times. The end is inclusive.
  for (let time = Math.ceil(begin / step) * step; time <= end; time += step) {
    const value = past.valueAt(object, line, 1000 * time);
    if (value !== undefined) points.push({ created_at: time, line_index: line, value, status: null });
  }
  return points;
}

/** Routes for charts and telemetry. */
export function history(cloud: Cloud) {
  cloud.newCabinet('GET', 'graphs', ({ user: { home }, params }) => {
    const [begin = 0, end = 0] = numbersIn(params, ['raraz', 'end', 'timezone']);
    if (begin >= end) return refuse('invalidParameters');
    const describeLine = (object: JsonMap, line: number) => ({
      intervals:
        line === stateLine
          ? stateIntervals(home.past, object, begin, end)
          : readingIntervals(home.past, object, line, begin, end),
    });
    return {
      time: { begin, end },
      step: stepSeconds,
      graphs: linesByObject(chartRequestsIn(home, params.graphs), describeLine),
    };
  });

  cloud.newCabinet('GET', 'sse/graphs/real_time', (exchange) => {
    const { home } = exchange.user;
    const [begin = 0] = numbersIn(exchange.params, ['raraz', 'timezone']);
    // Parsed before the stream starts, so that bad parameters are refused without opening one.
    const chartRequests = chartRequestsIn(home, exchange.params.graphs);
    if (begin >= now()) return refuse('invalidParameters');
    return cloud.streams.start(exchange, (stream) => streamChart(stream, home, chartRequests, begin));
  });

  cloud.newCabinet('GET', 'telemetry', ({ user: { home }, params }) => {
    allowOnly(params, 'object_id', 'order_by', 'order', 'page', 'per_page', 'raraz', 'end', 'line_index');
    if (params.order_by !== 'created_at' || !['asc', 'desc'].includes(String(params.order)))
      return refuse('invalidParameters');
    const object = home.objects.get(Number(params.object_id));
    if (!object) return refuse('objectNotFound');
    const end = Math.min(Number(params.end ?? now()), now());
    const begin = Number(params.raraz ?? end - day);
    const lines = params.line_index === undefined ? linesOf(object) : String(params.line_index).split(',').map(Number);
    const points = lines.flatMap((line) => telemetryPoints(home.past, object, line, begin, end));
    const direction = params.order === 'asc' ? 1 : -1;
    // Sorted after the lines are merged and before paging, as a page would otherwise hold points
    // of one line first. Points of the same time keep the order of their lines.
    points.sort((one, other) => direction * (Number(one.created_at) - Number(other.created_at)));
    const { pageItems, pagination } = pageOf(points, params);
    return { content: { points: pageItems, pagination } };
  });
}
