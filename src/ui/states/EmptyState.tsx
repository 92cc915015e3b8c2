import { Button, type ButtonProps } from '../basics/Button';
import { Icon } from '../icons/Icon';
import styles from './EmptyState.module.css';
import { RetryButton } from './RetryButton';

interface EmptyStateProps {
  icon: string;
  title: string;
  hint?: string;
  action?: Pick<ButtonProps, 'label' | 'onPress' | 'isBusy' | 'id'>;
  /** Asks again for what hasn't come, also by itself once a lost connection is back. */
  onRetry?: () => void;
  retryLabel?: string;
  retryId?: string;
}

/** What a list or page shows when it has nothing; stands in the middle of a flexible column. */
export function EmptyState({ icon, title, hint, action, onRetry, retryLabel, retryId }: EmptyStateProps) {
  return (
    <div className={styles.empty}>
      <div className={styles.icon}>
        <Icon name={icon} size={40} />
      </div>
      <h2 className={styles.title}>{title}</h2>
      {hint && <p className={styles.hint}>{hint}</p>}
      {(action || onRetry) && (
        <div className={styles.action}>
          {action && <Button {...action} />}
          {onRetry && <RetryButton label={retryLabel} onRetry={onRetry} id={retryId} />}
        </div>
      )}
    </div>
  );
}
