import { runInAction } from 'mobx';
import type { Foreground } from '../api/foreground';
import type { Json, JsonMap } from '../json/json';
import type { Notice } from '../notices';
import type { CloudObject } from './cloudObject';
import type { CommandLog } from './commandLog';
import { notifyUnsaved } from './commandResults';
import { type Change, CommandsUnderway } from './commandsUnderway';
import { FreshCopy } from './freshCopy';
import type { TypeRules } from './storedObject';
import { UnsentChanges } from './unsentChanges';

/** Sends a command. The response carries its "command_id". */
export type CommandSender = (
  objectId: number,
  code: number,
  data: JsonMap,
  kind: number,
  operationId: string,
) => Promise<JsonMap>;

export interface ControlServices {
  send: CommandSender;
  notify: (notice: Notice) => void;
  log: CommandLog;
  rules: TypeRules;
  foreground: Foreground;
  /** The other open copies of the object, such as its tile or a page that was left. */
  otherCopies: () => readonly CloudObject[];
}

/**
 * The changes that the user has made to one open object and its controller hasn't confirmed. Each is in `unsent` while
 * it has to wait, and then in `underway` until its command has ended. Its value overrides the stored one meanwhile.
 */
export class ObjectControl {
  readonly underway: CommandsUnderway;
  private readonly unsent: UnsentChanges;
  private readonly freshCopy: FreshCopy;
  /** Defined once the object is closed for new changes, while earlier ones are still to be sent. */
  private leaving: { whenDone: () => void; hearsResults: boolean } | undefined;

  constructor(
    private readonly object: CloudObject,
    private readonly services: ControlServices,
  ) {
    this.freshCopy = new FreshCopy(services.foreground, () => this.flush());
    this.underway = new CommandsUnderway(object, services, {
      awaits: (command) => this.unsent.awaits(command),
      flush: () => {
        this.flush();
        this.flushCopies();
      },
    });
    this.unsent = new UnsentChanges(object, services, this.underway, this.freshCopy);
  }

  get isLeaving(): boolean {
    return this.leaving !== undefined;
  }

  /** Whether the cloud doesn't have all changes yet. */
  get hasUnsent(): boolean {
    return !this.unsent.isEmpty || this.underway.isResponseAwaited;
  }

  /** Pending after the app was in the background, until the object is up to date. */
  get awaitedCopy(): Promise<void> | undefined {
    return this.freshCopy.awaited;
  }

  /** The value that the user has set at a path; undefined if the stored value counts. */
  pendingAt(path: string): Json | undefined {
    if (!this.underway.hasOwnCommands && this.unsent.isEmpty) return undefined;
    const mirror = this.services.rules.mirrorOf(this.object.type, path);
    const mirrored = mirror === undefined ? undefined : this.unsent.valueAt(mirror);
    return mirrored === undefined ? this.unsent.valueAt(path) : mirrored;
  }

  isPending(key: string, prefixMatch: boolean): boolean {
    return this.unsent.has(key) || this.underway.commandsChanging(key, prefixMatch).length > 0;
  }

  /** Whether a change with this key has to wait for a command that another copy has sent. */
  isDelayed(key: string): boolean {
    return this.services.otherCopies().some((other) => other.delaysCopies(key));
  }

  hasFailed(key: string): boolean {
    return this.underway.failed.has(key);
  }

  /** Changes a value by a function. Edits of one value add up, and are sent together as soon as possible. */
  queueEdit(code: number, key: string, valuePath: string, transform: (value: Json) => Json): void {
    for (const change of [...this.takeEditsElsewhere(key), transform]) this.unsent.edit(code, key, valuePath, change);
    this.flush();
  }

  /** Sends a command. Resolves with its id, or with '' if nothing was left to change or the response was missed. */
  submit(code: number, change: Change): Promise<string> {
    for (const key of change.keys) this.takeEditsElsewhere(key);
    return this.unsent.submit(code, change);
  }

  /** Called when a full copy has brought the object up to date. */
  endCopyWait(): void {
    this.freshCopy.end();
  }

  /** Drops the unsent changes if the controller is synchronising, since it takes none then. */
  dropIfSyncing(): void {
    if (this.unsent.isEmpty || !this.object.isSystemSyncing) return;
    this.unsent.refuse();
    this.checkDone();
  }

  /** Tells the user that a change wasn't saved, even if its page has been closed. */
  notifyUnsaved(failure: unknown): void {
    notifyUnsaved(failure, this.services.notify);
  }

  /**
   * Takes no more changes, and calls back once the earlier ones are sent.
   * @param hearsResults whether results arrive, so that they are awaited too and the user learns of every refusal
   */
  leave(whenDone: () => void, hearsResults: boolean): void {
    this.leaving = { whenDone, hearsResults };
    this.checkDone();
  }

  /** Takes changes again, because the object was reopened in time. */
  stay(): void {
    this.leaving = undefined;
  }

  /** Drops all changes at once. */
  close(): void {
    this.leaving = undefined;
    this.freshCopy.close();
    this.unsent.clear();
    this.underway.clear();
  }

  private takeEditsElsewhere(key: string) {
    return this.services.otherCopies().flatMap((other) => other.control?.unsent.takeEdits(key) ?? []);
  }

  private flush(): void {
    const { foreground } = this.services;
    if (!foreground.isActive) return void foreground.whenActive().then(() => this.flush());
    runInAction(() => {
      this.dropIfSyncing();
      this.unsent.send();
      this.checkDone();
    });
  }

  private checkDone(): void {
    const { leaving, underway, unsent } = this;
    if (!leaving || !unsent.isEmpty) return;
    const isWaiting = leaving.hearsResults ? underway.hasOwnCommands : underway.isResponseAwaited;
    if (isWaiting) return;
    leaving.whenDone();
    this.flushCopies();
  }

  /** Sends changes of the other copies that no longer have to wait for a command of this one. */
  private flushCopies(): void {
    for (const other of this.services.otherCopies()) other.control?.flush();
  }
}
