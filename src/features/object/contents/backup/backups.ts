import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { type DeviceFile, DeviceFiles } from '../../../../core/api/deviceFiles';
import type { Hub } from '../../../../core/hub';
import type { JsonMap } from '../../../../core/json/json';
import { Loading } from '../../../../core/loading';
import { hasFullAccess } from '../../../../core/model/fullAccess';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { commandFailureText } from '../../../../core/objects/commandResults';
import { foreignCommandKey } from '../../../../core/objects/commandsUnderway';
import { catalogText } from '../../../../core/texts/catalogTexts';
import type { Platform } from '../../../../platform/platform';
import { type Outcome, type SentCommand, silentOutcome, type Stage } from '../../commandProgress/commandProgress';
import { backupFileName } from './fileName';
import { processTypes, stageOf, type Work } from './progress';

const commands = {
  create: { code: 14, done: 'app.backupCreated', failed: 'app.backupCreateFailed' },
  restore: { code: 33, done: 'app.backupRestored', failed: 'app.backupRestoreFailed' },
};
const createKey = 'backup.create';
const restoreKey = (id: number) => `backup.restore.${id}`;

/** The backups of one controller, and the running actions. */
export class Backups {
  readonly answer: Loading<DeviceFile[]>;
  /** The running download or deletion, if any. */
  transfer: { id: number; isDeletion: boolean } | undefined = undefined;
  /** The id of the command that restores an uploaded file. */
  private fileCommand = '';
  /** Why the selected file can't be restored. */
  fileError = '';
  private readonly files: DeviceFiles;
  private unwatch: (() => void) | undefined;

  constructor(
    readonly object: CloudObject,
    newCabinet: ConstructorParameters<typeof DeviceFiles>[0],
    private readonly platform: Pick<Platform, 'saveFile'>,
    private readonly fileRestores: Hub['fileRestores'],
  ) {
    this.files = new DeviceFiles(newCabinet);
    this.answer = new Loading(() => this.files.list(object.id, 'backups'));
    makeAutoObservable<Backups, 'files' | 'platform' | 'fileRestores' | 'unwatch'>(this, {
      object: false,
      answer: false,
      transfer: observableRef,
      files: false,
      platform: false,
      fileRestores: false,
      unwatch: false,
    });
  }

  open(): void {
    void this.answer.load();
    // Reloads the list after each new backup, whoever created it.
    this.unwatch = reaction(
      () => this.isCreating,
      (isCreating) => isCreating || void this.answer.load(),
    );
  }

  close(): void {
    this.unwatch?.();
    this.answer.close();
  }

  get all(): readonly DeviceFile[] {
    return this.answer.value ?? [];
  }

  get isCreating(): boolean {
    return this.object.isPathPending(createKey, false) || this.isAtWork('create');
  }

  get hasCreateFailed(): boolean {
    return this.object.hasPathFailed(createKey);
  }

  get isRestoring(): boolean {
    return this.all.some(({ id }) => this.isBeingRestored(id)) || this.isAtWork('restore');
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
    return this.object.isRunning(this.fileCommand);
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

  /** Returns a getter for the stage, which keeps the last one reported by the controller. */
  stages(work: Work): () => Stage {
    let reported: Stage | undefined;
    return () => {
      if (this.fileRestore === 'uploading')
        return { title: catalogText('app.backupRestore'), text: catalogText('app.restoreStageFileUpload') };
      const process = this.processOf(work);
      if (process) reported = stageOf(work, process);
      return reported ?? stageOf(work, undefined);
    };
  }

  /** Restores a backup, or creates one if there is no argument. */
  async command(backup?: DeviceFile): Promise<SentCommand | Outcome> {
    if (!this.isReady) return silentOutcome;
    const { code, done, failed } = commands[backup ? 'restore' : 'create'];
    try {
      const data: JsonMap = backup ? { id: backup.id } : {};
      const key = backup ? restoreKey(backup.id) : createKey;
      const id = await this.object.sendObjectCommand(code, data, new Set([key]));
      return id ? { id, done: catalogText(done), failed: catalogText(failed) } : failure(failed);
    } catch (error) {
      return failure(failed, error);
    }
  }

  async restoreFile(file: File): Promise<SentCommand | Outcome> {
    const { done, failed } = commands.restore;
    const id = await this.files.restore(this.object.id, file);
    runInAction(() => {
      if (this.fileRestore) this.setFileRestore('restoring');
      this.fileCommand = id ?? '';
    });
    const text = catalogText(done);
    if (!id) return { isDone: true, text };
    // An object that has been closed doesn't receive the result.
    return this.object.control ? { id, done: text, failed: catalogText(failed) } : silentOutcome;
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
    return this.carry({ id: backup.id, isDeletion: false }, 'app.downloadFailed', async () => {
      const bytes = await this.files.download(this.object.id, 'backups', backup.id);
      const type = 'application/octet-stream';
      const saved = await this.platform.saveFile(new File([bytes], backupFileName(this.object.name, backup), { type }));
      return saved ?? '';
    });
  }

  async delete({ id }: DeviceFile): Promise<Outcome> {
    if (!this.canDelete) return silentOutcome;
    const outcome = await this.carry({ id, isDeletion: true }, 'app.fileDeleteFailed', async () => {
      await this.files.delete(this.object.id, 'backups', id);
      runInAction(() => (this.answer.value = this.all.filter((other) => other.id !== id)));
      return catalogText('app.backupDeleted');
    });
    // The backup may be deleted even if the response was lost.
    if (!outcome.isDone) void this.answer.load();
    return outcome;
  }

  private async carry(
    transfer: NonNullable<Backups['transfer']>,
    failed: string,
    work: () => Promise<string>,
  ): Promise<Outcome> {
    this.transfer = transfer;
    try {
      return { isDone: true, text: await work() };
    } catch (error) {
      return failure(failed, error);
    } finally {
      runInAction(() => (this.transfer = undefined));
    }
  }

  /** Whether the command is pending, possibly from another client, or in progress. */
  private isAtWork(work: Work): boolean {
    return this.object.isPathPending(foreignCommandKey(commands[work].code)) || this.processOf(work) !== undefined;
  }

  private processOf(work: Work) {
    const { id, processes } = this.object;
    return processes.find(({ objectId, type }) => objectId === id && processTypes[work].includes(type ?? -1));
  }
}

function failure(key: string, error?: unknown): Outcome {
  const reason = error === undefined ? '' : `\n${commandFailureText(error)}`;
  return { isDone: false, text: catalogText(key) + reason };
}
