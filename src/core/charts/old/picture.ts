import { deviceStates } from '../../model/old/records/devices';
import { translate } from '../../texts/translate';
import type { ChartPoint } from '../series';
import type { HistoryLine } from './lineTables';
import type { Reading } from './readings';
import { type ColouredSpan, colourOf, hasStates, type ShownLine, stateSpansOf } from './shownLine';

/** What the plot draws: lines of values, each on a scale, and strips of states. */
export interface HistoryPicture {
  lines: readonly HistoryPlotLine[];
  scales: readonly HistoryScale[];
  strips: readonly HistoryStrip[];
}

export interface HistoryPlotLine {
  points: readonly ChartPoint[];
  /** The index of the line's scale in `scales`. */
  scale: number;
  colour: string;
  /** For lines whose colour changes along the way. */
  colourAt?: (point: ChartPoint) => string;
  isStepped: boolean;
  fill?: number;
  isFading: true;
}

export interface HistoryScale {
  min: number;
  max: number;
  step: number;
  unit?: string;
  colour?: string;
  pane: 0;
  /** The old cabinet writes numbers with a decimal point in every language. */
  hasPoint: true;
  /** The grid lines with their labels, if they don't begin at `min`. */
  grid?: readonly { value: number; label: string }[];
}

const common = { pane: 0, hasPoint: true } as const;

/** The states of one line; `low` and `high` are fractions of the plot's height. */
export interface HistoryStrip {
  spans: readonly ColouredSpan[];
  low: number;
  high: number;
}

/** The ends of the main scale, if they don't follow the values. */
interface FixedEnds {
  low?: number;
  high?: number;
}

/** The height of a lane of states, as a fraction of the plot's height. */
const laneHeight = 0.04;

/** Lays out the visible lines. Tall states fill the plot's height; the others have lanes at its bottom. */
export function drawHistory(shownLines: readonly ShownLine[], end: number, fixedEnds: FixedEnds = {}): HistoryPicture {
  const stateLines = shownLines.filter(hasStates);
  const tallStrips = stateLines
    .filter(({ look }) => look.isTall)
    .map((line) => ({ spans: stateSpansOf(line, end), low: 0, high: 1 }));
  const lanes = stateLines
    .filter(({ look }) => !look.isTall)
    .map((line) => stateSpansOf(line, end))
    .filter((spans) => spans.length);
  const laneStrips = lanes.map((spans, index) => {
    const low = (lanes.length - index - 1) * laneHeight;
    return { spans, low, high: low + laneHeight };
  });

  const valueLines = shownLines.filter((line) => !hasStates(line) && line.readings.length);
  const scales = scalesFor(valueLines, lanes.length, fixedEnds);
  const scaleNames = [...scales.keys()];
  return {
    lines: valueLines
      .filter(({ look }) => scales.has(look.scale))
      .map((line) => placeSamples(line, scales.get(line.look.scale)!))
      .map((line) => plotLine(line, scaleNames.indexOf(line.look.scale))),
    scales: [...scales.values()],
    strips: [...tallStrips, ...laneStrips],
  };
}

/** Lays out the lines of a small card: all on one scale in degrees, with a lane below it for each line of states. */
export function drawSmallHistory(shownLines: readonly ShownLine[], end: number): HistoryPicture {
  const lines = shownLines.filter(({ readings }) => readings.length);
  const stateLines = lines.filter(hasStates);
  const valueLines = lines.filter((line) => !hasStates(line));
  const [least, most] = extremesOf(valueLines);
  const low = least > most ? 0 : Math.floor(least);
  const high = Math.max(low + 2, Math.ceil(most));
  const laneSize = (high - low) / 12;
  const laneDistance = 1.3 * laneSize;
  const min = low - (stateLines.length && laneDistance * (stateLines.length + 0.5));
  const heightOf = (value: number) => (value - min) / (high - min);
  const step = smallGridSteps.find(([largestRange]) => high - low <= largestRange)![1];
  const first = Math.ceil(min / step);
  const grid = Array.from({ length: Math.floor(high / step) - first + 1 }, (_, index) => {
    const value = (first + index) * step;
    return { value, label: value < low ? '' : `${value}°` };
  });
  return {
    lines: valueLines.map((line) => plotLine(line, 0)),
    scales: [{ min, max: high, step, ...common, grid }],
    strips: stateLines.map((line, index) => {
      const bottom = low - laneDistance * (index + 1);
      return { spans: stateSpansOf(line, end), low: heightOf(bottom), high: heightOf(bottom + laneSize) };
    }),
  };
}

function plotLine({ look, readings, isStepped }: ShownLine, scale: number): HistoryPlotLine {
  const alarmTimes = new Set(readings.filter(({ isAlarm }) => isAlarm).map(({ time }) => time));
  return {
    points: readings.map(({ time, value }) => ({ time, value })),
    scale,
    colour: look.colour,
    colourAt: alarmTimes.size ? ({ time }) => colourOf(look, alarmTimes.has(time)) : undefined,
    isStepped,
    fill: look.isFilled ? 0.2 : undefined,
    isFading: true,
  };
}

