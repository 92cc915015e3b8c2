import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { HolderProps } from '../../../controls/old/showRecord';
import { showFailure } from '../../../controls/showFailure';
import { rethrowAsDoubt } from '../../../core/api/errors';
import { type BackupList, type OldBackup, OldBackups } from '../../../core/api/old/oldBackups';
import { Loading } from '../../../core/loading';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { StatusDot } from '../../../ui/basics/StatusDot';
import { showAlert } from '../../../ui/dialogs/showAlert';
import { LoadedPage } from '../../../ui/frames/LoadedPage';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import { useHolder } from '../../../ui/navigation/page';
import { CheckRow } from '../../../ui/rows/CheckRow';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { useTaskRunner } from '../../../ui/useTaskRunner';
import styles from './controller.module.css';

/** Lets long identifiers wrap after each underscore. */
const withBreaks = (text: string) => text.replaceAll('_', '_\u200B');

async function isConfirmed(navigator: AppNavigator, title: string, text: string): Promise<boolean> {
  const actions = [
    { id: 'backups.cancel', label: translate('Cancel') },
    { id: 'backups.ok', label: translate('OK'), isDefault: true },
  ];
  return (await showAlert(navigator, { title, text, actions })) === 'backups.ok';
}

/** The backups of a controller's settings in the cloud. */
export default observer(function BackupsPage({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const { platform, notices, oldCabinet, access } = app;
  const { backups, backupList } = useHolder(() => {
    const backups = new OldBackups(oldCabinet, platform.http, holder.id, access.address);
    const backupList = new Loading(() => backups.list());
    return { backups, backupList, close: () => backupList.close() };
  });
  const { isBusy, run } = useTaskRunner((failure) => showFailure(notices, failure));
  const showSuccess = (title: string) => notices.show({ title, tone: 'success' });
  const create = () =>
    run(async () => {
      await backups
        .create()
        .catch(rethrowAsDoubt)
        .finally(() => void backupList.load());
      showSuccess(translate('Отправлена команда выгрузки РК.'));
    });
  const upload = async () => {
    // Not a part of the task: older web views don't report that the user has cancelled.
    const file = await platform.pickFile('*/*');
    if (!file) return;
    await run(async () => {
      await backups.upload(file).finally(() => void backupList.load());
      showSuccess(translate('Файл резервной копии выгружен.'));
    });
  };

  const restore = async ({ id, comment, createdAt }: OldBackup) => {
    const text = [translate('Восстановить настройки?'), comment, createdAt].filter(Boolean).join('\n');
    if (!(await isConfirmed(navigator, translate('Восстановление настроек'), text))) return;
    await run(async () => {
      await backups.restore(id).finally(() => void backupList.load());
      showSuccess(translate('Запущен процесс восстановления настроек.'));
    });
  };
  const remove = async (ids: readonly number[]) => {
    const question = translate('Удалить резервную копию?');
    if (!(await isConfirmed(navigator, translate('Удаление резервной копии'), question))) return;
    await run(() => backups.delete(ids).finally(() => backupList.load()));
  };
  return (
    <LoadedPage
      title={translate('Backups')}
      source={backupList}
      needsPolling={({ status }) => !!status.text?.endsWith('in_progress')}
    >
      {(list) => (
        <div className={styles.page}>
          <StatusSection list={list} />
          <Section look="card" footer={translate('backups.createHint')}>
            <Row
              title={translate('Create backup')}
              isAction
              hidesChevron
              isDisabled={isBusy}
              onPress={create}
              id="backups.create"
            />
          </Section>
          <Section look="card" footer={translate('backups.uploadHint')}>
            <Row
              title={translate('Upload backup')}
              isAction
              hidesChevron
              isDisabled={isBusy}
              onPress={upload}
              id="backups.upload"
            />
          </Section>
          {list.backups.length > 0 && (
            <SavedBackups
              list={list}
              isBusy={isBusy}
              onRestore={restore}
              onDownload={(id) => run(async () => platform.saveFile(await backups.download(id)))}
              onDelete={remove}
            />
          )}
        </div>
      )}
    </LoadedPage>
  );
});

/** The state of the latest backup. The cloud has none until the first request, even if there are older backups. */
function StatusSection({ list: { backups, status } }: { list: BackupList }) {
  const { text, comment, updatedAt } = status;
  if (!text && backups.length) return null;
  const details = [comment && withBreaks(comment), updatedAt].filter(Boolean).join('\n');
  return (
    <Section title={translate('State')} look="card">
      <Row
        leading={<StatusDot state={text ? 'online' : 'unknown'} />}
        title={text ? withBreaks(text) : translate('Резервных копий нет')}
        description={details && <span className={styles.lines}>{details}</span>}
        id="backups.status"
      />
    </Section>
  );
}

interface SavedBackupsProps {
  list: BackupList;
  isBusy: boolean;
  onRestore: (backup: OldBackup) => Promise<void>;
  onDownload: (id: number) => Promise<unknown>;
  onDelete: (ids: readonly number[]) => Promise<void>;
}

const SavedBackups = observer(function SavedBackups({
  list,
  isBusy,
  onRestore,
  onDownload,
  onDelete,
}: SavedBackupsProps) {
  const [tickedIds, setTickedIds] = useState<readonly number[]>([]);
  // In the order of ticking, without the backups that have been deleted since.
  const chosenIds = tickedIds.filter((id) => list.backups.some((backup) => backup.id === id));
  // Only a single backup can be restored or downloaded.
  const single = chosenIds.length === 1 ? list.backups.find(({ id }) => id === chosenIds[0]) : undefined;
  return (
    <>
      <Section title={translate('Saved configuration')} look="card">
        {list.backups.map(({ id, comment = '-', createdAt = '-' }) => (
          <CheckRow
            key={id}
            title={comment}
            description={createdAt}
            isChecked={chosenIds.includes(id)}
            onChange={(isOn) => setTickedIds(isOn ? [...chosenIds, id] : chosenIds.filter((other) => other !== id))}
            id={`backups.${id}`}
          />
        ))}
      </Section>
      <div className={styles.actions}>
        <Button
          kind="round"
          icon="qelvo-icon-clock-rotate-left"
          label={translate('Restore')}
          isDisabled={!single || isBusy}
          onPress={() => single && void onRestore(single)}
          id="backups.restore"
        />
        <Button
          kind="round"
          icon="assets/icons/update_app.svg"
          label={translate('Download')}
          isDisabled={!single || isBusy}
          onPress={() => single && void onDownload(single.id)}
          id="backups.download"
        />
        <Button
          kind="round"
          icon="qelvo-icon-trash-can"
          label={translate('Delete')}
          isDisabled={!chosenIds.length || isBusy}
          onPress={() => void onDelete(chosenIds)}
          id="backups.delete"
        />
      </div>
    </>
  );
});
