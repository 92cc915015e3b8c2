import { boardPeriods, type ChartPeriod, chartPeriods } from '../../core/charts/periodHistory';
import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { mergeChanges } from '../../core/json/merge';
import { parseCloudJson } from '../../core/json/order';
import { mapsAt, readJsonPath } from '../../core/json/read';
import { type BoardObject, type KnownObjects, linesOf } from './boardLines';

/** The objects that a board compares. Immutable. */
export interface GraphBoard {
  id: string;
  objects: readonly BoardObject[];
  /** Lines by object id. An object without an entry isn't on the chart. */
  chosen: ReadonlyMap<number, readonly number[]>;
  period: ChartPeriod;
  /** The board as the account stores it; undefined until the board has been filled. */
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

/** Reads the account's boards: at least one, which may be empty. Invalid ones are left out. */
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
    // Older boards have no list of states, and showed the first one.
    const first = () => linesOf(object, known).find(({ series }) => series.kind === 'band')?.line ?? [];
    chosen.set(objectId, [...new Set([...values, ...(states.get(objectId) ?? [first()].flat())])]);
  }
  // Other clients store every period in hours.
  const isStored = (other: ChartPeriod) => saved.period === periodCode(other) || saved.period === `${hoursOf(other)}h`;
  return { id, objects, chosen, period: periods.find(isStored) ?? day, saved };
}

/** Reads the only board that old versions kept on the phone; undefined if it is empty. */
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

/** Writes a board for the account. Keeps unknown members, and the lines of objects that aren't loaded. */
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
 * A three-way merge, object by object: applies what the user has changed since `read` to the boards now `stored`. New
 * boards without room there are returned in `leftOut`.
 */
export function mergeBoards(read: Json | undefined, boards: readonly GraphBoard[], stored: Json | undefined) {
  const before = recordsOf(mapsAt([], read).map(({ id, saved }) => ({ id, saved })));
  const after = recordsOf(boards.map(({ id, saved }) => ({ id, saved })));
  const now = recordsOf(mapsAt([], stored));
  // Boards beyond these were never shown, so the user hasn't removed them.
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

/** Whether objects, lines and period are the same. */
export function isSameBoard(one: GraphBoard, other: GraphBoard): boolean {
  const contentOf = ({ objects, chosen, period }: GraphBoard) =>
    JSON.stringify([
      objects.map(({ id }) => id),
      Array.from(chosen, ([id, lines]) => [id, lines.toSorted((a, b) => a - b)]),
      period.name,
    ]);
  return contentOf(one) === contentOf(other);
}

/** The prefix keeps JavaScript from reordering numeric keys. */
const keyOf = (id: Json | undefined) => `_${id}`;

/** Boards and their lists as maps by id, so that `mergeChanges` merges each object by itself. */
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

/** The objects of a board, without those whose type has no lines. */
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
