import { type BoardObject, lineNumbers, type LoadedObjects, linesOf } from './boardLines';
import type { GraphBoard } from './savedBoard';

/** How many values fit on a board; states don't count. */
export const largestLineCount = 8;

/** Counts the values among these lines of an object. Each object counts as one at least. */
function countValues(object: BoardObject, lines: readonly number[], loadedObjects: LoadedObjects): number {
  const values = lineNumbers(object, 'line', loadedObjects);
  return Math.max(1, values.filter((value) => lines.includes(value)).length);
}

function countAllValues({ objects, shownLines }: GraphBoard, loadedObjects: LoadedObjects): number {
  const counts = Array.from(shownLines, ([id, lines]) => {
    const object = objects.find((other) => other.id === id);
    return object ? countValues(object, lines, loadedObjects) : 1;
  });
  return counts.reduce((sum, count) => sum + count, 0);
}

export const isBoardFull = (board: GraphBoard, loadedObjects: LoadedObjects) =>
  countAllValues(board, loadedObjects) >= largestLineCount;

/** How many values of an object fit on the board beside those of the others. */
function roomFor(board: GraphBoard, { id }: BoardObject, loadedObjects: LoadedObjects): number {
  const otherLines = new Map(board.shownLines);
  otherLines.delete(id);
  return largestLineCount - countAllValues({ ...board, shownLines: otherLines }, loadedObjects);
}

/** Whether these lines of an object fit on the board. */
export const hasRoomFor = (
  board: GraphBoard,
  object: BoardObject,
  lines: readonly number[],
  loadedObjects: LoadedObjects,
) => countValues(object, lines, loadedObjects) <= roomFor(board, object, loadedObjects);

/** Adds an object to a board, or changes its lines. Values that don't fit are left out. */
export function setLines(
  board: GraphBoard,
  object: BoardObject,
  lines: readonly number[],
  loadedObjects: LoadedObjects,
): GraphBoard {
  const isOnBoard = board.objects.some(({ id }) => id === object.id);
  const objects = isOnBoard
    ? board.objects.map((other) => (other.id === object.id ? object : other))
    : [...board.objects, object];
  const shownLines = new Map(board.shownLines);
  const room = roomFor(board, object, loadedObjects);
  if (lines.length && room > 0) {
    const states = lineNumbers(object, 'band', loadedObjects);
    const fittingValues = lines.filter((line) => !states.includes(line)).slice(0, room);
    const fittingLines = lines.filter((line) => states.includes(line) || fittingValues.includes(line));
    shownLines.set(object.id, fittingLines);
  } else shownLines.delete(object.id);
  return { ...board, objects, shownLines };
}

/** Removes an object from the chart, or adds it with its first line. */
export function toggleObject(board: GraphBoard, object: BoardObject, loadedObjects: LoadedObjects): GraphBoard {
  const shownLines = new Map(board.shownLines);
  if (!shownLines.delete(object.id)) {
    const [firstLine] = linesOf(object, loadedObjects);
    if (!firstLine || isBoardFull(board, loadedObjects)) return board;
    shownLines.set(object.id, [firstLine.line]);
  }
  return { ...board, shownLines };
}

export function removeObject(board: GraphBoard, { id }: BoardObject): GraphBoard {
  const shownLines = new Map(board.shownLines);
  shownLines.delete(id);
  return { ...board, objects: board.objects.filter((object) => object.id !== id), shownLines };
}
