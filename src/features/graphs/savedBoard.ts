import { boardPeriods, type ChartPeriod, chartPeriods } from '../../core/charts/periodHistory';
import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { mergeChanges } from '../../core/json/merge';
import { parseCloudJson } from '../../core/json/order';
import { mapsAt, readJsonPath } from '../../core/json/read';
import { type BoardObject, type KnownObjects, linesOf } from './boardLines';

/** What a board compares. It is replaced as a whole, never changed. */
export interface GraphBoard {
  id: string;
  objects: readonly BoardObject[];
  /** By object, its lines on the chart; an object without an entry stands beside it. */
  chosen: ReadonlyMap<number, readonly number[]>;
  period: ChartPeriod;
  /** As the account keeps it; undefined until the board has been filled. */
  saved?: JsonMap;
}

export const largestBoardCount = 4;

const periods = [...chartPeriods, ...boardPeriods];
const [day] = boardPeriods as [ChartPeriod];
const hoursOf = ({ duration }: ChartPeriod) => Math.trunc(duration / 3_600_000);

function periodCode(period: ChartPeriod): string {
  const hours = hoursOf(period);
  return hours === 168 || hours === 336 ? `${hours / 24}d` : `${hours}h`;
}

export const emptyBoard = (id: string): GraphBoard => ({ id, objects: [], chosen: new Map(), period: day });

/** The account's boards: at least one, which may be empty. What can't be read is left out. */
export function parseBoards(stored: Json | undefined, known: KnownObjects): GraphBoard[] {
  if (isJsonMap(stored) && Array.isArray(stored.objects)) {
    const board = { ...readOldBoard(stored), id: 'main' };
    return [{ ...board, saved: storeBoard(board, known) }];
  }
  const boards = new Map<string, GraphBoard>();
  for (const { id, saved } of mapsAt([], stored))
    if (typeof id === 'string' && !boards.has(id) && boards.size < largestBoardCount)
      boards.set(id, parseBoard(id, isJsonMap(saved) ? saved : undefined, known));
  return boards.size ? [...boards.values()] : [emptyBoard('main')];
}

export function parseBoard(id: string, saved: JsonMap | undefined, known: KnownObjects): GraphBoard {
  if (!saved) return emptyBoard(id);
  const objects = objectsIn(saved.extra);
  const states = linesIn(saved.bands);
  const chosen = new Map<number, readonly number[]>();
  for (const [objectId, values] of linesIn(saved.chosen)) {
    const object = objects.find((other) => other.id === objectId);
    if (!object) continue;
    // Older boards knew no states and showed the first one.
    const first = () => linesOf(object, known).find(({ series }) => series.kind === 'band')?.line ?? [];
    chosen.set(objectId, [...new Set([...values, ...(states.get(objectId) ?? [first()].flat())])]);
  }
  // Others write each period in hours.
  const isStored = (other: ChartPeriod) => saved.period === periodCode(other) || saved.period === `${hoursOf(other)}h`;
  return { id, objects, chosen, period: periods.find(isStored) ?? day, saved };
}

/** The one board that old versions kept on the phone; undefined when there is nothing on it. */
export function parseOldBoard(text: string | undefined, known: KnownObjects): GraphBoard | undefined {
  let stored: Json;
  try {
    stored = parseCloudJson(text ?? 'null');
  } catch {
    return undefined;
  }
  const [first] = mapsAt([], stored);
  const board = first ? parseBoard('old', readJsonPath(['saved'], first, 'map'), known) : readOldBoard(stored);
  return board.objects.length ? board : undefined;
}

function readOldBoard(stored: Json): GraphBoard {
  if (!isJsonMap(stored)) return emptyBoard('old');
  const objects = objectsIn(stored.objects);
  const chosen = [...linesIn(stored.chosen)].filter(([id]) => objects.some((object) => object.id === id));
  const period = periods.find(({ name }) => name === stored.period) ?? day;
  return { id: 'old', objects, chosen: new Map(chosen), period };
}

/** What the account is to keep. Members that the app doesn't know stay, and so do the lines of unknown objects. */
export function storeBoard({ objects, chosen, period, saved }: GraphBoard, known: KnownObjects): JsonMap {
  const before = mapsAt([], saved?.extra);
  const extra = objects.map((object) => ({ ...before.find(({ id }) => id === object.id), ...object }));
  const pairs = (key: 'chosen' | 'bands', kind: 'line' | 'band') =>
    [...chosen].flatMap(([id, lines]): Json[] => {
      const object = objects.find((other) => other.id === id);
      if (!object) return [];
      const isKept = !known.has(id) && linesIn(saved?.chosen).has(id);
      if (isKept) return pairsIn(saved?.[key]).filter((pair) => pair[0] === id);
      const offered = new Set(linesOf(object, known).flatMap(({ line, series }) => (series.kind === kind ? line : [])));
      return [[id, lines.filter((line) => offered.has(line))]];
    });
  return {
    ...saved,
    extra,
    chosen: pairs('chosen', 'line'),
    bands: pairs('bands', 'band'),
    period: periodCode(period),
  };
}

