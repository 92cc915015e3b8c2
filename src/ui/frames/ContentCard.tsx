import type { ReactNode } from 'react';
import styles from './ContentCard.module.css';

export function ContentCard({ children }: { children: ReactNode }) {
  return <div className={styles.card}>{children}</div>;
}
