import { Button, type ButtonProps } from '../basics/Button';
import { Icon } from '../icons/Icon';
import styles from './EmptyState.module.css';
import { RetryButton } from './RetryButton';

interface EmptyStateProps {
  icon: string;
  title: string;
  hint?: string;
  action?: Pick<ButtonProps, 'label' | 'onPress' | 'isBusy' | 'id'>;
  /** Loads the missing data; also called once a lost connection is back. */
  onRetry?: () => void;
  retryLabel?: string;
  retryId?: string;
}

/** The message of a list or page without content, in the middle of its flex column. */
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
