import { useLayoutEffect, useRef, useState } from 'react';
import 'uplot/dist/uPlot.min.css';
import type { ChartPoint } from '../../core/charts/series';
import { Plot } from './plot';
import styles from './TimePlot.module.css';

export interface PlotLine {
  /** Oldest first; a point without a value breaks the line. */
  points: readonly ChartPoint[];
  /** The place of its scale in `scales`. */
  scale: number;
  colour: string;
  /** The line changes colour on its way; undefined where it keeps its own. */
  colourAt?: (point: ChartPoint) => string | undefined;
  isStepped?: boolean;
  isDashed?: boolean;
  /** Shows the room between lowest and highest values. */
  hasBand?: boolean;
  /** Tints the room below, from 0 to 1. */
  fill?: number;
  /** The text beside the line of its average. */
  average?: { value: number; label: string };
}

export interface PlotScale {
  min: number;
  max: number;
  step: number;
  unit?: string;
  colour?: string;
  /** The upper pane or the lower one. */
  pane: 0 | 1;
}

/** Coloured spans between two heights, as parts of the plot's height from its bottom. */
export interface PlotStrip {
  spans: readonly { from: number; to: number; colour: string }[];
  low: number;
  high: number;
}

export interface TimePlotProps {
  lines: readonly PlotLine[];
  scales: readonly PlotScale[];
  strips?: readonly PlotStrip[];
  /** The whole time, in milliseconds; zoomed in, the plot shows a part of it. A `key` begins it afresh. */
  from: number;
  to: number;
  /** What the clock shows is later than the times by so many milliseconds. */
  clockOffset?: number;
  /** The moment that the user has tapped. */
  cursor?: number;
  onCursor?(moment: number | undefined): void;
  /** What is in sight now; undefined for the whole. */
  onRange?(range: { from: number; to: number } | undefined): void;
  /** How far the plot's inside lies from the left and right edge, for what stands below it. */
  onInsets?(left: number, right: number): void;
}

/** Lines over time. Sideways it moves and zooms; a tap or a held finger asks for a moment. It fills its parent. */
export function TimePlot(props: TimePlotProps) {
  const host = useRef<HTMLDivElement>(null);
  const [plot] = useState(() => new Plot());
  useLayoutEffect(() => plot.attach(host.current!), [plot]);
  useLayoutEffect(() => plot.update(props));
  return <div ref={host} className={styles.plot} />;
}
