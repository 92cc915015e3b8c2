import styles from './ColourBar.module.css';
import type { TimeRange } from './scales';
import type { PlotStrip } from './TimePlot';

interface ColourBarProps extends TimeRange {
  spans: PlotStrip['spans'];
}

/** In SVG units, so that spans are precise at any width. */
const width = 10_000;

/** Coloured spans of time as one bar. It fills its parent. */
export function ColourBar({ spans, from, to }: ColourBarProps) {
  const xOf = (time: number) =>
    Math.round((width * (Math.min(Math.max(time, from), to) - from)) / Math.max(to - from, 1));
  // One path for each colour, since a state can change thousands of times.
  const paths = new Map<string, string>();
  for (const { colour, ...span } of spans) {
    if (span.to <= from || span.from >= to) continue;
    const [left, right] = [xOf(span.from), xOf(span.to)];
    paths.set(colour, `${paths.get(colour) ?? ''}M${left} 0H${Math.max(right, left + 1)}V1H${left}Z`);
  }
  return (
    <svg className={styles.bar} viewBox={`0 0 ${width} 1`} preserveAspectRatio="none" aria-hidden>
      {Array.from(paths, ([colour, path]) => (
        <path key={colour} fill={colour} d={path} />
      ))}
    </svg>
  );
}
