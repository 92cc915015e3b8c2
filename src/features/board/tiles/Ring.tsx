import type { ReactNode } from 'react';
import styles from './Ring.module.css';

interface RingProps {
  /** How far it is filled; more than 100 is full. */
  percent: number | undefined;
  colour?: string;
  /** Shown in the middle of the ring. */
  children: ReactNode;
}

/** A progress ring, as large as its container. */
export function Ring({ percent, colour = 'var(--accent)', children }: RingProps): ReactNode {
  const filledPercent = Math.min(Math.max(percent ?? 0, 0), 100);
  return (
    <div className={styles.ring}>
      <svg viewBox="0 0 84 84" aria-hidden="true">
        <circle cx="42" cy="42" r="37.8" />
        {filledPercent > 0 && (
          <circle
            cx="42"
            cy="42"
            r="37.8"
            pathLength="100"
            strokeDasharray={`${filledPercent} 100`}
            style={{ stroke: colour }}
          />
        )}
      </svg>
      <div className={styles.middle}>{children}</div>
    </div>
  );
}
