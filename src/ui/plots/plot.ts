import uPlot from 'uplot';
import { locale } from '../dates/timeText';
import { type ColourChange, colourChangesOf, fadingFill, gradientOf, withOpacity } from './lineStroke';
import { PlotCursor } from './plotCursor';
import { type PlotData, plotDataOf } from './plotData';
import {
  drawAverage,
  drawExtreme,
  drawGrid,
  drawScales,
  drawStrips,
  drawTimes,
  type Layout,
  layOut,
  paneOf,
  type PlotArea,
} from './plotDrawing';
import { followGestures, type Movable } from './plotGestures';
import { type PlotLook, readLook } from './plotLook';
import { fitRange, type TimeRange } from './scales';
import type { PlotLine, PlotScale, TimePlotProps } from './TimePlot';

/** The delay before `onRange` is called, in milliseconds. */
const rangeDelay = 300;
/** A tap this close to the cursor removes it, in pixels. */
const cursorReach = 12;

/** A plot on a canvas. uPlot draws the lines, this class draws everything around them. */
export class Plot implements Movable {
  private host!: HTMLElement;
  private props!: TimePlotProps;
  private chart: uPlot | undefined;
  private look!: PlotLook;
  private layout!: Layout;
  private colourChanges: ColourChange[][] = [];
  private singleReadings: PlotData['singleReadings'] = [];
  /** If the options change, the chart is recreated. */
  private optionsKey = '';
  /** The visible part, once the user has zoomed in. */
  private zoomedRange: TimeRange | undefined;
  private rangeTimer: ReturnType<typeof setTimeout> | undefined;
  private endGestures: (() => void) | undefined;
  private insets: readonly number[] = [];
  private readonly cursor = new PlotCursor();

  /** Draws the plot in an element until the returned function is called. */
  attach(host: HTMLElement): () => void {
    this.host = host;
    const sizeObserver = new ResizeObserver(() => this.fitToHost());
    const themeObserver = new MutationObserver(() => isSame(this.look, readLook(host)) || this.createChart());
    const redraw = () => this.createChart();
    sizeObserver.observe(host);
    themeObserver.observe(document.documentElement, {
      attributes: true,
      attributeFilter: ['style', 'data-brightness'],
    });
    document.fonts?.addEventListener('loadingdone', redraw);
    return () => {
      this.endGestures?.();
      this.endGestures = undefined;
      sizeObserver.disconnect();
      themeObserver.disconnect();
      document.fonts?.removeEventListener('loadingdone', redraw);
      clearTimeout(this.rangeTimer);
      this.destroyChart();
    };
  }

  update(props: TimePlotProps): void {
    const { props: oldProps, chart, zoomedRange } = this;
    this.props = props;
    if (zoomedRange) this.zoomedRange = fitRange(zoomedRange, props);
    if (!chart || this.optionsKey !== optionsKeyOf(props)) this.createChart();
    else if (!hasSameData(props, oldProps)) chart.setData(this.readData());
    else if (props.from !== oldProps.from || props.to !== oldProps.to) this.applyRange();
    this.placeCursor();
    // A live chart may have moved beyond the visible part.
    if (!isSame(zoomedRange, this.zoomedRange)) props.onRange?.(this.zoomedRange);
  }

  get range(): TimeRange {
    return this.zoomedRange ?? this.props;
  }

  get width(): number {
    const [, right, , left] = this.layout.padding;
    return Math.max((this.chart?.width ?? 0) - left - right, 1);
  }

  get left(): number {
    return this.layout.padding[3];
  }

  show(range: TimeRange): void {
    const newRange = fitRange(range, this.props);
    const isWhole = newRange.to - newRange.from >= this.props.to - this.props.from;
    this.zoomedRange = isWhole ? undefined : newRange;
    this.applyRange();
    this.placeCursor();
    clearTimeout(this.rangeTimer);
    this.rangeTimer = setTimeout(() => this.props.onRange?.(this.zoomedRange), rangeDelay);
  }

