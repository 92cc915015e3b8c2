import type { ReactNode } from 'react';
import styles from './navigation.module.css';

interface PageFrameProps {
  bar?: ReactNode;
  /** Uses the whole width of a large screen: for pictures, boards and tables. */
  isWide?: boolean;
  children: ReactNode;
}

/** The frame of a page: a fixed bar above the scrolling content, both within the screen's safe area. */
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
