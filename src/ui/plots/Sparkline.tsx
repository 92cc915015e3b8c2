import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import type { ChartPoint } from '../../core/charts/series';
import { clockText } from '../../core/texts/dateText';
import { toDisplayTime } from '../../core/texts/displayTime';
import { shownLanguage } from '../../core/texts/language';
import { locale } from '../dates/timeText';
import { textWidth } from '../theme/textWidth';
import type { TimeRange } from './scales';
import { smoothPath } from './smoothPath';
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
  const visiblePoints = pointsBetween(points, from, to);
  if (visiblePoints.length < 2) return <p className={styles.empty}>{empty}</p>;
  const values = visiblePoints.map(({ value }) => value);
  const [lowest, highest] = [Math.min(...values), Math.max(...values)];
  // Nearly constant values are drawn in the middle.
  const spread = Math.max(highest - lowest, 0.2);
  const bottom = (lowest + highest - spread) / 2;
  const curvePoints = visiblePoints.map(({ time, value }) => ({
    x: (100 * (time - from)) / Math.max(to - from, 1),
    y: 100 * (1 - (value - bottom) / spread),
  }));
  const curve = smoothPath(curvePoints);
  return (
    <div className={styles.sparkline}>
      <svg viewBox="0 0 100 100" preserveAspectRatio="none" aria-hidden>
        <path className={styles.area} d={`${curve}L${curvePoints.at(-1)!.x} 100L${curvePoints[0]!.x} 100Z`} />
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

const labelIntervals = 5;

/** The times below a sparkline: its end at the right, and before it how long ago, if the labels fit. */
export const BackwardTimes = observer(function BackwardTimes({ from, to, width, textScale }: BackwardTimesProps) {
  const sideMargin = Math.min(7, width / 2);
  const labels: { text: string; left: number }[] = [];
  let nextLeft = Infinity;
  for (let interval = 0; interval <= labelIntervals && to > from; interval++) {
    const text = timeAgo((interval * (to - from)) / labelIntervals, to);
    const labelWidth = 8 * textScale * textWidth(text, 500);
    const middle = width * (1 - interval / labelIntervals) - labelWidth / 2;
    const left = Math.max(Math.min(middle, width - sideMargin - labelWidth), sideMargin);
    if (left + labelWidth + 8 > nextLeft) continue;
    labels.push({ text, left });
    nextLeft = left;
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
  const innerPoints = points.flatMap(({ time, value }) =>
    time >= from && time <= to && value !== undefined ? { time, value } : [],
  );
  const firstIndex = points.findIndex(({ time }) => time >= from);
  const [before, first] = [points[firstIndex - 1], points[firstIndex]];
  if (before?.value === undefined || first?.value === undefined || first.time === from || first.time > to)
    return innerPoints;
  const share = (from - before.time) / (first.time - before.time);
  return [{ time: from, value: before.value + share * (first.value - before.value) }, ...innerPoints];
}
