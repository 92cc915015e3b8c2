import { type BoardObject, type KnownObjects, linesOf } from './boardLines';
import type { GraphBoard } from './savedBoard';

/** How many values fit on a board; states don't count. */
export const largestLineCount = 8;

/** Counts the values among these lines of an object. Each object counts as one at least. */
function countValues(object: BoardObject, lines: readonly number[], known: KnownObjects): number {
  const values = linesOf(object, known).filter(({ series }) => series.kind === 'line');
  return Math.max(1, values.filter(({ line }) => lines.includes(line)).length);
}

function countAllValues({ objects, chosen }: GraphBoard, known: KnownObjects): number {
  const counts = Array.from(chosen, ([id, lines]) => {
    const object = objects.find((other) => other.id === id);
    return object ? countValues(object, lines, known) : 1;
  });
  return counts.reduce((sum, count) => sum + count, 0);
}

export const isBoardFull = (board: GraphBoard, known: KnownObjects) => countAllValues(board, known) >= largestLineCount;

function countOthers(board: GraphBoard, object: BoardObject, known: KnownObjects): number {
  const others = new Map(board.chosen);
  others.delete(object.id);
  return countAllValues({ ...board, chosen: others }, known);
}

/** Whether these lines of an object fit on the board. */
export function canHave(board: GraphBoard, object: BoardObject, lines: readonly number[], known: KnownObjects) {
  return countOthers(board, object, known) + countValues(object, lines, known) <= largestLineCount;
}

/** Adds an object to a board, or changes its lines. Values that don't fit are left out. */
export function setLines(
  board: GraphBoard,
  object: BoardObject,
  lines: readonly number[],
  known: KnownObjects,
): GraphBoard {
  const isThere = board.objects.some(({ id }) => id === object.id);
  const objects = isThere
    ? board.objects.map((other) => (other.id === object.id ? object : other))
    : [...board.objects, object];
  const chosen = new Map(board.chosen);
  const room = largestLineCount - countOthers(board, object, known);
  if (!lines.length || room <= 0) chosen.delete(object.id);
  else {
    const states = new Set(linesOf(object, known).flatMap(({ line, series }) => (series.kind === 'band' ? line : [])));
    let count = 0;
    chosen.set(
      object.id,
      lines.filter((line) => states.has(line) || ++count <= room),
    );
  }
  return { ...board, objects, chosen };
}

/** Removes an object from the chart, or adds it with its first line. */
export function toggleObject(board: GraphBoard, object: BoardObject, known: KnownObjects): GraphBoard {
  const chosen = new Map(board.chosen);
  if (!chosen.delete(object.id)) {
    const [first] = linesOf(object, known);
    if (!first || isBoardFull(board, known)) return board;
    chosen.set(object.id, [first.line]);
  }
  return { ...board, chosen };
}

export function removeObject(board: GraphBoard, { id }: BoardObject): GraphBoard {
  const chosen = new Map(board.chosen);
  chosen.delete(id);
  return { ...board, objects: board.objects.filter((object) => object.id !== id), chosen };
}
