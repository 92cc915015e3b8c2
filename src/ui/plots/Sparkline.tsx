import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import type { ChartPoint } from '../../core/charts/series';
import { clockText } from '../../core/texts/dateText';
import { toDisplayTime } from '../../core/texts/displayTime';
import { shownLanguage } from '../../core/texts/language';
import { locale } from '../dates/timeText';
import { textWidth } from '../theme/textWidth';
import type { TimeRange } from './scales';
import styles from './Sparkline.module.css';

interface SparklineProps extends TimeRange {
  /** Oldest first; points without a value are skipped. */
  points: readonly ChartPoint[];
  /** For the highest and the lowest value, which are written beside the line. */
  decimals: number;
  /** Shown if there are too few values. */
  empty: string;
}

/** A small line chart, labelled only with its highest and lowest value. It fills its parent, above the times. */
export const Sparkline = observer(function Sparkline({ points, from, to, decimals, empty }: SparklineProps) {
  const language = locale();
  const format = useMemo(() => {
    const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
    return new Intl.NumberFormat(language, digits);
  }, [language, decimals]);
  const inside = pointsBetween(points, from, to);
  if (inside.length < 2) return <p className={styles.empty}>{empty}</p>;
  const values = inside.map(({ value }) => value);
  const [lowest, highest] = [Math.min(...values), Math.max(...values)];
  // Nearly constant values are drawn in the middle.
  const spread = Math.max(highest - lowest, 0.2);
  const bottom = (lowest + highest - spread) / 2;
  const curve = smoothPath(
    inside.map(({ time, value }) => ({
      x: (100 * (time - from)) / Math.max(to - from, 1),
      y: 100 * (1 - (value - bottom) / spread),
    })),
  );
  const end = (100 * (inside.at(-1)!.time - from)) / Math.max(to - from, 1);
  const start = (100 * (inside[0]!.time - from)) / Math.max(to - from, 1);
  return (
    <div className={styles.sparkline}>
      <svg viewBox="0 0 100 100" preserveAspectRatio="none" aria-hidden>
        <path className={styles.area} d={`${curve}L${end} 100L${start} 100Z`} />
        <path className={styles.line} d={curve} />
      </svg>
      <span className={styles.highest}>{format.format(highest)}</span>
      <span className={styles.lowest}>{format.format(lowest)}</span>
    </div>
  );
});

interface BackwardTimesProps extends TimeRange {
  /** In pixels. */
  width: number;
  textScale: number;
}

/** The times below a sparkline: its end at the right, and before it how long ago, if the labels fit. */
export const BackwardTimes = observer(function BackwardTimes({ from, to, width, textScale }: BackwardTimesProps) {
  const margin = Math.min(7, width / 2);
  const labels: { text: string; left: number }[] = [];
  let free = Infinity;
  for (let part = 0; part <= 5 && to > from; part++) {
    const text = timeAgo((part * (to - from)) / 5, to);
    const length = 8 * textScale * textWidth(text, 500);
    const middle = width * (1 - part / 5) - length / 2;
    const left = Math.max(Math.min(middle, width - margin - length), margin);
    if (left + length + 8 > free) continue;
    labels.push({ text, left });
    free = left;
  }
  return (
    <div className={styles.times}>
      {labels.map(({ text, left }) => (
        <span key={text} style={{ left }}>
          {text}
        </span>
      ))}
    </div>
  );
});

const units = { ru: ['д', 'ч', 'мин', 'с'], en: ['d', 'h', 'min', 's'] };

/** "14:05" for the end itself, otherwise "−4 h 48 min". */
function timeAgo(duration: number, end: number): string {
  const seconds = Math.trunc(duration / 1000);
  if (!seconds) return clockText(toDisplayTime(new Date(end)));
  const counts = [seconds / 86_400, (seconds / 3600) % 24, (seconds / 60) % 60, seconds % 60].map(Math.trunc);
  const parts = counts.flatMap((count, index) => (count ? `${count} ${units[shownLanguage()][index]}` : []));
  return `−${parts.join(' ')}`;
}

/** The values within the period, with an interpolated one at its start if possible. */
function pointsBetween(points: readonly ChartPoint[], from: number, to: number): { time: number; value: number }[] {
  const inside = points.flatMap(({ time, value }) =>
    time >= from && time <= to && value !== undefined ? { time, value } : [],
  );
  const next = points.findIndex(({ time }) => time >= from);
  const [before, first] = [points[next - 1], points[next]];
  if (before?.value === undefined || first?.value === undefined || first.time === from || first.time > to)
    return inside;
  const share = (from - before.time) / (first.time - before.time);
  return [{ time: from, value: before.value + share * (first.value - before.value) }, ...inside];
}

interface Place {
  x: number;
  y: number;
}

/** Returns an SVG path through all points that never overshoots them (Steffen's interpolation). */
export function smoothPath(points: readonly Place[]): string {
  const round = (value: number) => Math.round(100 * value) / 100;
  const write = ({ x, y }: Place) => `${round(x)} ${round(y)}`;
  const widths = points.slice(1).map(({ x }, index) => x - points[index]!.x);
  const slopes = widths.map((width, index) => (width ? (points[index + 1]!.y - points[index]!.y) / width : 0));
  const tangents = points.map((_, index) => {
    const [before, after] = [slopes[index - 1], slopes[index]];
    if (before === undefined || after === undefined) return before ?? after ?? 0;
    if (before * after <= 0) return 0;
    const [left, right] = [widths[index - 1]!, widths[index]!];
    const mean = (before * right + after * left) / (left + right);
    return Math.sign(before) * 2 * Math.min(Math.abs(before), Math.abs(after), Math.abs(mean) / 2);
  });
  return points
    .map((point, index) => {
      const before = points[index - 1];
      if (!before) return `M${write(point)}`;
      const third = widths[index - 1]! / 3;
      const leave = { x: before.x + third, y: before.y + tangents[index - 1]! * third };
      const arrive = { x: point.x - third, y: point.y - tangents[index]! * third };
      return `C${write(leave)} ${write(arrive)} ${write(point)}`;
    })
    .join('');
}
