import type { ReactNode } from 'react';
import styles from './navigation.module.css';

interface PageFrameProps {
  bar?: ReactNode;
  /** Takes the whole width of a large screen: for pictures, boards and tables. */
  isWide?: boolean;
  children: ReactNode;
}

/** A whole page: its bar stands still, the rest scrolls under it; both keep clear of the screen's edges. */
export function PageFrame({ bar, isWide, children }: PageFrameProps) {
  return (
    <div className={styles.frame}>
      {bar}
      <main className={styles.scroller} data-wide={isWide || undefined}>
        {children}
      </main>
    </div>
  );
}
