import { observer } from 'mobx-react-lite';
import type { DeviceFile } from '../../../../core/api/deviceFiles';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { Button } from '../../../../ui/basics/Button';
import { CommandOutline } from '../../../../ui/motion/CommandOutline';
import { useNavigator } from '../../../../ui/navigation/page';
import { deleteBackup, downloadBackup, restoreBackup } from './actions';
import styles from './backup.module.css';
import type { Backups } from './backups';
import { backupDate } from './fileName';

/** One backup, and what can be done with it. */
export const BackupRow = observer(function BackupRow({ backups, backup }: { backups: Backups; backup: DeviceFile }) {
  const navigator = useNavigator();
  const { id, name } = backup;
  const { transfer } = backups;
  const own = transfer?.id === id ? transfer : undefined;
  return (
    <CommandOutline isBusy={backups.isBeingRestored(id)} hasFailed={backups.hasRestoreFailed(id)}>
      <div className={styles.row}>
        <div className={styles.texts}>
          <p>{backupDate(backup)}</p>
          {name && <p className={styles.name}>{name}</p>}
        </div>
        <div className={styles.buttons}>
          <Button
            kind="pill"
            icon="qelvo-icon-clock-rotate-left"
            label={catalogText('app.backupRestore')}
            isDisabled={!backups.isReady}
            onPress={() => void restoreBackup(navigator, backups, backup)}
            id={`backup.restore.${id}`}
          />
          <Button
            kind="round"
            icon="assets/icons/update_app.svg"
            label={catalogText('app.download')}
            isBusy={own?.isDeletion === false}
            isDisabled={!!transfer && !own}
            onPress={() => void downloadBackup(navigator, backups, backup)}
            id={`backup.download.${id}`}
          />
          <span className={styles.delete}>
            <Button
              kind="round"
              icon="qelvo-icon-trash-can"
              label={catalogText('global.delete')}
              isBusy={own?.isDeletion === true}
              isDisabled={!backups.canDelete && !own?.isDeletion}
              onPress={() => void deleteBackup(navigator, backups, backup)}
              id={`backup.delete.${id}`}
            />
          </span>
        </div>
      </div>
    </CommandOutline>
  );
});
