import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { type AnswerMap, checkNames, pageOf, refuse } from '../answers';
import type { Cloud } from '../cloud';
import { linesOf } from '../habits';
import type { Home } from '../home';
import type { Past, Span } from '../past';
import type { Stream } from '../streams';

const step = 60;
const day = 24 * 3600;
const newsTime = 3000;
const now = () => Math.floor(Date.now() / 1000);
const hundredths = (value: number) => Math.round(100 * value);

/** Types of points. "Frequent" means too many changes to list. */
const marks = { nothing: 0, value: 1, frequent: 2 };
const markOf = ({ value, isFrequent }: Span) =>
  isFrequent ? marks.frequent : value === undefined ? marks.nothing : marks.value;
const stateLine = 1;

interface Wanted {
  object: JsonMap;
  lines: number[];
}

/** Parses "graphs": objects, each with its chart lines as strings. Unknown ones are left out. */
function wantedIn(home: Home, text: Json | undefined): Wanted[] {
  const isGood = (entry: Json): entry is { object_id: number; index: string[] } =>
    isJsonMap(entry) &&
    Number.isInteger(entry.object_id) &&
    Array.isArray(entry.index) &&
    entry.index.length > 0 &&
    entry.index.every((line) => typeof line === 'string' && /^\d+$/.test(line));
  let list: Json;
  try {
    list = JSON.parse(String(text)) as Json;
  } catch {
    throw refuse(1001);
  }
  if (!Array.isArray(list) || !list.length || !list.every(isGood)) throw refuse(1001);
  return list.flatMap(({ object_id: id, index }) => {
    const object = home.objects.get(id);
    if (!object) return [];
    const known = linesOf(object);
    return { object, lines: index.map(Number).filter((line) => known.includes(line)) };
  });
}

/** Parses parameters that are integers as strings. Only "graphs" may come along. */
function numbersIn(params: JsonMap, names: readonly string[]): number[] {
  const { graphs: _, ...others } = params;
  const isGood = names.every((name) => /^-?\d{1,11}$/.test(String(others[name])));
  if (!isGood || Object.keys(others).length !== names.length) throw refuse(1001);
  return names.map((name) => Number(others[name]));
}

const linesByObject = (wanted: readonly Wanted[], tell: (object: JsonMap, line: number) => AnswerMap | undefined) =>
  Object.fromEntries(
    wanted.map(({ object, lines }) => [
      Number(object.id),
      Object.fromEntries(lines.map((line) => [line, tell(object, line)])),
    ]),
  );

/** The average, lowest and highest reading of each step. */
function readings(past: Past, object: JsonMap, line: number, begin: number, end: number): AnswerMap {
  const block = { types: [] as number[], avg: [] as number[], min: [] as number[], max: [] as number[] };
  for (let time = begin; time < end; time += step) {
    const value = past.valueAt(object, line, 1000 * time);
    block.types.push(value === undefined ? marks.nothing : marks.value);
    if (value === undefined) continue;
    const spread = past.isSet(object, line) ? 0 : (0.05 + 0.004 * Math.abs(value)) * (1.2 + Math.sin(time / 500));
    block.avg.push(hundredths(value));
    block.min.push(hundredths(value - spread));
    block.max.push(hundredths(value + spread));
  }
  return block;
}

/** When states begin, each in steps since the one before. Several in one step count as frequent changes. */
function states(past: Past, object: JsonMap, begin: number, end: number): AnswerMap {
  const byStep = new Map<number, Span>();
  for (const span of past.spans(object, 1000 * begin, 1000 * end)) {
    const at = Math.floor((span.from / 1000 - begin) / step);
    byStep.set(at, byStep.has(at) ? { from: span.from, isFrequent: true } : span);
    // "Frequent" covers this step only
    if (byStep.get(at)!.isFrequent && !span.isFrequent) byStep.set(at + 1, span);
  }
  return changesAt(byStep);
}

function changesAt(spans: ReadonlyMap<number, Span>): AnswerMap {
  const times = [...spans.keys()];
  return {
    time: times.map((time, index) => time - (times[index - 1] ?? 0)),
    types: [...spans.values()].map(markOf),
    statuses: [...spans.values()].flatMap(({ value }) => value ?? []),
  };
}

