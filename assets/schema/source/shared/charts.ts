import type { Source, SourceMap } from '../source';
import { text } from '../source';

/** The number of the history line that holds an object's states. The other lines follow it. */
export const stateLine = 1;

export const objectState = text('global.objectState', 'Состояние', 'State');

/** The lane of states at the top of nearly every chart. */
const stateBand = { caption: objectState, line: stateLine };

export const stateGraph = { bands: [stateBand] };

/** A line of measured values, for which the chart can also show the range between minimum and maximum. */
export const measured = <Line extends SourceMap>(line: Line) => ({ ...line, band: true });

/**
 * A chart of the states and one measured value (line 2). The line has no colour of its own, so it takes those of the
 * states.
 */
export const valueGraph = (caption: Source, unit: Source, precision = 0, more: SourceMap = {}) => ({
  bands: [stateBand],
  panels: [{ caption, unit, precision, series: [measured({ line: 2, caption })], ...more }],
});
