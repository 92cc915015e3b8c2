import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { showFailure } from '../../../controls/showFailure';
import type { HolderProps } from '../../../controls/showRecord';
import { type BackupList, type OldBackup, OldBackups } from '../../../core/api/oldBackups';
import { Loading } from '../../../core/loading';
import { translate } from '../../../core/texts/translate';
import { Work } from '../../../core/work';
import { Button } from '../../../ui/basics/Button';
import { StatusDot } from '../../../ui/basics/StatusDot';
import { showAlert } from '../../../ui/dialogs/showAlert';
import { LoadedPage } from '../../../ui/frames/LoadedPage';
import { useHolder } from '../../../ui/navigation/page';
import { CheckRow } from '../../../ui/rows/CheckRow';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import styles from './controller.module.css';

/** Lets long identifiers wrap after each underscore. */
const wrapping = (text: string) => text.replaceAll('_', '_\u200B');

/** The backups of a controller's settings in the cloud. */
export default observer(function BackupsPage({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const { platform, notices, oldCabinet } = app;
  const { calls, answer } = useHolder(() => {
    const calls = new OldBackups(oldCabinet, platform.http, holder.id);
    const answer = new Loading(() => calls.list());
    return { calls, answer, close: () => answer.close() };
  });
  const [work] = useState(() => new Work());

  /** Runs one action at a time, and tells the user how it has ended. */
  const run = (action: () => Promise<unknown>, done?: string) =>
    work.run(async () => {
      try {
        if ((await action()) !== false && done) notices.show({ title: done, tone: 'success' });
      } catch (failure) {
        showFailure(notices, failure);
      }
    });
  const create = () =>
    // The backup may have begun even if the request has failed.
    run(() => calls.create().finally(() => void answer.load()), translate('Отправлена команда выгрузки РК.'));
  const upload = () =>
    run(async () => {
      const file = await platform.pickFile('*/*');
      if (!file) return false;
      await calls.upload(file).finally(() => void answer.load());
      return true;
    }, translate('Файл резервной копии выгружен.'));

  const ask = async (title: string, text: string) => {
    const actions = [
      { id: 'backups.cancel', label: translate('Cancel') },
      { id: 'backups.ok', label: translate('OK'), isDefault: true },
    ];
    return (await showAlert(navigator, { title, text, actions })) === 'backups.ok';
  };
  const restore = async ({ id, comment, createdAt }: OldBackup) => {
    const text = [translate('Восстановить настройки?'), comment, createdAt].filter(Boolean).join('\n');
    if (!(await ask(translate('Восстановление настроек'), text))) return;
    await run(() => calls.restore(id), translate('Запущен процесс восстановления настроек.'));
  };
  const remove = async (ids: readonly number[]) => {
    if (!(await ask(translate('Удаление резервной копии'), translate('Удалить резервную копию?')))) return;
    await run(() => calls.delete(ids).finally(() => answer.load()));
  };
  return (
    <LoadedPage
      title={translate('Backups')}
      answer={answer}
      needsPolling={({ status }) => !!status.text?.endsWith('in_progress')}
    >
      {(list) => (
        <div className={styles.page}>
          <StatusSection list={list} />
          <Section look="card" footer={translate('backups.createHint')}>
            <Row title={translate('Create backup')} hidesChevron onPress={create} id="backups.create" />
          </Section>
          <Section look="card" footer={translate('backups.uploadHint')}>
            <Row title={translate('Upload backup')} hidesChevron onPress={upload} id="backups.upload" />
          </Section>
          {list.backups.length > 0 && (
            <Saved
              list={list}
              work={work}
              onRestore={restore}
              onDownload={(id) => run(async () => platform.saveFile(await calls.download(id)))}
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
  const details = [comment && wrapping(comment), updatedAt].filter(Boolean).join('\n');
  return (
    <Section title={translate('State')} look="card">
      <Row
        leading={<StatusDot state={text ? 'online' : 'unknown'} />}
        title={text ? wrapping(text) : translate('Резервных копий нет')}
        description={details && <span className={styles.lines}>{details}</span>}
        id="backups.status"
      />
    </Section>
  );
}

interface SavedProps {
  list: BackupList;
  work: Work;
  onRestore: (backup: OldBackup) => Promise<void>;
  onDownload: (id: number) => Promise<unknown>;
  onDelete: (ids: readonly number[]) => Promise<void>;
}

const Saved = observer(function Saved({ list, work, onRestore, onDownload, onDelete }: SavedProps) {
  const [ticked, setTicked] = useState<readonly number[]>([]);
  // In the order of ticking, without the backups that have been deleted since.
  const chosen = ticked.filter((id) => list.backups.some((backup) => backup.id === id));
  const only = list.backups.find(({ id }) => id === chosen[0]);
  const isOne = chosen.length === 1 && !work.isRunning;
  return (
    <>
      <Section title={translate('Saved configuration')} look="card">
        {list.backups.map(({ id, comment = '-', createdAt = '-' }) => (
          <CheckRow
            key={id}
            title={comment}
            description={createdAt}
            isChecked={chosen.includes(id)}
            onChange={(isOn) => setTicked(isOn ? [...chosen, id] : chosen.filter((other) => other !== id))}
            id={`backups.${id}`}
          />
        ))}
      </Section>
      <div className={styles.actions}>
        <Button
          kind="round"
          icon="qelvo-icon-clock-rotate-left"
          label={translate('Restore')}
          isDisabled={!isOne}
          onPress={() => void onRestore(only!)}
          id="backups.restore"
        />
        <Button
          kind="round"
          icon="assets/icons/update_app.svg"
          label={translate('Download')}
          isDisabled={!isOne}
          onPress={() => void onDownload(only!.id)}
          id="backups.download"
        />
        <Button
          kind="round"
          icon="qelvo-icon-trash-can"
          label={translate('Delete')}
          isDisabled={!chosen.length || work.isRunning}
          onPress={() => void onDelete(chosen)}
          id="backups.delete"
        />
      </div>
    </>
  );
});
