import { translate } from '../../texts/translate';
import { boilerErrorLine, type HistoryLine, type LineState } from './lineTables';
import type { Reading } from './readings';
import { colourOf, hasStates, type ShownLine, stateCodeOf, stateColourOf, stateOf } from './shownLine';

/** One line of the legend, at a moment or with its latest value. */
export interface HistoryEntry {
  id: string;
  name: string;
  /** A value with its unit, or the name of a state. */
  text: string;
  /** Names the line to screen readers while it has no text. */
  label?: string;
  /** The colours of its marks; empty for a state without a colour. */
  marks: readonly string[];
  isStates: boolean;
  isHidden: boolean;
}

interface LegendOptions {
  /** The latest values if undefined. */
  moment: number | undefined;
  hiddenIds: ReadonlySet<string>;
  /** Small cards show the code of a state without a name. */
  isSmall: boolean;
}

const noValueText = '-';

/** Describes the lines: on large cards values first, then states; the boiler's errors come last in each group. */
export function historyLegend(lines: readonly ShownLine[], options: LegendOptions): HistoryEntry[] {
  const isLast = ({ index }: ShownLine) => index === boilerErrorLine;
  const inOrder = [...lines].sort(
    (one, other) => Number(hasStates(one)) - Number(hasStates(other)) || Number(isLast(one)) - Number(isLast(other)),
  );
  return (options.isSmall ? lines : inOrder).filter(hasEntry).map((line) => legendEntry(line, options));
}

/** A line of errors has an entry once there was an error. */
const hasEntry = ({ look, readings }: ShownLine) =>
  look.isErrors ? readings.some((reading) => stateColourOf(look, reading)) : readings.length > 0;

function legendEntry(line: ShownLine, options: LegendOptions): HistoryEntry {
  const { moment = Infinity, hiddenIds } = options;
  const { id, look, readings } = line;
  const isStates = hasStates(line);
  const isHidden = hiddenIds.has(id);
  const reading = readings.findLast(({ time }) => time <= moment);
  const { text, colour } = isStates ? describeState(look, reading, options) : describeValue(look, reading, options);
  const label = text || look.name ? undefined : look.otherState?.text;
  const marks = look.marks ?? (colour ? [colour] : []);
  // A hidden line needs a text, so that it can be found.
  return { id, name: look.name, text: (isHidden && label) || text, label, marks, isStates, isHidden };
}

type Description = Pick<LineState, 'text' | 'colour'>;

function describeValue(look: HistoryLine, reading: Reading | undefined, { isSmall }: LegendOptions): Description {
  if (!reading) return { text: '', colour: look.colour };
  const { fault, value, error, isAlarm, isBlank } = reading;
  if (fault !== undefined) return { text: faultText(fault), colour: look.colour };
  const text = isBlank && !isSmall ? '' : (error ?? valueText(look, value));
  return { text, colour: colourOf(look, isAlarm) };
}

function describeState(
  look: HistoryLine,
  reading: Reading | undefined,
  { moment, isSmall }: LegendOptions,
): Description {
  if (!reading) return { text: '' };
  if (reading.fault !== undefined) return { text: faultText(reading.fault), colour: look.colour };
  const code = stateCodeOf(look, reading);
  if (code === undefined) return { text: moment === undefined && !isSmall ? '' : noValueText };
  const state = stateOf(look, code);
  if (!state) return { text: isSmall ? String(code) : '', colour: look.colour };
  const errorText = look.isErrors ? reading.error?.replaceAll('\n', '. ') : undefined;
  return { text: errorText ?? state.text, colour: state.legendColour ?? state.colour };
}

const faultText = (fault: number) => `${translate('No data')} (E${fault.toFixed(0)})`;

function valueText({ decimals, unit = '' }: HistoryLine, value: number | undefined): string {
  if (value === undefined) return noValueText;
  const text = decimals === undefined && !Number.isInteger(value) ? String(value) : value.toFixed(decimals ?? 1);
  return text + unit;
}
