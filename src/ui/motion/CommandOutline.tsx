import { type ReactNode, useState } from 'react';
import styles from './CommandOutline.module.css';

interface CommandOutlineProps {
  isBusy: boolean;
  /** Looked at when the command has ended. */
  hasFailed?: boolean;
  /** Around buttons the light runs outside; a row of a card keeps it within its edges. */
  isAround?: boolean;
  children: ReactNode;
}

/** A light runs round the content while its command is on the way; then the outline is green or red for a moment. */
export function CommandOutline({ isBusy, hasFailed, isAround, children }: CommandOutlineProps) {
  const [wasBusy, setWasBusy] = useState(isBusy);
  const [result, setResult] = useState<'done' | 'failed'>();
  if (wasBusy !== isBusy) {
    setWasBusy(isBusy);
    setResult(isBusy ? undefined : hasFailed ? 'failed' : 'done');
  }
  return (
    <div className={styles.outlined} data-outline={isBusy ? 'busy' : result}>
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
