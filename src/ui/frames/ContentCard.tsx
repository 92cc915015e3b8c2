import type { ReactNode } from 'react';
import styles from './ContentCard.module.css';

/** A piece of content with round corners on the ground of a page. */
export function ContentCard({ children }: { children: ReactNode }) {
  return <div className={styles.card}>{children}</div>;
}
