import { socketStates } from '../../model/outputCode';
import { deviceStates } from '../../model/records/devices';
import { translate } from '../../texts/translate';
import type { ChartPoint } from '../series';
import type { HistoryLine, LineState } from './lineTables';
import type { Reading, RecordedLine } from './readings';

/** A recorded line with its id and its look. */
export interface ShownLine extends RecordedLine {
  id: string;
  look: HistoryLine;
}

/** A line in the form that the plot draws. */
export interface HistoryPlotLine {
  points: readonly ChartPoint[];
  /** The index of the line's scale in `scales`. */
  scale: number;
  colour: string;
  /** For lines whose colour changes along the way. */
  colourAt?: (point: ChartPoint) => string;
  isStepped: boolean;
  fill?: number;
}

export interface HistoryScale {
  min: number;
  max: number;
  step: number;
  unit?: string;
  colour?: string;
  pane: 0;
}

/** The states of one line; `low` and `high` are fractions of the plot's height. */
export interface HistoryStrip {
  spans: readonly { from: number; to: number; colour: string }[];
  low: number;
  high: number;
}

export interface HistoryPicture {
  lines: readonly HistoryPlotLine[];
  scales: readonly HistoryScale[];
  strips: readonly HistoryStrip[];
}

/** The height of a lane of states, as a fraction of the plot's height. */
const laneHeight = 0.04;
const { off, on } = deviceStates;
const switchCodes: Readonly<Record<number, number>> = {
  [socketStates.off]: off,
  [socketStates.on]: on,
  [off]: off,
  [on]: on,
};

/** The code of a reading's state. A line of errors has 1 for an error, and 0 for none. */
export function stateCodeOf(
  { states, isSwitched, isErrors }: HistoryLine,
  { code, value, error }: Reading,
): number | undefined {
  if (isErrors && (error || value !== undefined)) return error || value ? 1 : 0;
  const reportedCode = code ?? value;
  if (!isSwitched || (code !== undefined && states?.has(code))) return reportedCode;
  const switchCode = switchCodes[reportedCode ?? -1];
  if (switchCode !== undefined) return switchCode;
  // For a flame or a pump, only the value tells whether it is on.
  if (value === 0) return off;
  return value === 1 ? on : code;
}

export function stateOf({ colour, states, otherState }: HistoryLine, code: number | undefined): LineState | undefined {
  if (code === undefined) return undefined;
  // The line is in no table.
  if (!states) return { text: String(code), colour: `${colour}96` };
  return states.get(code) ?? otherState;
}

export const colourOf = ({ colour, alarmColour = colour }: HistoryLine, isAlarm = false) =>
  isAlarm ? alarmColour : colour;

/** Whether the line's readings are states rather than values. */
export const hasStates = ({ isStates, look }: ShownLine) => isStates || !!look.isTall;

/** The coloured spans of a line's states. */
export function stripOf({ look, readings }: ShownLine, end: number): HistoryStrip['spans'] {
  const spans: { from: number; to: number; colour: string }[] = [];
  for (const [index, reading] of readings.entries()) {
    const colour = reading.fault === undefined ? stateOf(look, stateCodeOf(look, reading))?.colour : undefined;
    if (!colour) continue;
    const to = readings[index + 1]?.time ?? Math.max(end, reading.time);
    const last = spans.at(-1);
    if (last?.to === reading.time && last.colour === colour) last.to = to;
    else spans.push({ from: reading.time, to, colour });
  }
  return spans;
}

/** The ends of the main scale, if they don't follow the values. */
interface FixedEnds {
  low?: number;
  high?: number;
}

