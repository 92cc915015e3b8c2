import { Button } from '../basics/Button';
import { Icon } from '../icons/Icon';
import styles from './EmptyState.module.css';

interface EmptyStateProps {
  icon: string;
  title: string;
  hint?: string;
  action?: { label: string; onPress: () => void; isBusy?: boolean; id?: string };
}

/** What a list or page shows when it has nothing; stands in the middle of a flexible column. */
export function EmptyState({ icon, title, hint, action }: EmptyStateProps) {
  return (
    <div className={styles.empty}>
      <div className={styles.icon}>
        <Icon name={icon} size={40} />
      </div>
      <h2 className={styles.title}>{title}</h2>
      {hint && <p className={styles.hint}>{hint}</p>}
      {action && (
        <div className={styles.action}>
          <Button {...action} />
        </div>
      )}
    </div>
  );
}
