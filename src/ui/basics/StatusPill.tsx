import type { ReactNode } from 'react';
import styles from './StatusPill.module.css';

/** A short state, such as "Connected", in green or in grey. */
export function StatusPill({ isGood, children }: { isGood?: boolean; children: ReactNode }) {
  return <span className={`${styles.pill} ${isGood ? styles.good : ''}`}>{children}</span>;
}
