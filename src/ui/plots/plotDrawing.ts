import { readableNumber } from '../../core/texts/readableNumber';
import { locale } from '../dates/timeText';
import { fontOf, type PlotLook, widthOf } from './plotLook';
import { dayFormat, scaleLabels, tickLabels, type TimeRange, timeTicks } from './scales';
import type { PlotExtreme, PlotLine, PlotScale, PlotStrip } from './TimePlot';

/** The plotting area, in CSS pixels. */
export interface PlotArea {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** The labels of one scale, beside the plot. */
interface Column {
  scale: PlotScale;
  labels: string[];
  width: number;
  isRight: boolean;
  /** The distance of its inner edge from the plot. */
  distance: number;
}

export interface Layout {
  columns: Column[];
  padding: [top: number, right: number, bottom: number, left: number];
  /** The text sizes of scales and of times. */
  scaleText: number;
  timeText: number;
  days: Intl.DateTimeFormat;
}

const paneGap = 32;
/** Between the plot and the times: room for the lower half of a scale's lowest label. */
const timesGap = 6;

/** Places the scales alternately to the left and right of their pane. */
export function layOut(scales: readonly PlotScale[], { textScale }: PlotLook): Layout {
  const isSingle = scales.length < 2;
  const scaleText = (isSingle ? 12 : 9) * textScale;
  const timeText = 11 * textScale;
  const takenWidths = { 0: [0, 0], 1: [0, 0] };
  const scaleCounts = { 0: 0, 1: 0 };
  const columns = scales.map((scale): Column => {
    const write = scale.hasPoint ? String : readableNumber;
    const labels =
      scale.grid?.map(({ label }) => label) ??
      scaleLabels(scale, isSingle ? undefined : locale()).map((label) => write(label));
    const texts = isSingle ? labels : [...labels, scale.unit ?? ''];
    const width = Math.ceil(Math.max(...texts.map((text) => widthOf(text, scaleText)))) + 6;
    const isRight = scaleCounts[scale.pane]++ % 2 === 1;
    const sideWidths = takenWidths[scale.pane];
    const distance = sideWidths[Number(isRight)]!;
    sideWidths[Number(isRight)] = distance + width + 2;
    return { scale, labels, width, isRight, distance };
  });
  const sideWidth = (side: 0 | 1) => Math.max(10, takenWidths[0][side]!, takenWidths[1][side]!);
  const top = isSingle ? 10 : 12 + 1.6 * scaleText;
  return {
    columns,
    padding: [top, sideWidth(1), 2.6 * timeText + timesGap * textScale, sideWidth(0)],
    scaleText,
    timeText,
    days: dayFormat(locale()),
  };
}

/** Returns the edges of a pane as fractions of the plot's height, from its bottom. */
export function paneOf(pane: 0 | 1, scales: readonly PlotScale[], height: number): [low: number, high: number] {
  if (new Set(scales.map((scale) => scale.pane)).size < 2) return [0, 1];
  const gap = Math.min(paneGap, height / 8) / height;
  return pane === 0 ? [(1 + gap) / 2, 1] : [0, (1 - gap) / 2];
}

/** Draws the grid, below the lines. */
export function drawGrid(
  pen: CanvasRenderingContext2D,
  area: PlotArea,
  scales: readonly PlotScale[],
  look: PlotLook,
): void {
  pen.strokeStyle = look.line;
  pen.lineWidth = 0.5;
  pen.beginPath();
  for (const pane of [0, 1] as const) {
    const paneScale = scales.find((scale) => scale.pane === pane);
    for (const y of paneScale ? gridHeights(paneScale, scales, area) : []) {
      pen.moveTo(area.left, y);
      pen.lineTo(area.left + area.width, y);
    }
  }
  pen.stroke();
}

export function drawStrips(
  pen: CanvasRenderingContext2D,
  { left, top, width, height }: PlotArea,
  range: TimeRange,
  strips: readonly PlotStrip[],
): void {
  const xOf = (time: number) => {
    const share = (time - range.from) / (range.to - range.from);
    return left + width * Math.min(Math.max(share, 0), 1);
  };
  for (const { spans, low, high } of strips)
    for (const { from, to, colour } of spans) {
      pen.fillStyle = colour;
      pen.fillRect(xOf(from), top + (1 - high) * height, xOf(to) - xOf(from), (high - low) * height);
    }
}

function gridHeights(scale: PlotScale, scales: readonly PlotScale[], { top, height }: PlotArea): number[] {
  const [low, high] = paneOf(scale.pane, scales, height);
  const { min, max, grid } = scale;
  if (grid) return grid.map(({ value }) => top + height * (1 - low - ((high - low) * (value - min)) / (max - min)));
  const count = Math.min(Math.max(Math.round((max - min) / scale.step), 1), 100);
  return Array.from({ length: count + 1 }, (_, index) => top + height * (1 - low - ((high - low) * index) / count));
}

/** Draws the scales beside the plot: a single one as plain labels, each of several as a line with tags on it. */
export function drawScales(
  pen: CanvasRenderingContext2D,
  area: PlotArea,
  { columns, scaleText: size }: Layout,
  scales: readonly PlotScale[],
  look: PlotLook,
): void {
  pen.font = fontOf(size);
  pen.textAlign = 'center';
  pen.textBaseline = 'middle';
  for (const { scale, labels, width, isRight, distance } of columns) {
    const x = isRight ? area.left + area.width + distance + 2 + width / 2 : area.left - distance - 2 - width / 2;
    const heights = gridHeights(scale, scales, area);
    const colour = scale.colour ?? look.soft;
    const shownLabels = fittingLabels(labels, heights, size);
    if (scales.length < 2) {
      pen.fillStyle = colour;
      for (const { text, y } of shownLabels) pen.fillText(text, x, y);
    } else {
      const [bottom, top] = [heights[0]!, heights.at(-1)!];
      drawScaleLine(pen, x, bottom, top, colour);
      if (scale.unit) shownLabels.push({ text: scale.unit, y: top - 1.1 * size - 4 });
      for (const { text, y } of shownLabels) drawTag(pen, text, { x, y, width }, size, colour, look);
    }
  }
}

/** Leaves out labels of grid lines that are too close for the text size. */
function fittingLabels(labels: readonly string[], heights: readonly number[], size: number) {
  const lineDistance = Math.abs(heights[0]! - (heights[1] ?? heights[0]!));
  const labelStep = Math.max(1, Math.ceil((1.1 * size + 4) / (lineDistance || 1)));
  return labels.map((text, index) => ({ text, y: heights[index]! })).filter((_, index) => index % labelStep === 0);
}

function drawScaleLine(pen: CanvasRenderingContext2D, x: number, bottom: number, top: number, colour: string) {
  pen.strokeStyle = colour;
  pen.globalAlpha = 0.6;
  pen.lineWidth = 1;
  pen.beginPath();
  pen.moveTo(x, bottom);
  pen.lineTo(x, top);
  pen.stroke();
  pen.globalAlpha = 1;
}

function drawTag(
  pen: CanvasRenderingContext2D,
  text: string,
  { x, y, width }: { x: number; y: number; width: number },
  size: number,
  colour: string,
  look: PlotLook,
) {
  const height = 1.1 * size + 2;
  pen.beginPath();
  pen.roundRect(x - width / 2, y - height / 2, width, height, 3);
  pen.fillStyle = look.surface;
  pen.fill();
  pen.strokeStyle = colour;
  pen.globalAlpha = 0.5;
  pen.lineWidth = 0.5;
  pen.stroke();
  pen.globalAlpha = 1;
  pen.fillStyle = colour;
  pen.fillText(text, x, y);
}

/** Draws the times below the plot, as many as fit. */
export function drawTimes(
  pen: CanvasRenderingContext2D,
  { left, top, width, height }: PlotArea,
  range: TimeRange,
  { timeText: size, padding, days }: Layout,
  look: PlotLook,
): void {
  const labelWidth = widthOf('00:00:00', size) + 12;
  const timeScale = timeTicks(range.from, range.to, Math.max(1, Math.floor(width / labelWidth)));
  pen.font = fontOf(size);
  pen.textAlign = 'center';
  pen.textBaseline = 'top';
  for (const [index, [day, time]] of tickLabels(timeScale, days).entries()) {
    const x = left + (width * (timeScale.ticks[index]! - range.from)) / (range.to - range.from);
    const half = widthOf(day.length > time.length ? day : time, size) / 2;
    const y = top + height + timesGap * look.textScale;
    // Labels at the edges move inwards, to stay on the canvas.
    const labelX = Math.min(Math.max(x, half), left + width + padding[1] - half - 2);
    pen.fillStyle = look.ink;
    pen.fillText(day, labelX, y);
    pen.fillStyle = look.soft;
    pen.fillText(time, labelX, y + 1.3 * size);
  }
}

/** Labels the highest or the lowest point of a pane, if it is visible. */
export function drawExtreme(
  pen: CanvasRenderingContext2D,
  { left, width }: PlotArea,
  { x, y }: { x: number; y: number },
  { label, isHighest }: PlotExtreme,
  look: PlotLook,
): void {
  if (x < left || x > left + width) return;
  const size = 10 * look.textScale;
  const half = widthOf(label, size) / 2 + 2;
  pen.font = fontOf(size);
  pen.textAlign = 'center';
  pen.textBaseline = isHighest ? 'bottom' : 'top';
  pen.fillStyle = look.ink;
  pen.fillText(label, Math.min(Math.max(x, left + half), left + width - half), y + (isHighest ? -4 : 4));
}

/** Draws the dashed line of an average. The labels of several lines are placed apart. */
export function drawAverage(
  pen: CanvasRenderingContext2D,
  area: PlotArea,
  y: number,
  index: number,
  { colour, average }: PlotLine,
  look: PlotLook,
): void {
  const { left, width } = area;
  const size = 11 * look.textScale;
  pen.strokeStyle = colour;
  pen.lineWidth = 1;
  pen.setLineDash([4, 4]);
  pen.beginPath();
  pen.moveTo(left, y);
  pen.lineTo(left + width, y);
  pen.stroke();
  pen.setLineDash([]);
  const label = average!.label;
  const box = { width: widthOf(label, size) + 8, height: 1.2 * size + 4 };
  const labelX = left + [0, 0.5, 1][index % 3]! * (width - box.width);
  const isAbove = index % 6 < 3;
  const below = Math.min(y + 3, area.top + area.height - box.height);
  const top = isAbove ? Math.max(y - 3 - box.height, area.top) : below;
  pen.fillStyle = look.surface;
  pen.fillRect(labelX, top, box.width, box.height);
  pen.font = fontOf(size);
  pen.textAlign = 'left';
  pen.textBaseline = 'middle';
  pen.fillStyle = colour;
  pen.fillText(label, labelX + 4, top + box.height / 2);
}
