import { computed, makeObservable } from 'mobx';
import { objectGraph } from '../catalog/binding/graph';
import { laneStatus, type ObjectStatus, objectStatus } from '../catalog/binding/status';
import { conditionsHold, isSourceConfigured } from '../catalog/binding/values';
import { catalogIfLoaded } from '../catalog/catalog';
import { ruleHolds } from '../catalog/conditions';
import type { GraphAxis, GraphPreset, GraphSeries, ValueLine } from '../catalog/graphs';
import type { CloudObject } from '../objects/cloudObject';
import { catalogText } from '../texts/catalogTexts';
import { readableNumber } from '../texts/readableNumber';
import { HiddenLines } from './hiddenLines';
import { type ChartPoint, pointAt, spanAt, type StateSpan } from './series';

/** The lines of a chart that shows several objects. */
export interface ChartLines {
  /** Lines that the user has put together, or the sensors that an object watches. */
  kind: 'board' | 'sensors';
  graph: GraphPreset;
  /** The object and line behind each line of the graph. */
  sources: ReadonlyMap<number, LineSource>;
}

export interface LineSource {
  object: CloudObject;
  line: number;
}

/** The input of `statusColour(shade, 'chart', isDark)`. */
export type Shade = Pick<ObjectStatus, 'tone' | 'colour'>;

/** A line's value or state at a moment. */
export interface LegendEntry {
  line: number;
  name: string;
  /** A value without its unit, or the name of a state; "—" if there is none. */
  text: string;
  unit: string;
  isHidden: boolean;
  /** For a lane with a known state: the state, and the span in which it held. */
  status?: ObjectStatus;
  span?: StateSpan;
  /** Whether the state may have begun before the chart's first data. */
  isFirstSpan: boolean;
}

const noGraph: GraphPreset = { isView: false, axes: new Map(), series: new Map(), order: [] };
const noValueText = '—';

/** The content of a chart: lines of values and lanes of states, each identified by its number. */
export abstract class Chart {
  /** The time range that the chart covers, in milliseconds. */
  abstract readonly from: number;
  abstract readonly to: number;
  abstract readonly state: 'idle' | 'loading' | 'loaded' | 'failed';

  constructor(
    readonly object: CloudObject,
    readonly lines?: ChartLines,
    private readonly hiddenLines = new HiddenLines(),
  ) {
    makeObservable<Chart, 'defaultHiddenLines'>(this, {
      graph: computed,
      hidden: computed,
      defaultHiddenLines: computed,
      possibleLines: computed,
      valueLines: computed,
      hasData: computed,
    });
  }

  /** Oldest first. */
  abstract points(line: number): readonly ChartPoint[];
  abstract spans(line: number): readonly StateSpan[];

  get graph(): GraphPreset {
    return this.lines?.graph ?? this.ownGraph() ?? noGraph;
  }

  get hidden(): ReadonlySet<number> {
    const { chosenLines } = this.hiddenLines;
    if (!chosenLines) return this.defaultHiddenLines;
    // The user can't hide or show a lane: only its rule decides.
    const hiddenValues = [...chosenLines].filter((line) => !this.isLane(line));
    const hiddenLanes = [...this.defaultHiddenLines].filter((line) => this.isLane(line));
    return new Set([...hiddenValues, ...hiddenLanes]);
  }

  toggle(line: number): void {
    const hidden = new Set(this.hidden);
    if (!hidden.delete(line)) hidden.add(line);
    this.hiddenLines.choose(hidden);
  }

  get hasData(): boolean {
    return this.graph.order.some((line) =>
      this.isLane(line)
        ? this.spans(line).some(({ isKnown }) => isKnown)
        : this.points(line).some(({ value }) => value !== undefined),
    );
  }

  /** The lines that have an axis as soon as they have data. */
  get possibleLines(): readonly number[] {
    const { order, series } = this.graph;
    const isShown = (line: number) => !this.hidden.has(line) || this.keepsAxis(line);
    return order.filter((line) => series.get(line)?.kind === 'line' && isShown(line));
  }

  /** The lines that have an axis. */
  get valueLines(): readonly number[] {
    return this.possibleLines.filter((line) => {
      const series = this.graph.series.get(line);
      const isCorridor = series?.kind === 'line' && series.isCorridor;
      const hasData = ({ value, min, max }: ChartPoint) =>
        value !== undefined || (isCorridor && (min !== undefined || max !== undefined));
      return this.keepsAxis(line) || this.points(line).some(hasData);
    });
  }

  /** The visible lanes. `onlyNotable` leaves out other objects' lanes that show no problem and no lost connection. */
  stateLines(onlyNotable = false): readonly number[] {
    const lanes = this.graph.order.filter((line) => this.isLane(line) && !this.hidden.has(line));
    return onlyNotable ? lanes.filter((line) => !this.isForeign(line) || this.spans(line).some(isNotable)) : lanes;
  }

  /** Whether `onlyNotable` can leave out any lanes. */
  get hasForeignLanes(): boolean {
    return this.graph.order.some((line) => this.isForeign(line));
  }

  /** The legend: all lines with data, including hidden ones, at a moment or with their latest values. */
  legendAt(moment?: number): LegendEntry[] {
    const entries = this.graph.order.map((line) => {
      const series = this.graph.series.get(line);
      if (!series) return undefined;
      return series.kind === 'band' ? this.stateEntry(line, series, moment) : this.valueEntry(line, series, moment);
    });
    return entries.filter((entry) => entry !== undefined);
  }

