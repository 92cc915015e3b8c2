import { observer } from 'mobx-react-lite';
import { commandFailureText } from '../../../core/objects/commandResults';
import { catalogText } from '../../../core/texts/catalogTexts';
import { Button } from '../../../ui/basics/Button';
import { Spinner } from '../../../ui/basics/Spinner';
import { PullToRefresh } from '../../../ui/lists/PullToRefresh';
import { CommandOutline } from '../../../ui/motion/CommandOutline';
import { useHolder } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { ErrorBox } from '../../../ui/states/ErrorBox';
import type { TabProps } from '../contents';
import { createBackup, pickAndRestoreFile } from './backup/actions';
import styles from './backup/backup.module.css';
import { BackupRow } from './backup/BackupRow';
import { Backups } from './backup/backups';

/** The backups of a controller in the cloud. */
export default observer(function Backup({ object }: TabProps) {
  const { app, hub, navigator } = useServices();
  const backups = useHolder(() => new Backups(object, app.newCabinet, app.platform, hub.fileRestores));
  const { loading, items, fileError } = backups;
  const load = () => {
    backups.setFileError('');
    return loading.load();
  };
  const error =
    fileError ||
    (loading.state === 'failed' ? `${catalogText('app.backupsError')}\n${commandFailureText(loading.error)}` : '');
  return (
    <PullToRefresh onRefresh={load}>
      <div className={styles.page}>
        <Section look="card">
          <CommandOutline isBusy={backups.isCreating} hasFailed={backups.hasCreateFailed}>
            <Row
              title={catalogText('Создать резервную копию')}
              description={catalogText('Создаёт резервную копию текущего состояния устройства.')}
              trailing={
                <Button
                  kind="pill"
                  label={catalogText('Создать')}
                  isDisabled={!backups.isReady}
                  onPress={() => void createBackup(navigator, backups)}
                  className={styles.create}
                  id="service.create"
                />
              }
            />
          </CommandOutline>
        </Section>
        <div className={styles.part}>
          <Button
            kind="plain"
            label={catalogText('app.backupRestoreFile')}
            isDisabled={!backups.isReady}
            onPress={() => void pickAndRestoreFile(navigator, backups, app.platform)}
            id="backup.restoreFile"
          />
        </div>
        {error && (
          <div className={styles.part}>
            <ErrorBox
              text={error}
              onRetry={fileError && items.length ? undefined : () => void load()}
              isByHand={!!fileError}
            />
          </div>
        )}
        <BackupList backups={backups} />
      </div>
    </PullToRefresh>
  );
});

const BackupList = observer(function BackupList({ backups }: { backups: Backups }) {
  const { loading, items, fileError } = backups;
  if (items.length > 0)
    return (
      <Section look="card">
        {items.map((backup) => (
          <BackupRow key={backup.id} backups={backups} backup={backup} />
        ))}
      </Section>
    );
  // The page shows an error above the list.
  if (loading.state === 'failed' || (loading.state === 'loaded' && fileError)) return null;
  if (loading.state === 'loaded') return <p className={styles.empty}>{catalogText('app.backupsEmpty')}</p>;
  return (
    <div className={styles.empty}>
      <Spinner />
    </div>
  );
});
