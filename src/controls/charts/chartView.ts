import { makeAutoObservable } from 'mobx';
import type { Chart, LegendEntry } from '../../core/charts/chart';
import type { ChartPoint } from '../../core/charts/series';
import { catalogText } from '../../core/texts/catalogTexts';
import { alignScales, type ScaleRange, type TimeRange, valueScale } from '../../ui/plots/scales';
import type { PlotExtreme, PlotLine, PlotScale, PlotStrip } from '../../ui/plots/TimePlot';
import { statusColour } from '../tones';
import type { ChartOptions } from './chartOptions';

/** Lines that share an axis. */
interface AxisGroup {
  lines: number[];
  pane: 0 | 1;
  range: ScaleRange;
}

const defaultRange: ScaleRange = { min: 0, max: 100, step: 20 };

/** A chart on a page: its plot, the visible time range and the cursor. */
export class ChartView {
  /** The visible time range, if the user has zoomed. */
  visibleRange: TimeRange | undefined = undefined;
  /** The distance of the plot from both edges, which the lanes share. */
  insets = { left: 10, right: 10 };
  private tappedMoment: number | undefined = undefined;

  constructor(
    readonly chart: Chart,
    readonly options: ChartOptions,
    private readonly theme: { readonly isDark: boolean },
  ) {
    makeAutoObservable<ChartView, 'theme'>(this, { chart: false, options: false, theme: false }, { autoBind: true });
  }

  /** The tapped moment, until a live chart has moved past it. */
  get moment(): number | undefined {
    return this.tappedMoment !== undefined && this.tappedMoment >= this.chart.from ? this.tappedMoment : undefined;
  }

  setMoment(moment: number | undefined): void {
    this.tappedMoment = moment;
  }

  zoom(visibleRange: TimeRange | undefined): void {
    this.visibleRange = visibleRange;
  }

  setInsets(left: number, right: number): void {
    this.insets = { left, right };
  }

  get lanes(): readonly number[] {
    return this.chart.stateLines(this.options.isOnlyNotable);
  }

  /** The visible states of a lane. Alarms come last and are wide enough to be seen, however short they were. */
  laneSpans(line: number): PlotStrip['spans'] {
    const { chart, theme } = this;
    const { from, to } = this.visibleRange ?? chart;
    const shortestAlarm = (to - from) / 300;
    const spans: PlotStrip['spans'][number][] = [];
    const alarms: typeof spans = [];
    for (const span of chart.spans(line)) {
      const status = chart.statusOf(line, span);
      if (!status || span.to <= from || span.from >= to) continue;
      const colour = statusColour(status, 'chart', theme.isDark);
      if (status.tone === 'danger') {
        const begin = Math.min(span.from, to - shortestAlarm);
        alarms.push({ from: begin, to: Math.max(span.to, begin + shortestAlarm), colour });
      } else spans.push({ from: span.from, to: span.to, colour });
    }
    return [...spans, ...alarms];
  }

  get legend(): ReadonlyMap<number, LegendEntry> {
    return new Map(this.chart.legendAt(this.moment).map((entry) => [entry.line, entry]));
  }

  /** The lowest and highest value of each line as legend texts; one of them is the longest. */
  get extremes(): ReadonlyMap<number, readonly string[]> {
    const { chart } = this;
    return new Map(
      chart.graph.order.map((line) => {
        const { low, high } = extremesOf(chart.points(line).map(({ value }) => value));
        return [line, low > high ? [] : [low, high].map((value) => chart.valueText(line, value))];
      }),
    );
  }

  colourOf(line: number): string {
    return statusColour(this.chart.shadeOf(line, this.theme.isDark), 'chart', this.theme.isDark);
  }

  /** Computed, so that the plot is redrawn only if it has changed. */
  get plot(): { lines: PlotLine[]; scales: PlotScale[] } {
    const { groups, chart } = this;
    const isShown = (line: number) => !chart.hidden.has(line);
    const filledLines = ([0, 1] as const).map((pane) =>
      groups.find((group) => group.pane === pane)?.lines.find(isShown),
    );
    const lines = chart.valueLines.filter(isShown).map((line) => {
      const scale = groups.findIndex((group) => group.lines.includes(line));
      return this.lineOf(line, scale, filledLines.includes(line));
    });
    const hasPanes = groups.some(({ pane }) => pane === 0) && groups.some(({ pane }) => pane === 1);
    const scales = groups.map(({ lines: groupLines, pane, range }): PlotScale => {
      const [first, ...others] = groupLines;
      const isAlone = groups.length > 1 && !others.length;
      const hasOwnPane = hasPanes && groups.filter((group) => group.pane === pane).length === 1;
      return {
        ...range,
        pane,
        unit: chart.axisOf(first!)?.unit,
        colour: isAlone ? this.colourOf(first!) : undefined,
        extremes: hasOwnPane ? this.extremePointsOf(groupLines.filter(isShown)) : undefined,
      };
    });
    return { lines, scales };
  }

