import { useState } from 'react';
import { Button } from 'react-aria-components/Button';
import { Spinner } from '../basics/Spinner';
import { Icon } from '../icons/Icon';
import styles from './ActionList.module.css';

export interface ActionItem {
  label: string;
  subtitle?: string;
  icon?: string;
  /** "main" is filled, "danger" red. */
  kind?: 'plain' | 'main' | 'danger';
  /** For an action that opens a page or a sheet. */
  hasChevron?: boolean;
  isDisabled?: boolean;
  /** While its promise is pending, the item is busy and the others are disabled. */
  onPress: () => void | Promise<void>;
  id?: string;
}

/** A column of action buttons, one of which may be running. */
export function ActionList({ items }: { items: readonly ActionItem[] }) {
  const [runningLabel, setRunningLabel] = useState<string>();

  const run = async ({ label, onPress }: ActionItem) => {
    const promise = onPress();
    if (!promise) return;
    setRunningLabel(label);
    try {
      await promise;
    } finally {
      setRunningLabel(undefined);
    }
  };

  return (
    <div className={styles.list}>
      {items.map((item) => {
        const { label, subtitle, icon, kind = 'plain', hasChevron, isDisabled, id } = item;
        const isBusy = runningLabel === label;
        return (
          <Button
            key={label}
            className={`${styles.item} ${styles[kind]}`}
            isDisabled={isDisabled || (runningLabel !== undefined && !isBusy)}
            isPending={isBusy}
            onPress={() => void run(item)}
            data-testid={id}
          >
            {icon && <Icon name={icon} size={22} />}
            <span className={styles.text}>
              {label}
              {subtitle && <small>{subtitle}</small>}
            </span>
            {isBusy ? <Spinner /> : hasChevron && <Icon name="forward" size={18} />}
          </Button>
        );
      })}
    </div>
  );
}
