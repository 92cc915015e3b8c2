import type { ReactNode } from 'react';
import styles from './navigation.module.css';

/** A whole page: its bar stands still, the rest scrolls under it; both keep clear of the screen's edges. */
export function PageFrame({ bar, children }: { bar?: ReactNode; children: ReactNode }) {
  return (
    <div className={styles.frame}>
      {bar}
      <main className={styles.scroller}>{children}</main>
    </div>
  );
}