  /** The highest and the lowest point of some lines. */
  private extremePointsOf(lines: readonly number[]): PlotExtreme[] {
    const { chart } = this;
    let [highest, lowest]: (PlotExtreme | undefined)[] = [];
    for (const line of lines)
      for (const { time, value } of chart.points(line)) {
        if (value === undefined || time < chart.from || time > chart.to) continue;
        const extreme = (isHighest: boolean) => ({ time, value, label: chart.valueText(line, value), isHighest });
        if (!highest || value > highest.value) highest = extreme(true);
        if (!lowest || value < lowest.value) lowest = extreme(false);
      }
    return highest && lowest && highest.value > lowest.value ? [highest, lowest] : [];
  }

  private lineOf(line: number, scale: number, isFilled: boolean): PlotLine {
    const { chart, options, theme } = this;
    const series = chart.graph.series.get(line);
    if (series?.kind !== 'line') throw new Error(`Line ${line} has no values`);
    const shadeAt = chart.shadeOverTime(line);
    return {
      points: chart.points(line),
      scale,
      colour: this.colourOf(line),
      colourAt:
        shadeAt &&
        (({ time }) => {
          const shade = shadeAt(time);
          return shade && statusColour(shade, 'chart', theme.isDark);
        }),
      isStepped: series.isStepped,
      isDashed: series.isDashed,
      hasBand: options.hasBand && series.isCorridor,
      fill: isFilled ? (shadeAt ? 0.12 : 0.06) : undefined,
      average: options.hasAverage ? this.averageOf(line) : undefined,
    };
  }

  private averageOf(line: number): PlotLine['average'] {
    const { chart } = this;
    const values = chart
      .points(line)
      .filter(({ time }) => time >= chart.from && time <= chart.to)
      .flatMap(({ value }) => value ?? []);
    if (!values.length) return undefined;
    const value = values.reduce((sum, each) => sum + each, 0) / values.length;
    const unit = chart.axisOf(line)?.unit ?? '';
    return { value, label: `${catalogText('app.chartAverage')} ${chart.valueText(line, value)} ${unit}`.trim() };
  }

  /** The lines by axis, with temperatures above the others. The user's own boards have only one pane. */
  private get groups(): AxisGroup[] {
    const { chart } = this;
    const isBoard = chart.lines?.kind === 'board';
    const temperatures: number[] = [];
    const othersByAxis = new Map<string, number[]>();
    for (const line of chart.valueLines) {
      const { axis } = chart.graph.series.get(line)!;
      if (!isBoard && chart.isTemperature(line)) temperatures.push(line);
      else othersByAxis.set(axis, [...(othersByAxis.get(axis) ?? []), line]);
    }
    const others = [...othersByAxis.values()];
    return temperatures.length
      ? [...this.paneOf(0, [temperatures]), ...this.paneOf(1, others)]
      : this.paneOf(0, others);
  }

  private paneOf(pane: 0 | 1, linesByAxis: readonly number[][]): AxisGroup[] {
    const ranges = alignScales(linesByAxis.map((lines) => this.rangeOf(lines)));
    return linesByAxis.map((lines, at) => ({ lines, pane, range: ranges[at]! }));
  }

  private rangeOf(lines: readonly number[]): ScaleRange {
    const { chart } = this;
    const valuesOf = (line: number) => {
      const series = chart.graph.series.get(line);
      const hasCorridor = series?.kind === 'line' && series.isCorridor;
      return chart
        .points(line)
        .flatMap(({ value, min, max }: ChartPoint) => (hasCorridor ? [value, min, max] : [value]));
    };
    const { low, high } = extremesOf(lines.filter((line) => !chart.hidden.has(line)).flatMap(valuesOf));
    return low > high ? defaultRange : valueScale(low, high);
  }
}

/** The lowest and highest value; `Math.min(...values)` fails with too many values. */
function extremesOf(values: readonly (number | undefined)[]): { low: number; high: number } {
  let low = Infinity;
  let high = -Infinity;
  for (const value of values) {
    if (value === undefined) continue;
    low = Math.min(low, value);
    high = Math.max(high, value);
  }
  return { low, high };
}
