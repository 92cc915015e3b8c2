import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { type DeviceFile, DeviceFiles } from '../../../../core/api/deviceFiles';
import { DoubtFailure, rethrowAsDoubt } from '../../../../core/api/errors';
import type { Hub } from '../../../../core/hub';
import type { JsonMap } from '../../../../core/json/json';
import { Loading, reloadAndRethrow } from '../../../../core/loading';
import { makeBackupCommand, restoreBackupCommand } from '../../../../core/model/commandCodes';
import { hasFullAccess } from '../../../../core/model/fullAccess';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { commandFailureText } from '../../../../core/objects/commandResults';
import { foreignCommandKey } from '../../../../core/objects/commandsUnderway';
import { catalogText } from '../../../../core/texts/catalogTexts';
import type { Platform } from '../../../../platform/platform';
import { type Outcome, type SentCommand, silentOutcome, type Stage } from '../../commandProgress/commandProgress';
import { backupFileName } from './fileName';
import { processTypes, stageOf, type BackupTask } from './progress';

const commands = {
  create: { code: makeBackupCommand, done: 'app.backupCreated', failed: 'app.backupCreateFailed' },
  restore: { code: restoreBackupCommand, done: 'app.backupRestored', failed: 'app.backupRestoreFailed' },
};
const createKey = 'backup.create';
const restoreKey = (id: number) => `backup.restore.${id}`;

/** The backups of one controller, and the running actions. */
export class Backups {
  readonly loading: Loading<DeviceFile[]>;
  /** The running download or deletion, if any. */
  transfer: { id: number; isDeletion: boolean } | undefined = undefined;
  /** The id of the command that restores an uploaded file. */
  private fileCommandId = '';
  /** Why the selected file can't be restored. */
  fileError = '';
  private readonly files: DeviceFiles;
  private stopWatching: (() => void) | undefined;

  constructor(
    readonly object: CloudObject,
    newCabinet: ConstructorParameters<typeof DeviceFiles>[0],
    private readonly platform: Pick<Platform, 'saveFile'>,
    private readonly fileRestores: Hub['fileRestores'],
  ) {
    this.files = new DeviceFiles(newCabinet);
    this.loading = new Loading(() => this.files.list(object.id, 'backups'));
    makeAutoObservable<Backups, 'files' | 'platform' | 'fileRestores' | 'stopWatching'>(this, {
      object: false,
      loading: false,
      transfer: observableRef,
      files: false,
      platform: false,
      fileRestores: false,
      stopWatching: false,
    });
  }

  open(): void {
    void this.loading.load();
    // Reloads the list after each new backup, whoever created it, and after each restore: one fails if another phone has
    // deleted the backup.
    this.stopWatching = reaction(
      () => this.isCreating || this.isRestoring,
      (isBusy) => isBusy || void this.loading.load(),
    );
  }

  close(): void {
    this.stopWatching?.();
    this.loading.close();
  }

  get items(): readonly DeviceFile[] {
    return this.loading.value ?? [];
  }

  get isCreating(): boolean {
    return this.object.isPathPending(createKey, false) || this.isInProgress('create');
  }

  get hasCreateFailed(): boolean {
    return this.object.hasPathFailed(createKey);
  }

  get isRestoring(): boolean {
    return this.items.some(({ id }) => this.isBeingRestored(id)) || this.isInProgress('restore');
  }

  isBeingRestored(id: number): boolean {
    return this.object.isPathPending(restoreKey(id), false);
  }

  hasRestoreFailed(id: number): boolean {
    return this.object.hasPathFailed(restoreKey(id));
  }

  /** The stage of a restore from a file, which continues after the page is left. */
  get fileRestore() {
    return this.fileRestores.get(this.object.id);
  }

  get isFileBeingRestored(): boolean {
    return this.object.isRunning(this.fileCommandId);
  }

  get hasFullAccess(): boolean {
    return hasFullAccess(this.object.ownJson);
  }

  /** Whether a backup can be created or restored now. */
  get isReady(): boolean {
    const isBusy = this.isCreating || this.isRestoring || this.fileRestore !== undefined;
    return this.hasFullAccess && this.object.isControllable && !isBusy;
  }

