import type { ReactNode } from 'react';
import styles from './PulsingIcon.module.css';

/** Makes any icon breathe while something is on; in the dark it glows. */
export function PulsingIcon({ isActive, glow, children }: { isActive: boolean; glow: string; children: ReactNode }) {
  return (
    <span className={styles.icon} data-active={isActive || undefined} style={{ '--glow': glow }}>
      {children}
    </span>
  );
}
