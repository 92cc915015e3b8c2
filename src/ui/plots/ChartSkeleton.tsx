import { type CSSProperties, useId } from 'react';
import styles from './ChartSkeleton.module.css';

interface ChartSkeletonProps {
  /** What the chart will show: lines, or only lanes of states. */
  kind: 'lines' | 'lanes';
  lanes?: number;
}

const curveHeights = [55, 35, 60, 45, 70, 40, 50, 25, 42];
const pillWidths = [18, 12, 27, 8, 20, 15];

/** An SVG path through all points that is level at each of them. */
const curve = curveHeights
  .map((y, index) => {
    const x = 12.5 * index;
    const half = x - 6.25;
    return index ? `C${half} ${curveHeights[index - 1]} ${half} ${y} ${x} ${y}` : `M${x} ${y}`;
  })
  .join('');

/** The placeholder for a chart that is still loading. It fills its parent. */
export function ChartSkeleton({ kind, lanes = 1 }: ChartSkeletonProps) {
  return <div className={styles.skeleton}>{kind === 'lines' ? <Lines /> : <Lanes count={lanes} />}</div>;
}

function Lines() {
  const gradientId = useId();
  return (
    <svg className={styles.lines} viewBox="0 0 100 100" preserveAspectRatio="none" aria-hidden>
      <linearGradient id={gradientId} gradientUnits="userSpaceOnUse" x2="0" y2="100">
        <stop stopColor="currentColor" stopOpacity={0.22} />
        <stop offset={1} stopColor="currentColor" stopOpacity={0} />
      </linearGradient>
      <path className={styles.grid} d="M0 0H100M0 25H100M0 50H100M0 75H100M0 100H100" />
      <path fill={`url(#${gradientId})`} stroke="none" d={`${curve}V100H0Z`} />
      <path className={styles.curve} d={curve} />
    </svg>
  );
}

function Lanes({ count }: { count: number }) {
  return (
    <div className={styles.lanes}>
      {Array.from({ length: Math.min(Math.max(count, 1), 6) }, (_, lane) => (
        <div key={lane} className={styles.lane}>
          {pillsOf(lane).map((width, index) => (
            <i key={index} style={{ '--share': `${width}%` } as CSSProperties} data-strong={(lane + index) % 2 === 0} />
          ))}
        </div>
      ))}
    </div>
  );
}

/** The widths of the pills in a lane. Each lane starts with another one. */
function pillsOf(lane: number): number[] {
  const pills = [];
  for (let left = 100, index = lane; left > 0; index++) {
    const width = Math.min(pillWidths[index % pillWidths.length]!, left);
    pills.push(width);
    left -= width;
  }
  return pills;
}
