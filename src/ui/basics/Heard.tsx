import type { ReactNode } from 'react';
import styles from './Heard.module.css';

/** News for those who can't see them: screen readers read it whenever it changes. */
export function Heard({ children }: { children: ReactNode }) {
  return (
    <span className={styles.heard} aria-live="polite">
      {children}
    </span>
  );
}
