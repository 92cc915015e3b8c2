import { ProgressBar } from 'react-aria-components/ProgressBar';
import styles from './ProgressCard.module.css';

interface ProgressCardProps {
  title: string;
  /** Undefined while the progress is unknown. */
  percent?: number;
  status: string;
  id?: string;
}

/** A card with the progress of a long operation. */
export function ProgressCard({ title, percent, status, id }: ProgressCardProps) {
  const isKnown = percent !== undefined;
  return (
    <div className={styles.card}>
      <div className={styles.line} aria-hidden="true">
        <span>{title}</span>
        {isKnown && <span>{percent}%</span>}
      </div>
      <ProgressBar
        className={styles.bar!}
        aria-label={title}
        value={percent ?? 0}
        isIndeterminate={!isKnown}
        valueLabel={isKnown ? `${percent}%, ${status}` : status}
        data-testid={id}
      >
        <div
          className={styles.done}
          style={isKnown ? { width: `${percent}%` } : {}}
          data-running={!isKnown || undefined}
        />
      </ProgressBar>
      <p className={styles.status}>{status}</p>
    </div>
  );
}
