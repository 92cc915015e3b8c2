import { socketStates } from '../../model/outputCode';
import { deviceStates } from '../../model/records/devices';
import type { HistoryLine, LineState } from './lineTables';
import type { Reading, RecordedLine } from './readings';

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

/** Whether the line's readings are states rather than values. */
export const hasStates = ({ isStates, look }: ShownLine) => isStates || !!look.isTall;

export const colourOf = ({ colour, alarmColour = colour }: HistoryLine, isAlarm = false) =>
  isAlarm ? alarmColour : colour;

/** The code of a reading's state. A line of errors has 1 for an error, and 0 for none. */
export function stateCodeOf(look: HistoryLine, { code, value, error }: Reading): number | undefined {
  if (look.isErrors && (error || value !== undefined)) return error || value ? 1 : 0;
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

/** The times of the line's states that have a colour. The last state holds until `end`. */
export function stateSpansOf({ look, readings }: ShownLine, end: number): readonly ColouredSpan[] {
  const spans: ColouredSpan[] = [];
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
