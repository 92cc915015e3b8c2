import { boardPeriods, type ChartPeriod, chartPeriods } from '../../core/charts/periodHistory';
import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { mergeChanges } from '../../core/json/merge';
import { parseCloudJson } from '../../core/json/order';
import { mapsAt, readJsonPath } from '../../core/json/read';
import { type BoardObject, lineNumbers, type LoadedObjects, linesOf } from './boardLines';

/** The objects that a board compares. Immutable. */
export interface GraphBoard {
  id: string;
  objects: readonly BoardObject[];
  /** Lines by object id. An object without an entry isn't on the chart. */
  shownLines: ReadonlyMap<number, readonly number[]>;
  period: ChartPeriod;
  /** The board as the account stores it; undefined until the board has been filled. */
  saved?: JsonMap;
}

export const largestBoardCount = 4;

const periods = [...chartPeriods, ...boardPeriods];
const [day] = boardPeriods as [ChartPeriod];
const hoursOf = ({ duration }: ChartPeriod) => Math.trunc(duration / 3_600_000);

const week = 7 * 24;

function periodCode(period: ChartPeriod): string {
  const hours = hoursOf(period);
  return hours === week || hours === 2 * week ? `${hours / 24}d` : `${hours}h`;
}

export const emptyBoard = (id: string): GraphBoard => ({ id, objects: [], shownLines: new Map(), period: day });

/** Reads the account's boards: at least one, which may be empty. Invalid ones are left out. */
export function parseBoards(stored: Json | undefined, loadedObjects: LoadedObjects): GraphBoard[] {
  if (isJsonMap(stored) && Array.isArray(stored.objects)) {
    return [withSaved({ ...readOldBoard(stored), id: 'main' }, loadedObjects)];
  }
  const boards = new Map<string, GraphBoard>();
  for (const { id, saved } of mapsAt([], stored))
    if (typeof id === 'string' && !boards.has(id) && boards.size < largestBoardCount)
      boards.set(id, parseBoard(id, isJsonMap(saved) ? saved : undefined, loadedObjects));
  return boards.size ? [...boards.values()] : [emptyBoard('main')];
}

export function parseBoard(id: string, saved: JsonMap | undefined, loadedObjects: LoadedObjects): GraphBoard {
  if (!saved) return emptyBoard(id);
  const objects = objectsIn(saved.extra);
  const states = linesIn(saved.bands);
  const shownLines = new Map<number, readonly number[]>();
  for (const [objectId, values] of linesIn(saved.chosen)) {
    const object = objects.find((other) => other.id === objectId);
    if (!object) continue;
    // Older boards have no list of states, and showed the first one.
    const shownStates = states.get(objectId) ?? lineNumbers(object, 'band', loadedObjects).slice(0, 1);
    shownLines.set(objectId, [...new Set([...values, ...shownStates])]);
  }
  // Other clients store every period in hours.
  const isStored = (other: ChartPeriod) => saved.period === periodCode(other) || saved.period === `${hoursOf(other)}h`;
  return { id, objects, shownLines, period: periods.find(isStored) ?? day, saved };
}

/** Reads the only board that old versions kept on the phone; undefined if it is empty. */
export function parseOldBoard(text: string | undefined, loadedObjects: LoadedObjects): GraphBoard | undefined {
  let stored: Json;
  try {
    stored = parseCloudJson(text ?? 'null');
  } catch {
    return undefined;
  }
  const [firstBoard] = mapsAt([], stored);
  const board = firstBoard
    ? parseBoard('old', readJsonPath(['saved'], firstBoard, 'map'), loadedObjects)
    : readOldBoard(stored);
  return board.objects.length ? board : undefined;
}

function readOldBoard(stored: Json): GraphBoard {
  if (!isJsonMap(stored)) return emptyBoard('old');
  const objects = objectsIn(stored.objects);
  const shownLines = [...linesIn(stored.chosen)].filter(([id]) => objects.some((object) => object.id === id));
  const period = periods.find(({ name }) => name === stored.period) ?? day;
  return { id: 'old', objects, shownLines: new Map(shownLines), period };
}

/** A changed board, with what the account will store of it. */
export const withSaved = (board: GraphBoard, loadedObjects: LoadedObjects): GraphBoard => ({
  ...board,
  saved: storeBoard(board, loadedObjects),
});

/** Writes a board for the account. Keeps unknown members, and the lines of objects that aren't loaded. */
function storeBoard({ objects, shownLines, period, saved }: GraphBoard, loadedObjects: LoadedObjects): JsonMap {
  const storedObjects = mapsAt([], saved?.extra);
  const extra = objects.map((object) => ({ ...storedObjects.find(({ id }) => id === object.id), ...object }));
  const pairs = (key: 'chosen' | 'bands', kind: 'line' | 'band') =>
    [...shownLines].flatMap(([id, lines]): Json[] => {
      const object = objects.find((other) => other.id === id);
      if (!object) return [];
      const isKept = !loadedObjects.has(id) && linesIn(saved?.chosen).has(id);
      if (isKept) return pairsIn(saved?.[key]).filter((pair) => pair[0] === id);
      const offeredLines = lineNumbers(object, kind, loadedObjects);
      return [[id, lines.filter((line) => offeredLines.includes(line))]];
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
 * A three-way merge, object by object: applies what the user has changed since `lastRead` to the boards now `stored`. New
 * boards without room there are returned in `leftOut`.
 */
export function mergeBoards(lastRead: Json | undefined, boards: readonly GraphBoard[], stored: Json | undefined) {
  const readRecords = recordsOf(mapsAt([], lastRead).map(({ id, saved }) => ({ id, saved })));
  const editedRecords = recordsOf(boards.map(({ id, saved }) => ({ id, saved })));
  const storedRecords = recordsOf(mapsAt([], stored));
  // Boards beyond these were never shown, so the user hasn't removed them.
  const shownRecords = Object.fromEntries(Object.entries(readRecords).slice(0, largestBoardCount));
  const merged = Object.entries(mergeChanges(shownRecords, editedRecords, storedRecords)!);
  const storedCount = merged.filter(([key]) => Object.hasOwn(storedRecords, key)).length;
  const list = merged.slice(0, Math.max(storedCount, largestBoardCount));
  const leftOut = new Set(merged.slice(list.length).map(([key]) => key));
  return {
    list: list.map(([, record]) => withLists(record as JsonMap, (map) => (isJsonMap(map) ? Object.values(map) : map))),
    leftOut: boards.filter(({ id }) => leftOut.has(keyOf(id))),
  };
}

/** Whether objects, lines and period are the same. */
export function isSameBoard(one: GraphBoard, other: GraphBoard): boolean {
  const contentOf = ({ objects, shownLines, period }: GraphBoard) =>
    JSON.stringify([
      objects.map(({ id }) => id),
      Array.from(shownLines, ([id, lines]) => [id, lines.toSorted((a, b) => a - b)]),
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
  for (const [id, objectLines] of pairsIn(value))
    if (isNumber(id) && Array.isArray(objectLines))
      lines.set(Math.trunc(id), objectLines.filter(isNumber).map(Math.trunc));
  return lines;
}