  axisOf(line: number): GraphAxis | undefined {
    return this.graph.axes.get(this.graph.series.get(line)?.axis ?? '');
  }

  isTemperature(line: number): boolean {
    return this.axisOf(line)?.unit === '°C';
  }

  /** Formats a value for the legend, without its unit. */
  valueText(line: number, value: number | undefined): string {
    return value === undefined ? noValueText : readableNumber(value.toFixed(this.axisOf(line)?.precision ?? 0));
  }

  sourceOf(line: number): LineSource {
    return this.lines?.sources.get(line) ?? { object: this.object, line };
  }

  /** The name and colour of a span's state; undefined if the state isn't known. */
  statusOf(line: number, span: StateSpan): ObjectStatus | undefined {
    const lane = this.graph.series.get(line);
    if (!span.isKnown || lane?.kind !== 'band') return undefined;
    if (span.isFrequent) return { tone: 'muted', label: catalogText('overview.frequent'), colour: '#AB47BC' };
    if (span.state === undefined) return { tone: 'muted', label: noValueText };
    return laneStatus(this.sourceOf(line).object, lane, span.state);
  }

  /** The colour of a line of values. */
  shadeOf(line: number, isDark: boolean): Shade {
    const series = this.graph.series.get(line);
    if (series?.kind !== 'line') return { tone: 'muted' };
    const status = this.isColouredByState(line) ? objectStatus(this.object) : undefined;
    if (status?.code !== undefined) return status;
    return { tone: 'muted', colour: (isDark && series.darkColor) || series.color };
  }

  /** The main line's colour at each moment, by the object's state then; undefined for lines of a fixed colour. */
  shadeOverTime(line: number): ((moment: number) => Shade | undefined) | undefined {
    const lane = this.isColouredByState(line) ? this.firstOf('band') : undefined;
    if (lane === undefined) return undefined;
    const spans = this.spans(lane);
    const shades = new Map(spans.map((span) => [span, this.statusOf(lane, span)]));
    return (moment) => {
      const span = spanAt(spans, moment);
      return span && shades.get(span);
    };
  }

  /** The first line of values has the colour of the object's state, unless it has its own. */
  isColouredByState(line: number): boolean {
    const series = this.graph.series.get(line);
    if (series?.kind !== 'line' || series.colorKey || series.isDashed) return false;
    return this.lines?.kind !== 'board' && line === this.firstOf('line');
  }

  protected ownGraph(): GraphPreset | undefined {
    return objectGraph(this.object);
  }

  protected firstOf(kind: GraphSeries['kind']): number | undefined {
    return this.graph.order.find((line) => this.graph.series.get(line)?.kind === kind);
  }

  /** Whether the line shows states, not values. */
  private isLane(line: number): boolean {
    return this.graph.series.get(line)?.kind === 'band';
  }

  /** Temperatures keep their axis while hidden or empty, so that the chart doesn't jump. */
  private keepsAxis(line: number): boolean {
    return this.lines?.kind !== 'board' && this.isTemperature(line);
  }

  private isForeign(line: number): boolean {
    return this.lines?.kind === 'sensors' && this.sourceOf(line).object.id !== this.object.id;
  }

  /** The lines that the object's settings hide by default. */
  private get defaultHiddenLines(): ReadonlySet<number> {
    const holds = (rule: Parameters<typeof ruleHolds>[0]) =>
      ruleHolds(
        rule,
        (conditions) => conditionsHold(this.object, conditions),
        (path) => isSourceConfigured(this.object, path),
      );
    const isOff = (series: GraphSeries) =>
      series.kind === 'band'
        ? series.shownWhen !== undefined && !holds(series.shownWhen)
        : series.offWhen !== undefined && holds(series.offWhen);
    return new Set([...this.graph.series].flatMap(([line, series]) => (isOff(series) ? line : [])));
  }

  private valueEntry(line: number, series: ValueLine, moment?: number): LegendEntry | undefined {
    const points = this.points(line);
    if (!points.length) return undefined;
    const text = this.valueText(line, pointAt(points, moment)?.value);
    const unit = this.axisOf(line)?.unit ?? '';
    return { line, name: series.caption, text, unit, isHidden: this.hidden.has(line), isFirstSpan: false };
  }

  private stateEntry(line: number, series: GraphSeries, moment?: number): LegendEntry | undefined {
    const spans = this.spans(line);
    if (!spans.length) return undefined;
    const span = spanAt(spans, moment);
    const status = span && this.statusOf(line, span);
    return {
      line,
      name: this.axisOf(line)?.caption || series.caption,
      text: status?.label ?? noValueText,
      unit: '',
      isHidden: this.hidden.has(line),
      status,
      span: status && span,
      isFirstSpan: status !== undefined && span === spans[0],
    };
  }
}

/** Whether the span shows a problem or a lost connection. */
function isNotable({ state, isKnown, isFrequent }: StateSpan): boolean {
  const catalog = catalogIfLoaded();
  if (!isKnown || isFrequent || state === undefined || !catalog) return false;
  const isProblem = catalog.stateGroups.some(({ id, codes }) => id === 'problem' && codes.includes(state));
  return isProblem || catalog.states.get(state)?.name === 'noConnection';
}
