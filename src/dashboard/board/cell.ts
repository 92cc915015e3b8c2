import { cellHeight } from '../tiles/look';

/** One cell of the grid, in pixels. */
export interface Cell {
  width: number;
  height: number;
}

/** Left and right of the grid. */
export const gridMargin = 4;

export const cellOf = (gridWidth: number, columns: number, textScale: number): Cell => ({
  width: (gridWidth - 2 * gridMargin) / columns,
  height: (2 * cellHeight(textScale)) / columns,
});