/** Lays out the visible lines. */
export function drawHistory(shownLines: readonly ShownLine[], end: number, fixedEnds: FixedEnds = {}): HistoryPicture {
  const stateLines = shownLines.filter(hasStates).map((line) => ({ ...line, spans: stripOf(line, end) }));
  const tallLines = stateLines.filter(({ look }) => look.isTall);
  const lanes = stateLines.filter(({ look, spans }) => !look.isTall && spans.length);
  const valueLines = shownLines.filter((line) => !hasStates(line) && line.readings.length);
  const scales = scalesFor(valueLines, lanes.length, fixedEnds);
  const scaleNames = [...scales.keys()];
  return {
    lines: valueLines
      .filter(({ look }) => scales.has(look.scale))
      .map((line) => plotLine(line, scaleNames.indexOf(line.look.scale))),
    scales: [...scales.values()],
    strips: [
      ...tallLines.map(({ spans }) => ({ spans, low: 0, high: 1 })),
      ...lanes.map(({ spans }, index) => {
        const low = (lanes.length - index - 1) * laneHeight;
        return { spans, low, high: low + laneHeight };
      }),
    ],
  };
}

/** The scales of the lines with values, by name; the main scale has none. It comes first in any order of the lines. */
function scalesFor(lines: readonly ShownLine[], laneCount: number, fixedEnds: FixedEnds) {
  const scales = new Map<HistoryLine['scale'], HistoryScale>();
  for (const name of [undefined, 'percent', 'pressure', 'flow'] as const) {
    const scaledLines = lines.filter(({ look }) => look.scale === name);
    const [least, most] = extremesOf(scaledLines);
    if (least > most) continue;
    const scale = name ? ownScale(name, least, most) : mainScale(least, most, laneCount, fixedEnds);
    // All scales share the plot's upper pane.
    scales.set(name, { ...scale, colour: name && scaledLines[0]?.look.colour, pane: 0 });
  }
  return scales;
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
  };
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

function mainScale(least: number, most: number, laneCount: number, { low, high }: FixedEnds) {
  if (low !== undefined && high !== undefined) return { min: low, max: high, step: (high - low) / 5 };
  const margin = Math.abs(most - least || 1) / 20;
  return valueAxis(low ?? Math.floor(least - margin), Math.ceil(most + margin), laneCount);
}

/** The number of which the ends of an axis are multiples. */
const roundingFor = (range: number) => (range < 5 ? 1 : range < 20 ? 5 : 10);

/** The steps of the grid, each for ranges up to a limit. */
const gridSteps: readonly [largestRange: number, step: number][] = [
  [1, 0.25],
  [4, 0.5],
  [5, 1],
  [20, 2.5],
  [25, 5],
  [100, 10],
];

/** The main axis for integer ends, with room for the lanes of states at the bottom. */
export function valueAxis(low: number, high: number, laneCount: number): { min: number; max: number; step: number } {
  const topRounding = roundingFor(high - low);
  const max = Math.ceil(high / topRounding) * topRounding;
  const valueRange = max - low;
  const bottomRounding = roundingFor(valueRange);
  // A lane takes a 25th of the plot, so about a 24th of the range above it.
  const laneRoom = Math.ceil((laneCount * valueRange) / 24);
  const bottom = Math.floor((low - laneRoom) / bottomRounding) * bottomRounding;
  const range = max - bottom;
  const gridStep = gridSteps.find(([largestRange]) => range <= largestRange)?.[1];
  if (gridStep) return { min: max - Math.ceil(range / gridStep) * gridStep, max, step: gridStep };
  // The step of a large range grows with it, so that the labels don't overlap.
  const step = Math.max(20, 10 ** Math.floor(Math.log10(range / 5)) * 2);
  return { min: Math.floor(bottom / step) * step, max: Math.ceil(max / step) * step, step };
}

const ownScales = {
  percent: () => ({ min: 0, max: 100, step: 20, unit: '%' }),
  pressure: () => ({ min: -1, max: 4, step: 1, unit: translate('Bar') }),
  flow: () => ({ min: -4, max: 16, step: 4, unit: translate('l/min') }),
};

/** A scale with its usual ends, extended if a value is outside them. */
function ownScale(name: keyof typeof ownScales, least: number, most: number) {
  const usual = ownScales[name]();
  const { step } = usual;
  const min = Math.min(usual.min, Math.floor(least / step) * step);
  return { ...usual, min, max: Math.max(usual.max, Math.ceil(most / step) * step) };
}
