import { type DeviceFile, isBackupFile } from '../../../../core/api/deviceFiles';
import { commandFailureText } from '../../../../core/objects/commandResults';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { translate } from '../../../../core/texts/translate';
import type { Platform } from '../../../../platform/platform';
import { Button } from '../../../../ui/basics/Button';
import { decide } from '../../../../ui/decide/decide';
import type { AppNavigator } from '../../../../ui/navigation/navigator';
import { type CommandTask, type Outcome, silentOutcome } from '../../commandProgress/commandProgress';
import { ProgressStep } from '../../commandProgress/ProgressStep';
import styles from './backup.module.css';
import type { Backups } from './backups';
import { backupDate } from './fileName';
import { stageOf } from './progress';

const restoreTimeout = 255_000;

export async function createBackup(navigator: AppNavigator, backups: Backups): Promise<void> {
  if (!backups.isReady) return;
  const { title } = stageOf('create', undefined);
  const question = {
    title,
    text: catalogText('Создаёт резервную копию текущего состояния устройства.'),
    confirm: catalogText('app.backupCreate'),
  };
  await run(navigator, backups, question, {
    title,
    object: backups.object,
    send: () => backups.create(),
    stage: () => backups.stage('create'),
    isRunning: () => backups.isCreating,
    hasFailed: () => backups.hasCreateFailed,
  });
}

export async function restoreBackup(navigator: AppNavigator, backups: Backups, backup: DeviceFile): Promise<void> {
  if (!backups.isReady) return;
  const question = {
    title: catalogText('app.backupRestoreTitle'),
    text: catalogText('app.backupRestoreDescription', { date: backupDate(backup) }),
    confirm: catalogText('app.backupRestore'),
    isDangerous: true,
  };
  await run(navigator, backups, question, {
    title: stageOf('restore', undefined).title,
    object: backups.object,
    send: () => backups.restore(backup),
    stage: () => backups.stage('restore'),
    isRunning: () => backups.isRestoring,
    hasFailed: () => backups.hasRestoreFailed(backup.id),
  });
}

/** Lets the user pick a backup file, and restores it. */
export async function pickAndRestoreFile(
  navigator: AppNavigator,
  backups: Backups,
  platform: Pick<Platform, 'pickFile'>,
): Promise<void> {
  backups.setFileError('');
  try {
    const file = await platform.pickFile('.bin,application/octet-stream');
    if (!file) return;
    if (isBackupFile(file)) await restoreFile(navigator, backups, file);
    else backups.setFileError(file.size ? translate('Ожидается файл .bin') : catalogText('app.backupFileEmpty'));
  } catch (failure) {
    backups.setFileError(commandFailureText(failure));
  }
}

async function restoreFile(navigator: AppNavigator, backups: Backups, file: File): Promise<void> {
  const question = {
    title: catalogText('app.backupRestoreFileTitle'),
    text: catalogText('app.backupRestoreFileDescription', { name: file.name }),
    confirm: catalogText('app.backupRestore'),
    isDangerous: true,
  };
  await run(navigator, backups, question, {
    title: catalogText('app.backupRestore'),
    object: backups.object,
    send: async () => {
      if (!backups.isReady) return silentOutcome;
      backups.setFileRestore('uploading');
      return backups.restoreFile(file);
    },
    stage: () => backups.stage('restore'),
    isRunning: () => backups.isFileBeingRestored,
    hasFailed: () => false,
    timeout: restoreTimeout,
    onEnd: () => backups.setFileRestore(undefined),
  });
}

export async function downloadBackup(navigator: AppNavigator, backups: Backups, backup: DeviceFile): Promise<void> {
  if (backups.transfer) return;
  const title = catalogText('app.download');
  await run(navigator, backups, undefined, {
    title,
    stage: () => ({ title, text: backup.name }),
    send: () => backups.download(backup),
  });
}

export async function deleteBackup(navigator: AppNavigator, backups: Backups, backup: DeviceFile): Promise<void> {
  if (!backups.canDelete) return;
  const title = catalogText('app.backupDeleteTitle');
  const question = {
    title,
    text: catalogText('app.backupDeleteDescription', { date: backupDate(backup) }),
    confirm: catalogText('global.delete'),
    isDangerous: true,
  };
  await run(navigator, backups, question, {
    title,
    stage: () => ({ title, text: backup.name }),
    send: () => backups.delete(backup),
  });
}

interface Confirmation {
  title: string;
  text: string;
  confirm: string;
  isDangerous?: boolean;
}

/** Asks the question, if any, then shows the progress and the outcome. */
async function run(
  navigator: AppNavigator,
  backups: Backups,
  question: Confirmation | undefined,
  task: CommandTask,
): Promise<void> {
  backups.setFileError('');
  await decide<void>(navigator, async (ask) => {
    if (question)
      await ask<void>({
        id: 'question',
        title: question.title,
        content: (step) => (
          <div className={styles.step}>
            <p>{question.text}</p>
            <Button
              kind={question.isDangerous ? 'danger' : 'main'}
              label={question.confirm}
              onPress={() => step.answer()}
              id="backup.confirm"
            />
            <Button
              kind="plain"
              label={catalogText('global.cancel')}
              onPress={() => step.cancel()}
              id="backup.cancel"
            />
          </div>
        ),
      });
    const { isDone, text } = await ask<Outcome>({
      id: 'progress',
      title: task.title,
      canGoBack: false,
      content: (step) => <ProgressStep task={task} onEnd={(outcome) => step.answer(outcome)} id="backup.progress" />,
    });
    if (!text) return;
    await ask<void>({
      id: 'outcome',
      title: task.title,
      canGoBack: false,
      content: (step) => (
        <div className={styles.step} role="status">
          <p>{text}</p>
          <Button
            kind={isDone ? 'main' : 'danger'}
            label={catalogText('app.close')}
            onPress={() => step.answer()}
            id="backup.close"
          />
        </div>
      ),
    });
  });
}
