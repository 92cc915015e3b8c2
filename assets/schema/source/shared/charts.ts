import type { Source, SourceMap } from '../source';
import { text } from '../source';

/** The line of an object's history that holds its states; further lines are counted from it. */
export const stateLine = 1;

export const objectState = text('global.objectState', 'Состояние', 'State');

/** The lane of states that nearly every chart begins with. */
const stateBand = { caption: objectState, line: stateLine };

/** A chart of states alone. */
export const stateGraph = { bands: [stateBand] };

/** A line of measured values: the chart can show how far they went up and down, too. */
export const measured = <Line extends SourceMap>(line: Line) => ({ ...line, band: true });

/** A chart of states and of one measured value, which is line 2. Without a colour it takes that of the states. */
export const valueGraph = (caption: Source, unit: Source, precision = 0, more: SourceMap = {}) => ({
  bands: [stateBand],
  panels: [{ caption, unit, precision, series: [measured({ line: 2, caption })], ...more }],
});