/** The state codes of samples that are drawn at their value. */
const valueCodes = [0, 1, 2, 3, 4, 5, 10, 13];
/** Those that are drawn at an end of the scale. */
const endCodes = { low: 11, high: 12, off: deviceStates.off, on: deviceStates.on };

/** Moves the samples of a line to where they are drawn. */
function placeSamples(line: ShownLine, scale: HistoryScale): ShownLine {
  const hasCodes = line.readings.some(({ code }) => code !== undefined);
  const place = (reading: Reading) => ({ ...reading, value: drawnValue(reading, line.look, scale) });
  return hasCodes ? { ...line, readings: line.readings.map(place) } : line;
}

/** Where a reading is drawn. With any other state code, it is left out if its line has no area below it. */
function drawnValue({ value, code }: Reading, { isFilled }: HistoryLine, { min, max }: HistoryScale) {
  if (code === undefined || valueCodes.includes(code)) return value;
  if (code === endCodes.low) return min;
  if (!Object.values(endCodes).includes(code)) return isFilled ? (value ?? 0) : undefined;
  if (value === undefined) return undefined;
  const isHigh = code === endCodes.high || (code === endCodes.off && isFilled) || (code === endCodes.on && value === 1);
  return isHigh ? max : min;
}

/** The scales of the lines that have values, by name. The main scale has no name, and always comes first. */
function scalesFor(lines: readonly ShownLine[], laneCount: number, fixedEnds: FixedEnds) {
  const scales = new Map<HistoryLine['scale'], HistoryScale>();
  for (const name of [undefined, 'percent', 'pressure', 'flow'] as const) {
    const scaledLines = lines.filter(({ look }) => look.scale === name);
    const [least, most] = extremesOf(scaledLines);
    if (least > most) continue;
    if (!name) scales.set(name, { ...mainScale(least, most, laneCount, fixedEnds), ...common });
    else scales.set(name, { ...ownScale(name, least, most), colour: scaledLines[0]!.look.colour, ...common });
  }
  return scales;
}

/** The lowest and the highest value of some lines; `Infinity` and `-Infinity` if they have none. */
function extremesOf(lines: readonly ShownLine[]): [least: number, most: number] {
  let [least, most] = [Infinity, -Infinity];
  for (const { readings } of lines)
    for (const { value = NaN } of readings) {
      if (value < least) least = value;
      if (value > most) most = value;
    }
  return [least, most];
}

const roundUp = (value: number, step: number) => Math.ceil(value / step) * step;
const roundDown = (value: number, step: number) => Math.floor(value / step) * step;

const ownScales = {
  percent: () => ({ min: 0, max: 100, step: 20, unit: '%' }),
  pressure: () => ({ min: -1, max: 4, step: 1, unit: translate('Bar') }),
  flow: () => ({ min: -4, max: 16, step: 4, unit: translate('l/min') }),
};

/** A scale with its usual ends, extended if a value is outside them. */
function ownScale(name: keyof typeof ownScales, least: number, most: number) {
  const usual = ownScales[name]();
  const { min, max, step } = usual;
  return { ...usual, min: Math.min(min, roundDown(least, step)), max: Math.max(max, roundUp(most, step)) };
}

function mainScale(least: number, most: number, laneCount: number, { low, high }: FixedEnds) {
  if (low !== undefined && high !== undefined) return { min: low, max: high, step: (high - low) / 5 };
  const margin = (most - least || 1) / 20;
  return valueAxis(low ?? Math.floor(least - margin), Math.ceil(most + margin), laneCount);
}

/** The steps of the grid, each for ranges up to a limit. */
const gridSteps: readonly [largestRange: number, step: number][] = [
  [1, 0.25],
  [4, 0.5],
  [5, 1],
  [20, 2.5],
  [25, 5],
  [100, 10],
];

const smallGridSteps: typeof gridSteps = [
  [5, 1],
  [20, 5],
  [50, 10],
  [Infinity, 20],
];

/** The number of which the ends of an axis are multiples. */
const roundingFor = (range: number) => (range < 5 ? 1 : range < 20 ? 5 : 10);

/** The main axis for integer ends, with room for the lanes of states at the bottom. */
export function valueAxis(low: number, high: number, laneCount: number): { min: number; max: number; step: number } {
  const top = roundUp(high, roundingFor(high - low));
  const valueRange = top - low;
  // A lane takes a 25th of the plot, so about a 24th of the range above it.
  const laneRoom = Math.ceil((laneCount * valueRange) / 24);
  const bottom = roundDown(low - laneRoom, roundingFor(valueRange));
  const range = top - bottom;
  const step = gridSteps.find(([largestRange]) => range <= largestRange)?.[1];
  if (step) return { min: top - roundUp(range, step), max: top, step };
  // The step of a large range grows with it, so that the labels don't overlap.
  const largeStep = Math.max(20, 10 ** Math.floor(Math.log10(range / 5)) * 2);
  return { min: roundDown(bottom, largeStep), max: roundUp(top, largeStep), step: largeStep };
}
