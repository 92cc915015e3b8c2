import { socketStates } from '../../model/old/outputCode';
import { deviceStates } from '../../model/old/records/devices';
import type { HistoryPlan } from './historyPlan';
import { type HistoryLine, type LineState, numberedLine } from './lineTables';
import { type Reading, type RecordedLine, withoutIsolatedFillers } from './readings';

/** A recorded line with its id and its look. */
export interface ShownLine extends RecordedLine {
  id: string;
  look: HistoryLine;
}

export interface ColouredSpan {
  from: number;
  to: number;
  colour: string;
}

/** The loaded lines that a plan shows, with their looks, in the order of its tables. */
export function shownLinesOf(lines: readonly RecordedLine[], plan: HistoryPlan): ShownLine[] {
  const lineOrder = [...plan.tables].flatMap(([object, table]) =>
    Array.from(table.keys(), (index) => `${object}-${index}`),
  );
  const placeOf = ({ id, index }: ShownLine) =>
    lineOrder.includes(id) ? lineOrder.indexOf(id) : lineOrder.length + index;
  return lines
    .map((line) => withLook(line, plan))
    .filter((line) => line !== undefined)
    .sort((one, other) => placeOf(one) - placeOf(other));
}

/** Undefined if the line isn't shown. */
function withLook(line: RecordedLine, { tables, hasUnlistedLines, isSmall }: HistoryPlan): ShownLine | undefined {
  const listedLook = tables.get(line.object)?.get(line.index);
  const look = listedLook ?? (hasUnlistedLines ? numberedLine(line.index) : undefined);
  if (!look) return undefined;
  const readings = withoutUnmeasured(look, isSmall ? withoutIsolatedFillers(line.readings) : line.readings);
  return { ...line, readings, id: `${line.object}-${line.index}`, look };
}

/** The value that boilers report for a flow or a pressure that they don't measure. */
const unmeasured = 255;

function withoutUnmeasured({ scale }: HistoryLine, readings: readonly Reading[]): readonly Reading[] {
  if (scale !== 'flow' && scale !== 'pressure') return readings;
  const measuredReadings = readings.map((reading) =>
    reading.value === unmeasured ? { ...reading, value: undefined } : reading,
  );
  return measuredReadings.some(({ value, fault }) => value !== undefined || fault !== undefined)
    ? measuredReadings
    : [];
}

/** Whether the line's readings are states rather than values. */
export const hasStates = ({ isStates, look }: ShownLine) => isStates || !!look.isTall;

export const colourOf = ({ colour, alarmColour = colour }: HistoryLine, isAlarm = false) =>
  isAlarm ? alarmColour : colour;

/** The code of a reading's state. A line of errors has 1 for an error, and 0 for none. */
export function stateCodeOf(look: HistoryLine, { code, value, error }: Reading): number | undefined {
  if (look.isErrors && error) return 1;
  if (look.isErrors && value !== undefined) return value ? 1 : 0;
  const isListed = code !== undefined && look.states?.has(code);
  return look.isSwitched && !isListed ? switchCodeOf(code, value) : (code ?? value);
}

const { off, on } = deviceStates;
const switchCodes: Readonly<Record<number, number>> = {
  // Wireless sockets have state codes of their own.
  [socketStates.off]: off,
  [socketStates.on]: on,
  [off]: off,
  [on]: on,
};

function switchCodeOf(code: number | undefined, value: number | undefined): number | undefined {
  const switchCode = switchCodes[code ?? value ?? -1];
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

/** The colour of a reading's state; undefined if the state isn't drawn. */
export function stateColourOf(look: HistoryLine, reading: Reading): string | undefined {
  const { fault, value } = reading;
  const isGap = look.isTall && !look.isErrors && value === undefined;
  const state = stateOf(look, stateCodeOf(look, reading));
  return fault !== undefined || isGap || (state?.needsValue && !value) ? undefined : state?.colour;
}

/** The times of the line's states that have a colour. The last state holds until `end`. */
export function stateSpansOf({ look, readings }: ShownLine, end: number): readonly ColouredSpan[] {
  const spans: ColouredSpan[] = [];
  for (const [index, reading] of readings.entries()) {
    const colour = stateColourOf(look, reading);
    if (!colour) continue;
    const to = readings[index + 1]?.time ?? Math.max(end, reading.time);
    const last = spans.at(-1);
    if (last?.to === reading.time && last.colour === colour) last.to = to;
    else spans.push({ from: reading.time, to, colour });
  }
  return spans;
}
