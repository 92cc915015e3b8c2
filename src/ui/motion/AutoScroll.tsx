import type { ReactNode } from 'react';
import styles from './AutoScroll.module.css';

/** A text too long for its one line moves to and fro. */
export function AutoScroll({ children }: { children: ReactNode }) {
  return (
    <span className={styles.line}>
      <span className={styles.text}>{children}</span>
    </span>
  );
}