  moveCursor(x: number, isTap: boolean): void {
    const { range, width, props } = this;
    const isTaken = isTap && props.cursor !== undefined && Math.abs(this.xOf(props.cursor) - x) <= cursorReach;
    const share = Math.min(Math.max(x / width, 0), 1);
    props.onCursor?.(isTaken ? undefined : Math.round(range.from + share * (range.to - range.from)));
  }

  private createChart() {
    this.destroyChart();
    const { host, props } = this;
    const { clientWidth: width, clientHeight: height } = host;
    // An element without a size gets its chart later.
    if (!props || !width || !height || !document.createElement('canvas').getContext('2d')) return;
    this.look = readLook(host);
    this.layout = layOut(props.scales, this.look);
    this.optionsKey = optionsKeyOf(props);
    const [top, , bottom] = this.layout.padding;
    const plotHeight = height - top - bottom;
    const chart = new uPlot(
      {
        width,
        height,
        ms: 1,
        padding: this.layout.padding,
        legend: { show: false },
        cursor: { show: false },
        axes: [{ show: false }],
        scales: {
          x: { time: false, range: () => [this.range.from, this.range.to] },
          ...Object.fromEntries(
            props.scales.map((scale, index) => [`s${index}`, { range: stretch(scale, props.scales, plotHeight) }]),
          ),
        },
        ...this.seriesOf(props),
        hooks: {
          drawClear: [
            (chart) => this.drawInPixels(chart, (pen, area) => drawGrid(pen, area, this.props.scales, this.look)),
          ],
          draw: [(chart) => this.drawInPixels(chart, (pen, area) => this.drawAround(chart, pen, area))],
        },
      },
      this.readData(),
      host,
    );
    this.chart = chart;
    chart.over.append(this.cursor.element);
    this.endGestures ??= followGestures(host, this);
    this.placeCursor();
    this.reportInsets();
  }

  private destroyChart() {
    this.chart?.destroy();
    this.chart = undefined;
  }

  private fitToHost() {
    const { clientWidth: width, clientHeight: height } = this.host;
    // The panes depend on the height.
    if (!this.chart || height !== this.chart.height) return this.createChart();
    if (width === this.chart.width) return;
    this.chart.setSize({ width, height });
    this.placeCursor();
  }

  private applyRange() {
    const { from, to } = this.range;
    this.chart?.setScale('x', { min: from, max: to });
  }

  private readData(): uPlot.AlignedData {
    const { lines, from, to } = this.props;
    this.colourChanges = lines.map(colourChangesOf);
    const { table, singleReadings } = plotDataOf(lines, from, to);
    this.singleReadings = singleReadings;
    return table;
  }

  private seriesOf({ lines, scales }: TimePlotProps): Pick<uPlot.Options, 'series' | 'bands'> {
    const series: uPlot.Series[] = [{}];
    const bands: uPlot.Band[] = [];
    for (const [index, { scale, colour, isStepped, isDashed, hasBand, fill, isFading }] of lines.entries()) {
      const common = { scale: `s${scale}`, points: { show: false } };
      const strokeWith = (opacity: number) => (chart: uPlot) => {
        // A replaced chart may still draw once, and may have had more lines.
        const changes = this.colourChanges[index] ?? [];
        return changes.length ? gradientOf(changes, this.range, chart, opacity) : withOpacity(colour, opacity);
      };
      const fillWith = (opacity: number) => (chart: uPlot) => {
        const [change, ...laterChanges] = this.colourChanges[index] ?? [];
        const isPlain = !isFading || laterChanges.length > 0;
        return isPlain ? strokeWith(opacity)(chart) : fadingFill(chart, change?.colour ?? colour, opacity);
      };
      if (hasBand) {
        bands.push({ series: [series.length, series.length + 1], fill: withOpacity(colour, 0.12) });
        series.push({ ...common, stroke: 'transparent' }, { ...common, stroke: 'transparent' });
      }
      series.push({
        ...common,
        points: { show: false, filter: () => this.singleReadings[index] ?? null, size: 6, width: 0 },
        width: isStepped ? 1.5 : 2,
        stroke: strokeWith(1),
        dash: isDashed && isStepped ? [5, 5] : undefined,
        paths: isStepped ? uPlot.paths.stepped!({ align: 1 }) : uPlot.paths.linear!(),
        ...(fill && !isStepped ? { fill: fillWith(fill), fillTo: () => scales[scale]?.min ?? 0 } : {}),
      });
    }
    return { series, bands };
  }