/** The history that a live chart begins with. Times are in seconds, each since the one before. */
function soFar(past: Past, object: JsonMap, line: number, begin: number, end: number): AnswerMap {
  if (line === stateLine) {
    const spans = past.spans(object, 1000 * begin, 1000 * end);
    return changesAt(new Map(spans.map((span) => [Math.floor(span.from / 1000) - begin, span])));
  }
  const block = { time: [] as number[], types: [] as number[], values: [] as number[] };
  let last = begin;
  for (let time = begin; ; time = Math.min(end, time + step)) {
    const value = past.valueAt(object, line, 1000 * time);
    if (value !== undefined || block.types.at(-1) !== marks.nothing) {
      block.time.push(time - last);
      block.types.push(value === undefined ? marks.nothing : marks.value);
      if (value !== undefined) block.values.push(hundredths(value));
      last = time;
    }
    if (time >= end) return block;
  }
}

/** Sends the history until now, then new points every few seconds. */
function follow(stream: Stream, home: Home, wanted: readonly Wanted[], begin: number): () => void {
  const told = new Map<string, string>();
  const news = (object: JsonMap, line: number): AnswerMap | undefined => {
    const time = now();
    const span: Span =
      line === stateLine
        ? home.past.spans(object, 1000 * time, 1000 * time + 1)[0]!
        : { from: time, value: home.past.valueAt(object, line, Date.now()) };
    const value = line === stateLine || span.value === undefined ? span.value : hundredths(span.value);
    const key = `${String(object.id)}.${line}`;
    const sample = `${markOf(span)} ${value}`;
    if (told.get(key) === sample) return undefined;
    told.set(key, sample);
    return { points: [[markOf(span), time, value]] };
  };

  const end = now();
  const tell = (object: JsonMap, line: number) => ({ intervals: soFar(home.past, object, line, begin, end) });
  stream.send('create', { time: { begin, end }, graphs: linesByObject(wanted, tell) });
  linesByObject(wanted, news);
  const timer = setInterval(() => {
    const graphs = Object.entries(linesByObject(wanted, news));
    const changed = graphs.filter(([, lines]) => Object.values(lines).some(Boolean));
    if (changed.length) stream.send('update', { graphs: Object.fromEntries(changed) });
  }, newsTime);
  // Readings change only while the home is watched
  const leave = home.watch(() => {});
  return () => {
    clearInterval(timer);
    leave();
  };
}

/** Routes for charts and telemetry. */
export function history(cloud: Cloud) {
  cloud.newCabinet('GET', 'graphs', ({ user: { home }, params }) => {
    const [begin = 0, end = 0] = numbersIn(params, ['raraz', 'end', 'timezone']);
    if (begin >= end) return refuse(1001);
    const tell = (object: JsonMap, line: number) => ({
      intervals:
        line === stateLine ? states(home.past, object, begin, end) : readings(home.past, object, line, begin, end),
    });
    return { time: { begin, end }, step, graphs: linesByObject(wantedIn(home, params.graphs), tell) };
  });

  cloud.newCabinet('GET', 'sse/graphs/real_time', (exchange) => {
    const { home } = exchange.user;
    const [begin = 0] = numbersIn(exchange.params, ['raraz', 'timezone']);
    const wanted = wantedIn(home, exchange.params.graphs);
    if (begin >= now()) return refuse(1001);
    return cloud.streams.start(exchange, (stream) => follow(stream, home, wanted, begin));
  });

  // Readings every ten minutes, states when they change
  cloud.newCabinet('GET', 'telemetry', ({ user: { home }, params }) => {
    checkNames(params, 'object_id', 'order_by', 'order', 'page', 'per_page', 'raraz', 'end', 'line_index');
    if (params.order_by !== 'created_at' || !['asc', 'desc'].includes(String(params.order))) return refuse(1001);
    const object = home.objects.get(Number(params.object_id));
    if (!object) return refuse(5011);
    const end = Math.min(Number(params.end ?? now()), now());
    const begin = Number(params.raraz ?? end - day);
    const lines = params.line_index === undefined ? linesOf(object) : String(params.line_index).split(',').map(Number);
    const points: AnswerMap[] = [];
    const often = 10 * step;
    for (const line of lines)
      if (line === stateLine)
        for (const { from, value } of home.past.spans(object, 1000 * begin, 1000 * end))
          points.push({ created_at: Math.floor(from / 1000), line_index: line, value: null, status: value ?? null });
      else
        for (let time = Math.ceil(begin / often) * often; time <= end; time += often) {
          const value = home.past.valueAt(object, line, 1000 * time);
          if (value !== undefined) points.push({ created_at: time, line_index: line, value, status: null });
        }
    const direction = params.order === 'asc' ? 1 : -1;
    points.sort((one, other) => direction * (Number(one.created_at) - Number(other.created_at)));
    const { shown, pagination } = pageOf(points, params);
    return { content: { points: shown, pagination } };
  });
}
