import type { ReactNode } from 'react';
import styles from './Readings.module.css';

export interface Reading {
  label: string;
  value: ReactNode;
  /** Whether the value is a text of several lines, shown in smaller letters. */
  isList?: boolean;
}

interface ReadingsProps {
  values: readonly Reading[];
  /** Whether a phone shows three readings side by side instead of two. */
  isDense?: boolean;
  /** Whether a thin line separates the readings. */
  isDivided?: boolean;
}

/** The current readings of a device, side by side, each value above its label. */
export function Readings({ values, isDense, isDivided }: ReadingsProps) {
  return (
    <dl className={styles.values} data-dense={isDense || undefined} data-divided={isDivided || undefined}>
      {values.map(({ label, value, isList }, at) => (
        <div key={at} data-list={isList || undefined} data-missing={value === '--' || undefined}>
          <dt>{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  );
}