  private drawAround(chart: uPlot, pen: CanvasRenderingContext2D, area: PlotArea) {
    const { layout, look, props } = this;
    drawStrips(pen, area, this.range, props.strips ?? []);
    for (const [index, line] of props.lines.entries()) {
      if (!line.average) continue;
      const y = area.top + chart.valToPos(line.average.value, `s${line.scale}`);
      drawAverage(pen, area, y, index, line, look);
    }
    for (const [index, { extremes = [] }] of props.scales.entries())
      for (const extreme of extremes) {
        const x = area.left + this.xOf(extreme.time);
        drawExtreme(pen, area, { x, y: area.top + chart.valToPos(extreme.value, `s${index}`) }, extreme, look);
      }
    drawScales(pen, area, layout, props.scales, look);
    const { clockOffset = 0 } = props;
    const clock = { from: this.range.from + clockOffset, to: this.range.to + clockOffset };
    drawTimes(pen, area, clock, layout, look);
  }

  /** Draws on the canvas in CSS pixels. */
  private drawInPixels(chart: uPlot, draw: (pen: CanvasRenderingContext2D, area: PlotArea) => void) {
    if (chart !== this.chart) return;
    const { ctx, bbox } = chart;
    const ratio = uPlot.pxRatio;
    const [left, top, width, height] = [bbox.left, bbox.top, bbox.width, bbox.height].map((size) => size / ratio);
    ctx.save();
    ctx.scale(ratio, ratio);
    ctx.setLineDash([]);
    draw(ctx, { left: left!, top: top!, width: width!, height: height! });
    ctx.restore();
  }

  private xOf(moment: number): number {
    const { from, to } = this.range;
    return (this.width * (moment - from)) / (to - from);
  }

  private placeCursor() {
    if (!this.chart) return;
    const { cursor: moment, clockOffset = 0 } = this.props;
    if (moment === undefined) this.cursor.hide();
    else this.cursor.place(this.xOf(moment), this.width, moment + clockOffset, this.layout.timeText);
  }

  private reportInsets() {
    const [, right, , left] = this.layout.padding;
    if (isSame(this.insets, [left, right])) return;
    this.insets = [left, right];
    this.props.onInsets?.(left, right);
  }
}

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/** All options of a chart, without its data. */
const optionsKeyOf = ({ scales, lines, clockOffset }: TimePlotProps) =>
  JSON.stringify([
    locale(),
    clockOffset,
    scales.map(({ extremes: _extremes, ...scale }) => scale),
    lines.map(({ points: _points, average: _average, ...line }) => line),
  ]);

const hasSameData = ({ strips, lines }: TimePlotProps, oldProps: TimePlotProps) =>
  strips === oldProps.strips && lines.every((line, index) => hasSamePoints(line, oldProps.lines[index]!));

const hasSamePoints = ({ points, colourAt, average }: PlotLine, oldLine: PlotLine) =>
  points === oldLine.points && colourAt === oldLine.colourAt && isSame(average, oldLine.average);

/** The range that makes the scale's own range fill its pane. */
function stretch(scale: PlotScale, scales: readonly PlotScale[], height: number): [number, number] {
  const [low, high] = paneOf(scale.pane, scales, height);
  const fullSpan = (scale.max - scale.min || 1) / (high - low);
  const min = scale.min - low * fullSpan;
  return [min, min + fullSpan];
}
