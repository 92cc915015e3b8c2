import type { ReactNode } from 'react';
import styles from './PulsingIcon.module.css';

/** Makes an icon pulse while it is active; on dark pages it also glows. */
export function PulsingIcon({ isActive, glow, children }: { isActive: boolean; glow: string; children: ReactNode }) {
  return (
    <span className={styles.icon} data-active={isActive || undefined} style={{ '--glow': glow }}>
      {children}
    </span>
  );
}
