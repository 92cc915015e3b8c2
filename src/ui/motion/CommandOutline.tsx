import { type ReactNode, useState } from 'react';
import styles from './CommandOutline.module.css';

interface CommandOutlineProps {
  isBusy: boolean;
  /** Read when the command has ended. If undefined, no result is shown. */
  hasFailed: boolean | undefined;
  /** Draws the outline outside the content, as for buttons, not within it, as for rows of a card. */
  isAround?: boolean;
  /** Names several rows of one setting for screen readers. */
  label?: string;
  children: ReactNode;
}

/** Outlines the content with a moving light while its command is in flight, then briefly in green or red. */
export function CommandOutline({ isBusy, hasFailed, isAround, label, children }: CommandOutlineProps) {
  const [wasBusy, setWasBusy] = useState(isBusy);
  const [result, setResult] = useState<'done' | 'failed'>();
  if (wasBusy !== isBusy) {
    setWasBusy(isBusy);
    setResult(isBusy || hasFailed === undefined ? undefined : hasFailed ? 'failed' : 'done');
  }
  return (
    <div className={styles.outlined} data-outline={isBusy ? 'busy' : result} role={label && 'group'} aria-label={label}>
      {children}
      {(isBusy || result) && (
        <div
          className={`${styles.outline} ${isAround ? styles.around : ''}`}
          onAnimationEnd={() => setResult(undefined)}
        />
      )}
    </div>
  );
}
