import type { ReactNode } from 'react';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import styles from '../settings.module.css';

interface BlockProps {
  title: string;
  isBusy?: boolean;
  hasFailed?: boolean;
  isDimmed?: boolean;
  children: ReactNode;
}

/** The frame of a setting that needs more than a row. */
export function Block({ title, isBusy = false, hasFailed, isDimmed, children }: BlockProps) {
  return (
    <CommandOutline isBusy={isBusy} hasFailed={hasFailed}>
      <div className={styles.block} data-dimmed={isDimmed || undefined}>
        <h3 className={styles.title}>{title}</h3>
        {children}
      </div>
    </CommandOutline>
  );
}
