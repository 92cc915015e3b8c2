import type { ReactNode } from 'react';
import styles from './LiveRegion.module.css';

/** Invisible text that screen readers announce whenever it changes. */
export function LiveRegion({ children }: { children: ReactNode }) {
  return (
    <span className={styles.heard} aria-live="polite">
      {children}
    </span>
  );
}