  get canDelete(): boolean {
    return this.hasFullAccess && !this.transfer && !this.isRestoring;
  }

  stage(task: BackupTask): Stage {
    if (this.fileRestore === 'uploading')
      return { title: catalogText('app.backupRestore'), text: catalogText('app.restoreStageFileUpload') };
    return stageOf(task, this.processOf(task));
  }

  create(): Promise<SentCommand | Outcome> {
    return this.sendCommand('create', createKey, {});
  }

  restore({ id }: DeviceFile): Promise<SentCommand | Outcome> {
    return this.sendCommand('restore', restoreKey(id), { id });
  }

  private async sendCommand(task: BackupTask, key: string, data: JsonMap): Promise<SentCommand | Outcome> {
    if (!this.isReady) return silentOutcome;
    const { code, done, failed } = commands[task];
    try {
      const request = this.object.sendObjectCommand(code, data, new Set([key]));
      const id = await (task === 'create' ? request.catch(rethrowAsDoubt) : request);
      return id ? { id, doneText: catalogText(done), failureText: catalogText(failed) } : failedOutcome(failed);
    } catch (error) {
      return failedOutcome(failed, error);
    }
  }

  async restoreFile(file: File): Promise<SentCommand | Outcome> {
    const { done, failed } = commands.restore;
    const id = await this.files.restore(this.object.id, file);
    runInAction(() => {
      if (this.fileRestore) this.setFileRestore('restoring');
      this.fileCommandId = id ?? '';
    });
    const text = catalogText(done);
    if (!id) return { isDone: true, text };
    // An object that has been closed doesn't receive the result.
    return this.object.control ? { id, doneText: text, failureText: catalogText(failed) } : silentOutcome;
  }

  setFileError(text: string): void {
    this.fileError = text;
  }

  setFileRestore(state: Backups['fileRestore']): void {
    const { id } = this.object;
    if (state) this.fileRestores.set(id, state);
    else this.fileRestores.delete(id);
  }

  async download(backup: DeviceFile): Promise<Outcome> {
    if (this.transfer) return silentOutcome;
    return this.runTransfer({ id: backup.id, isDeletion: false }, 'app.downloadFailed', async () => {
      const bytes = await this.files.download(this.object.id, 'backups', backup.id);
      const type = 'application/octet-stream';
      const saved = await this.platform.saveFile(new File([bytes], backupFileName(this.object.name, backup), { type }));
      return saved ?? '';
    });
  }

  async delete({ id }: DeviceFile): Promise<Outcome> {
    if (!this.canDelete) return silentOutcome;
    return this.runTransfer({ id, isDeletion: true }, 'app.fileDeleteFailed', async () => {
      await this.files.delete(this.object.id, 'backups', id).catch(reloadAndRethrow(() => this.loading.load()));
      runInAction(() => (this.loading.value = this.items.filter((other) => other.id !== id)));
      // A list that was requested before may still contain the backup.
      if (this.loading.state === 'loading') void this.loading.load();
      return catalogText('app.backupDeleted');
    });
  }

  private async runTransfer(
    transfer: NonNullable<Backups['transfer']>,
    failureKey: string,
    run: () => Promise<string>,
  ): Promise<Outcome> {
    this.transfer = transfer;
    try {
      return { isDone: true, text: await run() };
    } catch (error) {
      return failedOutcome(failureKey, error);
    } finally {
      runInAction(() => (this.transfer = undefined));
    }
  }

  /** Whether the command is pending, possibly from another client, or in progress. */
  private isInProgress(task: BackupTask): boolean {
    return this.object.isPathPending(foreignCommandKey(commands[task].code)) || this.processOf(task) !== undefined;
  }

  private processOf(task: BackupTask) {
    const { id, processes } = this.object;
    return processes.find(({ objectId, type }) => objectId === id && processTypes[task].includes(type ?? -1));
  }
}

function failedOutcome(key: string, error?: unknown): Outcome {
  if (error instanceof DoubtFailure) return { isDone: false, text: commandFailureText(error) };
  const reason = error === undefined ? '' : `\n${commandFailureText(error)}`;
  return { isDone: false, text: catalogText(key) + reason };
}
