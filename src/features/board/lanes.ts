import type { Span } from '../../core/board/layout';

/** Arranges items in lanes, each for one height. An item goes into the first lane that has room for it. */
export function toLanes<T>(items: readonly T[], spanOf: (item: T) => Span, width: number): T[][] {
  const lanes: { rows: number; filledColumns: number; items: T[] }[] = [];
  for (const item of items) {
    const { columns, rows } = spanOf(item);
    let lane = lanes.find((known) => known.rows === rows && known.filledColumns + columns <= width);
    if (!lane) lanes.push((lane = { rows, filledColumns: 0, items: [] }));
    lane.filledColumns += columns;
    lane.items.push(item);
  }
  return lanes.map((lane) => lane.items);
}
