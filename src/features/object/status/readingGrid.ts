/** Column widths at text scale 1: the minimum, and the one above which columns are split if there is room. */
const minWidth = 88;
const idealWidth = 120;

export function columnCount(width: number): number {
  let count = Math.max(Math.round(width / idealWidth), 1);
  while (count > 1 && width / count < minWidth) count--;
  while (width / count > idealWidth && width / (count + 1) >= minWidth) count++;
  return count;
}

/** A reading with the number of columns that it spans. */
type Cell<Reading> = Reading & { span: number };

/** Arranges readings in rows that fill the width. Each spans as many columns as its texts need. */
export function layOutReadings<Reading extends { neededWidth: number }>(
  readings: readonly Reading[],
  width: number,
): Cell<Reading>[][] {
  const columns = Math.min(columnCount(width), readings.length);
  const rows: Cell<Reading>[][] = [];
  let freeColumns = 0;
  for (const reading of readings) {
    const span = spanOf(reading, columns, width);
    if (span > freeColumns) {
      rows.push([]);
      freeColumns = columns;
    }
    rows.at(-1)!.push({ ...reading, span });
    freeColumns -= span;
  }
  return rows.map((row) => {
    const fitsEvenly = row.every((cell) => spanOf(cell, row.length, width) === 1);
    return fitsEvenly ? row.map((cell) => ({ ...cell, span: 1 })) : row;
  });
}

function spanOf({ neededWidth }: { neededWidth: number }, columns: number, width: number): number {
  return width > 0 ? Math.min(Math.max(Math.ceil((neededWidth * columns) / width), 1), columns) : 1;
}

/** The smallest width at which a text fits into two lines. */
export function widthInTwoLines(text: string, widthOf: (text: string) => number): number {
  const words = text.split(/\s+/).filter(Boolean);
  const line = (from: number, to?: number) => widthOf(words.slice(from, to).join(' '));
  if (words.length < 2) return line(0);
  return Math.min(...words.slice(1).map((_, at) => Math.max(line(0, at + 1), line(at + 1))));
}
