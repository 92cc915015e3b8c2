import type { Placement } from '../../core/board/layout';
import { cellHeight } from './tiles/look';

/** One cell of the grid, in pixels. */
export interface Cell {
  width: number;
  height: number;
}

/** Left and right of the grid, in pixels. */
export const gridMargin = 4;

export const cellOf = (gridWidth: number, columns: number, textScale: number): Cell => ({
  width: (gridWidth - 2 * gridMargin) / columns,
  height: (2 * cellHeight(textScale)) / columns,
});

/** Styles for a place on the grid: its size, and its corner in `--at`. */
export const boxOf = ({ column, row, columns, rows }: Placement, { width, height }: Cell) => ({
  '--at': `${gridMargin + column * width}px ${row * height}px`,
  width: columns * width,
  height: rows * height,
});
