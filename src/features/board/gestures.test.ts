import { autorun } from 'mobx';
import { expect, test } from 'vitest';
import { type GridLayout, moveTile, type Placement } from '../../core/board/layout';
import { cellOf } from './cell';
import { pinchColumns } from './pinchColumns';
import { TileDrag } from './tileDrag';

const place = (column: number, row: number, columns = 1, rows = 1): Placement => ({ column, row, columns, rows });

function startDrag(places: Placement[], isList = false) {
  const layout: GridLayout = new Map(places.map((one, at) => [at + 1, one]));
  const savedLayouts: GridLayout[] = [];
  const dashboard = { layout, isList, canPlace: true, setLayout: (next: GridLayout) => void savedLayouts.push(next) };
  return { dashboard, savedLayouts, drag: new TileDrag(dashboard) };
}

test.each([
  [400, 2, 1, 196, 124],
  [400, 4, 1, 98, 62],
  [400, 2, 1.5, 196, 180],
  [400, 2, 0.8, 196, 124],
])('on a width of %d, %d columns at text size %d have cells of %d × %d', (width, columns, textScale, ...size) => {
  const cell = cellOf(width, columns, textScale);
  expect([cell.width, cell.height]).toEqual(size);
});

test('a drag across ten cells arranges the tiles ten times, however often the finger moves', () => {
  const { drag, savedLayouts } = startDrag(Array.from({ length: 12 }, (_, row) => place(0, row)));
  const shownLayouts = new Set<GridLayout>();
  const stop = autorun(() => shownLayouts.add(drag.layout));
  drag.start(1);
  for (let row = 0; row <= 10; row += 0.01) drag.moveTo(0, row);
  drag.drop();
  stop();
  expect([shownLayouts.size, savedLayouts.map((layout) => layout.get(1)!.row)]).toEqual([11, [10]]);
});

test('a tile takes another cell only when it is well past the border', () => {
  const { drag } = startDrag([place(0, 0), place(1, 0), place(0, 1, 2)]);
  drag.start(1);
  const columnAt = (column: number) => {
    drag.moveTo(column, 0);
    return drag.layout.get(1)!.column;
  };
  expect([0.6, 0.61, 0.41, 0.39, -0.7, 7.2].map(columnAt)).toEqual([0, 1, 1, 0, 0, 7]);
});

test('the list keeps a tile within its two columns', () => {
  const { drag } = startDrag([place(0, 0, 2), place(0, 1), place(1, 1)], true);
  drag.start(2);
  drag.moveTo(5, 1);
  expect(drag.landing).toEqual(place(1, 1));
  drag.end();
  drag.start(1);
  drag.moveTo(1, 1);
  expect(drag.landing).toEqual(place(0, 1, 2));
});

test('an arrow key moves a tile as far as needed to change the board', () => {
  const { drag, savedLayouts } = startDrag([place(0, 0, 2, 1), place(0, 1, 2, 2), place(0, 3, 2, 1)]);
  drag.moveByKey(1, 0, 1);
  expect(savedLayouts.pop()).toEqual(
    new Map([
      [1, place(0, 2, 2, 1)],
      [2, place(0, 0, 2, 2)],
      [3, place(0, 3, 2, 1)],
    ]),
  );
  drag.moveByKey(1, 0, -1);
  expect([savedLayouts, drag.draggedId]).toEqual([[], undefined]);
});

test('a tile dropped outside the board returns, and only one tile is dragged at a time', () => {
  const { drag, savedLayouts, dashboard } = startDrag([place(0, 0), place(1, 0)]);
  expect([drag.start(1), drag.start(2), drag.start(9)]).toEqual([true, false, false]);
  drag.moveTo(1, 0);
  expect(drag.layout).toEqual(moveTile(dashboard.layout, 1, 1, 0));
  drag.clearPreview();
  expect([drag.layout, drag.landing]).toEqual([dashboard.layout, undefined]);
  drag.drop();
  expect([savedLayouts, drag.draggedId]).toEqual([[], undefined]);
  dashboard.canPlace = false;
  expect(drag.start(1)).toBe(false);
});

test.each([
  ['spread to twice the distance', [100, 200], 1],
  ['closed to a third', [120, 40], 6],
  ['closed as far as it goes', [200, 1], 8],
  ['moved by little', [100, 118], 2],
])('two fingers %s', (_, [from, to], expected) => {
  const board = new EventTarget();
  const dashboard = {
    columns: 2,
    setColumns: (count: number) => void (dashboard.columns = Math.min(Math.round(count), 8)),
  };
  const stopPinching = pinchColumns(board as HTMLElement, dashboard);
  const touch = (type: string, ...places: number[]) =>
    board.dispatchEvent(Object.assign(new Event(type), { touches: places.map((x) => ({ clientX: x, clientY: 0 })) }));
  touch('touchstart', 0, from!, 300);
  touch('touchmove', 0, to!, 300);
  expect(dashboard.columns).toBe(2);
  touch('touchend', 0, from!);
  touch('touchmove', 0, to!);
  expect(dashboard.columns).toBe(expected);
  stopPinching();
});
