import { useLayoutEffect, useRef, useState } from 'react';
import 'uplot/dist/uPlot.min.css';
import type { ChartPoint } from '../../core/charts/series';
import { Plot } from './plot';
import styles from './TimePlot.module.css';

export interface PlotLine {
  /** Oldest first; a point without a value breaks the line. */
  points: readonly ChartPoint[];
  /** The index of the line's scale in `scales`. */
  scale: number;
  colour: string;
  /** Returns the line's colour from a point on; undefined for its usual one. */
  colourAt?: (point: ChartPoint) => string | undefined;
  isStepped?: boolean;
  isDashed?: boolean;
  /** Whether to fill the band between the lowest and highest values. */
  hasBand?: boolean;
  /** The opacity of the area below, from 0 to 1. */
  fill?: number;
  /** Whether the area's colour fades towards the bottom; not if the line changes its colour. */
  isFading?: boolean;
  /** Drawn as a dashed line with a label. */
  average?: { value: number; label: string };
}

export interface PlotScale {
  min: number;
  max: number;
  step: number;
  unit?: string;
  colour?: string;
  /** 0 for the upper pane, 1 for the lower one. */
  pane: 0 | 1;
  /** Whether its labels have a decimal point in every language. */
  hasPoint?: boolean;
  /** The grid lines with their labels, if they don't begin at `min`. */
  grid?: readonly { value: number; label: string }[];
  /** The highest and the lowest point of its lines, to be labelled. */
  extremes?: readonly PlotExtreme[];
}

export interface PlotExtreme {
  time: number;
  value: number;
  label: string;
  /** Whether the label is above the point. */
  isHighest: boolean;
}

/** Coloured spans of time between two heights, as fractions of the plot's height from its bottom. */
export interface PlotStrip {
  spans: readonly { from: number; to: number; colour: string }[];
  low: number;
  high: number;
}

export interface TimePlotProps {
  lines: readonly PlotLine[];
  scales: readonly PlotScale[];
  strips?: readonly PlotStrip[];
  /** The whole period, in milliseconds; zoomed in, the plot shows a part of it. A new `key` resets the plot. */
  from: number;
  to: number;
  /** The offset of the displayed time zone from UTC, in milliseconds. */
  clockOffset?: number;
  /** The moment that the user has tapped. */
  cursor?: number;
  onCursor?(moment: number | undefined): void;
  /** Called with the visible part; undefined for the whole. */
  onRange?(range: { from: number; to: number } | undefined): void;
  /** Called with the plotting area's distance from both edges, to align content below the plot. */
  onInsets?(left: number, right: number): void;
}

/** A line chart over time that can be dragged and zoomed. A tap or long press sets the cursor. It fills its parent. */
export function TimePlot(props: TimePlotProps) {
  const host = useRef<HTMLDivElement>(null);
  const [plot] = useState(() => new Plot());
  useLayoutEffect(() => plot.attach(host.current!), [plot]);
  useLayoutEffect(() => plot.update(props));
  return <div ref={host} className={styles.plot} />;
}
