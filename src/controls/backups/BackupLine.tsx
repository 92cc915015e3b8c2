import type { ReactNode } from 'react';
import { catalogText } from '../../core/texts/catalogTexts';
import { Button } from '../../ui/basics/Button';
import styles from './BackupLine.module.css';

interface ActionProps {
  isBusy?: boolean;
  isDisabled?: boolean;
  onPress: () => void;
}

interface BackupLineProps {
  id: number;
  title: ReactNode;
  /** The name of the backup's file. */
  name?: string;
  restore: ActionProps;
  download: ActionProps;
  remove: ActionProps;
}

/** A backup's row, with buttons to restore, download and delete it. */
export function BackupLine({ id, title, name, restore, download, remove }: BackupLineProps) {
  return (
    <div className={styles.row}>
      <div className={styles.texts}>
        <p>{title}</p>
        {name && <p className={styles.name}>{name}</p>}
      </div>
      <div className={styles.buttons}>
        <Button
          {...restore}
          kind="pill"
          icon="qelvo-icon-clock-rotate-left"
          label={catalogText('app.backupRestore')}
          id={`backup.restore.${id}`}
        />
        <Button
          {...download}
          kind="round"
          icon="assets/icons/update_app.svg"
          label={catalogText('app.download')}
          id={`backup.download.${id}`}
        />
        <Button
          {...remove}
          kind="round"
          icon="qelvo-icon-trash-can"
          isDestructive
          label={catalogText('global.delete')}
          id={`backup.delete.${id}`}
        />
      </div>
    </div>
  );
}
