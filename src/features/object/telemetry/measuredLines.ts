import { statusColour } from '../../../controls/tones';
import { laneStatus, statusFor } from '../../../core/catalog/binding/status';
import { currentCatalog } from '../../../core/catalog/catalog';
import { type GraphPreset, pageGraph, withOwnUnits } from '../../../core/catalog/graphs';
import type { TelemetryPoint } from '../../../core/lists/telemetry';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { readableNumber } from '../../../core/texts/readableNumber';

export interface Measurement {
  name: string;
  text: string;
  /** The colour of the line, or of the state. */
  colour: string;
  /** The text names a state, not a value. */
  isState: boolean;
}

const noValue = '—';

/** All lines of the object's type, including those disabled by the current settings. */
export function measuredLines(object: CloudObject): GraphPreset | undefined {
  const graph = currentCatalog().view(object.type, pageGraph);
  return graph && withOwnUnits(graph, (path) => object.valueAt(path));
}

export function lineName(graph: GraphPreset | undefined, line: number): string {
  const series = graph?.series.get(line);
  return series?.caption || graph?.axes.get(series?.axis ?? '')?.caption || String(line);
}

/** The texts and colour of a point. */
export function describePoint(object: CloudObject, point: TelemetryPoint, isDark: boolean): Measurement {
  const { line, value, status: code } = point;
  const graph = measuredLines(object);
  const series = graph?.series.get(line);
  const { precision = 0, unit = '' } = graph?.axes.get(series?.axis ?? '') ?? {};
  const status = series?.kind === 'band' ? laneStatus(object, series, code) : statusFor(object, code);
  const isState = value === undefined && code !== undefined;
  const lineColour = series?.kind === 'line' ? (isDark && series.darkColor) || series.color : undefined;
  return {
    name: lineName(graph, line),
    text: isState
      ? status.label
      : value === undefined
        ? noValue
        : `${readableNumber(value.toFixed(precision))} ${unit.trim()}`.trimEnd(),
    colour: lineColour ?? statusColour(status, 'page', isDark),
    isState,
  };
}
