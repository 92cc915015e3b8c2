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
const off = 30;
const on = 31;
/** Wireless sockets have codes of their own. */
const switchCodes: Readonly<Record<number, number>> = { 3: off, 4: on, [off]: off, [on]: on };

/** The code of a reading's state. */
export function codeOf(
  { states, isSwitched, isErrors }: HistoryLine,
  { code, value, error }: Reading,
): number | undefined {
  if (isErrors && (error || value !== undefined)) return error || value ? 1 : 0;
  if (!isSwitched || (code !== undefined && states?.has(code))) return code ?? value;
  const known = switchCodes[code ?? value ?? -1];
  // For a flame or a pump, only the value tells whether it is on.
  return known ?? (value === 0 ? off : value === 1 ? on : code);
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
    const colour = reading.fault === undefined ? stateOf(look, codeOf(look, reading))?.colour : undefined;
    if (!colour) continue;
    const to = readings[index + 1]?.time ?? Math.max(end, reading.time);
    const last = spans.at(-1);
    if (last?.to === reading.time && last.colour === colour) last.to = to;
    else spans.push({ from: reading.time, to, colour });
  }
  return spans;
}

/** Lays out the visible lines. `low` and `high` fix the ends of the main scale. */
export function drawHistory(
  shown: readonly ShownLine[],
  end: number,
  { low, high }: { low?: number; high?: number } = {},
): HistoryPicture {
  const states = shown.filter(hasStates).map((line) => ({ isTall: line.look.isTall, spans: stripOf(line, end) }));
  const lanes = states.filter(({ isTall, spans }) => !isTall && spans.length);
  const strips = [
    ...states.filter(({ isTall }) => isTall).map(({ spans }) => ({ spans, low: 0, high: 1 })),
    ...lanes.map(({ spans }, index) => {
      const bottom = (lanes.length - index - 1) * laneHeight;
      return { spans, low: bottom, high: bottom + laneHeight };
    }),
  ];

  const values = shown.filter((line) => !hasStates(line) && line.readings.length);
  const scales: HistoryScale[] = [];
  const places = new Map<string | undefined, number>();
  // The main scale comes first, whatever the order of the lines.
  for (const name of [undefined, 'percent', 'pressure', 'flow'] as const) {
    const scaled = values.filter(({ look }) => look.scale === name);
    const ends = endsOf(scaled);
    if (ends[0] > ends[1]) continue;
    places.set(name, scales.length);
    scales.push(
      name ? { ...ownScale(name, ends), colour: scaled[0]!.look.colour, pane: 0 } : mainScale(ends, lanes.length),
    );
  }

  function mainScale([least, most]: [number, number], count: number): HistoryScale {
    if (low !== undefined && high !== undefined) return { min: low, max: high, step: (high - low) / 5, pane: 0 };
    const pad = Math.abs(most - least || 1) / 20;
    return { ...valueAxis(low ?? Math.floor(least - pad), Math.ceil(most + pad), count), pane: 0 };
  }

  const lines = values.flatMap(({ look, readings, isStepped }): HistoryPlotLine[] => {
    const scale = places.get(look.scale);
    if (scale === undefined) return [];
    const points = readings.map(({ time, value }) => ({ time, value }));
    const alarms = new Set(readings.flatMap(({ isAlarm, time }) => (isAlarm ? time : [])));
    const colours = alarms.size > 0 && { colourAt: ({ time }: ChartPoint) => colourOf(look, alarms.has(time)) };
    return [{ points, scale, colour: look.colour, ...colours, isStepped, fill: look.isFilled ? 0.2 : undefined }];
  });
  return { lines, scales, strips };
}

function endsOf(lines: readonly ShownLine[]): [least: number, most: number] {
  let [least, most] = [Infinity, -Infinity];
  for (const { readings } of lines)
    for (const { value = NaN } of readings) {
      if (value < least) least = value;
      if (value > most) most = value;
    }
  return [least, most];
}

const stepFor = (span: number) => (span < 5 ? 1 : span < 20 ? 5 : 10);

/** The main axis for integer ends, with room for the lanes of states at the bottom. */
export function valueAxis(low: number, high: number, lanes: number): { min: number; max: number; step: number } {
  const first = stepFor(high - low);
  const max = Math.ceil(high / first) * first;
  const span = max - low;
  const rounding = stepFor(span);
  const foot = Math.floor((low - Math.ceil((lanes * span) / 24)) / rounding) * rounding;
  const room = max - foot;
  const step = [
    [1, 0.25],
    [4, 0.5],
    [5, 1],
    [20, 2.5],
    [25, 5],
    [100, 10],
  ].find(([most]) => room <= most!)?.[1];
  if (step) return { min: max - Math.ceil(room / step) * step, max, step };
  // The step of a large range grows with it, so that the labels don't overlap.
  const each = Math.max(20, 10 ** Math.floor(Math.log10(room / 5)) * 2);
  return { min: Math.floor(foot / each) * each, max: Math.ceil(max / each) * each, step: each };
}

const ownScales = {
  percent: () => ({ min: 0, max: 100, step: 20, unit: '%' }),
  pressure: () => ({ min: -1, max: 4, step: 1, unit: translate('Bar') }),
  flow: () => ({ min: -4, max: 16, step: 4, unit: translate('l/min') }),
};

/** A scale with its usual ends, extended if a value is outside them. */
function ownScale(name: keyof typeof ownScales, [least, most]: [number, number]) {
  const usual = ownScales[name]();
  const { step } = usual;
  const min = Math.min(usual.min, Math.floor(least / step) * step);
  return { ...usual, min, max: Math.max(usual.max, Math.ceil(most / step) * step) };
}
