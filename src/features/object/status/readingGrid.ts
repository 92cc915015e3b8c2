/** Widths are those of the text size 1. A column is never narrower than the first, and a wide one is split. */
const least = 88;
const good = 120;

export function columnCount(width: number): number {
  let count = Math.max(Math.round(width / good), 1);
  while (count > 1 && width / count < least) count--;
  while (width / count > good && width / (count + 1) >= least) count++;
  return count;
}

export interface Cell {
  /** The place of the reading in its list. */
  at: number;
  /** Its share of the row's width. */
  span: number;
}

/** Spreads readings over rows that fill the width, each in as many columns as its texts need. */
export function layOutReadings(needs: readonly number[], width: number): Cell[][] {
  const columns = Math.min(columnCount(width), needs.length);
  const rows: Cell[][] = [];
  let room = 0;
  needs.forEach((need, at) => {
    const span = spanOf(need, columns, width);
    if (span > room) {
      rows.push([]);
      room = columns;
    }
    rows.at(-1)!.push({ at, span });
    room -= span;
  });
  return rows.map((row) => {
    const fitsEvenly = row.every(({ at }) => spanOf(needs[at]!, row.length, width) === 1);
    return fitsEvenly ? row.map(({ at }) => ({ at, span: 1 })) : row;
  });
}

function spanOf(need: number, columns: number, width: number): number {
  return width > 0 ? Math.min(Math.max(Math.ceil((need * columns) / width), 1), columns) : 1;
}

/** The narrowest room for a text in two lines. */
export function widthInTwoLines(text: string, widthOf: (text: string) => number): number {
  const words = text.split(/\s+/).filter(Boolean);
  const line = (from: number, to?: number) => widthOf(words.slice(from, to).join(' '));
  if (words.length < 2) return line(0);
  return Math.min(...words.slice(1).map((_, at) => Math.max(line(0, at + 1), line(at + 1))));
}