/**
 * What the account is to keep from now on: `stored`, changed as the user has changed what was `read`. Each object on a
 * board counts for itself. A new board is left out if there is no room; those that the account has already stay.
 */
export function mergeBoards(read: Json | undefined, boards: readonly GraphBoard[], stored: Json | undefined) {
  const before = recordsOf(mapsAt([], read).map(({ id, saved }) => ({ id, saved })));
  const after = recordsOf(boards.map(({ id, saved }) => ({ id, saved })));
  const now = recordsOf(mapsAt([], stored));
  // The rest has never been shown.
  const shown = Object.fromEntries(Object.entries(before).slice(0, largestBoardCount));
  const merged = Object.entries(mergeChanges(shown, after, now)!);
  const staying = merged.filter(([key]) => Object.hasOwn(now, key)).length;
  const list = merged.slice(0, Math.max(staying, largestBoardCount));
  const leftOut = new Set(merged.slice(list.length).map(([key]) => key));
  return {
    list: list.map(([, record]) => withLists(record as JsonMap, (map) => (isJsonMap(map) ? Object.values(map) : map))),
    leftOut: boards.filter(({ id }) => leftOut.has(keyOf(id))),
  };
}

/** Whether two boards show the same. */
export function isSameBoard(one: GraphBoard, other: GraphBoard): boolean {
  const contentOf = ({ objects, chosen, period }: GraphBoard) =>
    JSON.stringify([
      objects.map(({ id }) => id),
      Array.from(chosen, ([id, lines]) => [id, lines.toSorted((a, b) => a - b)]),
      period.name,
    ]);
  return contentOf(one) === contentOf(other);
}

/** Keys that look like numbers would lose their order. */
const keyOf = (id: Json | undefined) => `_${id}`;

/** Boards by their ids, with what they keep of each object by the object's id. */
function recordsOf(boards: readonly { id?: Json; saved?: Json }[]): JsonMap {
  const idOf = (item: Json) => (Array.isArray(item) ? item[0] : isJsonMap(item) ? item.id : undefined);
  const byObject = (list: Json) =>
    Array.isArray(list) ? Object.fromEntries(list.map((item) => [keyOf(idOf(item)), item])) : list;
  return Object.fromEntries(
    boards.flatMap((board) => (typeof board.id === 'string' ? [[keyOf(board.id), withLists(board, byObject)]] : [])),
  );
}

function withLists({ saved, ...board }: { id?: Json; saved?: Json }, change: (list: Json) => Json): JsonMap {
  if (!isJsonMap(saved)) return board;
  const lists = ['extra', 'chosen', 'bands'].flatMap((key) =>
    saved[key] === undefined ? [] : [[key, change(saved[key])]],
  );
  return { ...board, saved: { ...saved, ...Object.fromEntries(lists) } };
}

const pairsIn = (value: Json | undefined): Json[][] =>
  Array.isArray(value) ? value.filter((pair): pair is Json[] => Array.isArray(pair) && pair.length === 2) : [];

const isNumber = (value: Json | undefined): value is number => typeof value === 'number';

/** An object whose type has no lines can't be on a board. */
function objectsIn(value: Json | undefined): BoardObject[] {
  const objects = mapsAt([], value).map((object) => ({
    id: readJsonPath(['id'], object, 'integer') ?? -1,
    name: readJsonPath(['name'], object, 'text') ?? '',
    type: readJsonPath(['type'], object, 'integer') ?? -1,
  }));
  const isFirst = ({ id }: BoardObject, at: number) => objects.findIndex((other) => other.id === id) === at;
  return objects.filter((object, at) => isFirst(object, at) && linesOf(object, new Map()).length > 0);
}

function linesIn(value: Json | undefined): Map<number, number[]> {
  const lines = new Map<number, number[]>();
  for (const [id, own] of pairsIn(value))
    if (isNumber(id) && Array.isArray(own)) lines.set(Math.trunc(id), own.filter(isNumber).map(Math.trunc));
  return lines;
}
