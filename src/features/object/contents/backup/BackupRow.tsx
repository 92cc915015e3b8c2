import { observer } from 'mobx-react-lite';
import { BackupLine } from '../../../../controls/backups/BackupLine';
import type { DeviceFile } from '../../../../core/api/deviceFiles';
import { CommandOutline } from '../../../../ui/motion/CommandOutline';
import { useNavigator } from '../../../../ui/navigation/page';
import { deleteBackup, downloadBackup, restoreBackup } from './actions';
import type { Backups } from './backups';
import { backupDate } from './fileName';

/** One backup and its actions. */
export const BackupRow = observer(function BackupRow({ backups, backup }: { backups: Backups; backup: DeviceFile }) {
  const navigator = useNavigator();
  const { id, name } = backup;
  const { transfer } = backups;
  const ownTransfer = transfer?.id === id ? transfer : undefined;
  return (
    <CommandOutline isBusy={backups.isBeingRestored(id)} hasFailed={backups.hasRestoreFailed(id)}>
      <BackupLine
        id={id}
        title={backupDate(backup)}
        name={name}
        restore={{ isDisabled: !backups.isReady, onPress: () => void restoreBackup(navigator, backups, backup) }}
        download={{
          isBusy: ownTransfer?.isDeletion === false,
          isDisabled: !!transfer && !ownTransfer,
          onPress: () => void downloadBackup(navigator, backups, backup),
        }}
        remove={{
          isBusy: ownTransfer?.isDeletion === true,
          isDisabled: !backups.canDelete && !ownTransfer?.isDeletion,
          onPress: () => void deleteBackup(navigator, backups, backup),
        }}
      />
    </CommandOutline>
  );
});
