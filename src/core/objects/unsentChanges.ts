import { compareStructural as isEqual } from 'mobx';
import { StateFailure } from '../api/errors';
import type { Json, JsonMap } from '../json/json';
import { valueIn } from '../json/read';
import { deepCopyJson, setJsonAtPath } from '../json/write';
import { settingsCommand } from '../model/commandCodes';
import { translate } from '../texts/translate';
import type { CloudObject } from './cloudObject';
import type { LoggedCommand } from './commandLog';
import { SystemUnavailableError, notifyUnsaved } from './commandResults';
import type { Change, CommandsUnderway, TrackedCommand } from './commandsUnderway';
import type { FreshCopy } from './freshCopy';
import type { ControlServices } from './objectControl';
import { checkTexts } from './settingRules';

type Transform = (value: Json) => Json;

/** The unsent edits of one value: functions that are applied in turn to its newest state when they are sent. */
interface QueuedEdit {
  readonly code: number;
  readonly key: string;
  readonly valuePath: string;
  readonly transforms: Transform[];
}

/** New values by their keys in the command's data, and by their paths in the object. */
interface Values {
  readonly byKey: Map<string, Json>;
  readonly byPath: Map<string, Json>;
}

/** Settings with fixed values that leave as one command. */
class SettingsBatch implements Values {
  readonly byKey = new Map<string, Json>();
  readonly byPath = new Map<string, Json>();
  readonly sent: Promise<string>;
  settle!: (sent: string | Promise<string>) => void;

  constructor(readonly logged: LoggedCommand) {
    this.sent = new Promise((resolve) => (this.settle = resolve));
  }
}

/**
 * The changes that haven't been sent: edits of single values, and a batch of settings that waits for the settings
 * command in flight.
 */
export class UnsentChanges {
  private readonly edits = new Map<string, QueuedEdit>();
  private batch: SettingsBatch | undefined;

  constructor(
    private readonly object: CloudObject,
    private readonly services: ControlServices,
    private readonly underway: CommandsUnderway,
    private readonly freshCopy: FreshCopy,
  ) {}

  get isEmpty(): boolean {
    return !this.edits.size && !this.batch;
  }

  has(key: string): boolean {
    return this.edits.has(key) || this.isInBatch(key);
  }

  /** The value at a path with all changes, sent and unsent; undefined if there are none. */
  valueAt(path: string): Json | undefined {
    const transforms = [...this.edits.values()].flatMap((edit) => (edit.valuePath === path ? edit.transforms : []));
    return transforms.length ? applyAll(transforms, this.valueBefore(path)) : this.sentAt(path);
  }

  edit(code: number, key: string, valuePath: string, transform: Transform): void {
    this.underway.failed.delete(key);
    const edit = this.edits.get(key) ?? { code, key, valuePath, transforms: [] };
    edit.transforms.push(transform);
    this.edits.set(key, edit);
  }

  /** Hands over the edits of a value that is changed anew in another copy. */
  takeEdits(key: string): readonly Transform[] {
    const { transforms = [] } = this.edits.get(key) ?? {};
    if (this.edits.delete(key)) this.object.reportChange();
    return transforms;
  }

  /** Resolves with the command id, or with '' if nothing was left to change or the response was missed. */
  async submit(code: number, change: Change): Promise<string> {
    const { underway } = this;
    for (const key of change.keys) underway.failed.delete(key);
    if (code !== settingsCommand) return this.sendNow(code, change);
    checkTexts(change.data, this.object.type);
    // The new values also replace edits that still wait.
    for (const key of change.keys) this.edits.delete(key);
    return this.batch || this.mustSettingsWait(change.keys) ? this.addToBatch(change) : this.sendNow(code, change);
  }

  /** Sends the changes that no longer have to wait. */
  send(): void {
    if (this.edits.size) this.object.reportChange();
    const settings = emptyValues();
    for (const edit of this.edits.values()) {
      if (this.mustWait(edit)) continue;
      const { code, key, valuePath } = edit;
      this.edits.delete(key);
      const value = this.changedValue(edit);
      if (value === undefined) continue;
      const values = code === settingsCommand ? settings : emptyValues();
      values.byKey.set(key, value);
      values.byPath.set(valuePath, value);
      if (code !== settingsCommand) this.submitEdits(code, values);
    }
    if (settings.byKey.size) this.submitEdits(settingsCommand, settings);
    this.sendBatch();
  }

  /** Whether an edit waits for this command of another client. */
  awaits(command: TrackedCommand): boolean {
    return [...this.edits.values()].some(
      (edit) => this.isSentWhole(edit) && this.underway.othersBlocking(edit.key).includes(command),
    );
  }

  /** Drops all changes because the controller is synchronising, and tells the user. */
  refuse(): void {
    const { edits, batch } = this;
    const refusal = new SystemUnavailableError();
    for (const key of [...edits.keys(), ...(batch?.byKey.keys() ?? [])]) this.underway.failed.add(key);
    if (edits.size) this.services.notify({ title: refusal.message, tone: 'error' });
    batch?.settle(Promise.reject(refusal));
    this.clear();
  }

  clear(): void {
    this.edits.clear();
    this.batch?.settle('');
    this.batch = undefined;
  }

  /** The new value that an edit makes. Undefined if it changes nothing or, after telling the user, if it is locked. */
  private changedValue({ key, valuePath, transforms }: QueuedEdit): Json | undefined {
    if (this.object.isPathLocked(valuePath)) {
      this.underway.failed.add(key);
      this.services.notify({ title: translate('app.lockedByProgram'), tone: 'neutral' });
      return undefined;
    }
    const before = this.valueBefore(valuePath);
    const value = applyAll(transforms, before);
    return isEqual(value, before) ? undefined : value;
  }

  private isInBatch(key: string): boolean {
    return this.batch?.byKey.has(key) ?? false;
  }

  private sentAt(path: string): Json | undefined {
    const batchValue = this.batch?.byPath.get(path);
    return batchValue === undefined ? this.underway.valueAt(path) : batchValue;
  }

  /** The value that an edit is applied to. */
  private valueBefore(path: string): Json {
    const sent = this.sentAt(path);
    return sent === undefined ? (this.object.storedValueAt(path) ?? null) : sent;
  }

  private mustWait(edit: QueuedEdit): boolean {
    const { underway, freshCopy } = this;
    const { code, key } = edit;
    if (code === settingsCommand && underway.blocksSettings) return true;
    if (this.isBlocked(code, key) || this.object.control?.isDelayed(key)) return true;
    // The copy may bring the value of an earlier command. It would replace that of this edit if it was in flight.
    if (freshCopy.awaited && underway.commandsChanging(key).length > 0) return true;
    if (!this.isSentWhole(edit)) return false;
    return freshCopy.awaited !== undefined || underway.othersBlocking(key).length > 0;
  }

  /** Whether the value is more than a number or a switch. A list is sent whole, and would undo changes that it lacks. */
  private isSentWhole({ valuePath }: QueuedEdit): boolean {
    const value = this.object.storedValueAt(valuePath);
    return typeof value !== 'number' && typeof value !== 'boolean';
  }

  /** Whether a running command is in the way. Settings needn't wait for the end of earlier settings. */
  private isBlocked(code: number, key: string): boolean {
    const commands = this.underway.commandsChanging(key);
    if (code === settingsCommand) return commands.some((command) => command.code !== settingsCommand);
    return this.isInBatch(key) || commands.length > 0;
  }

  /** Whether settings with these keys have to wait for earlier ones, of this copy of the object or of another one. */
  private mustSettingsWait(keys: Iterable<string>): boolean {
    return this.underway.blocksSettings || [...keys].some((key) => this.object.control?.isDelayed(key));
  }

  private submitEdits(code: number, values: Values): void {
    this.submit(code, changeOf(values)).catch((failure) => notifyUnsaved(failure, this.services.notify));
  }

  private addToBatch({ data, keys, payload }: Change): Promise<string> {
    const { object, services } = this;
    const batch = (this.batch ??= new SettingsBatch(services.log.begin(object.id, settingsCommand)));
    for (const key of keys) batch.byKey.set(key, valueIn(data, key) ?? null);
    for (const [path, value] of payload) batch.byPath.set(path, value);
    services.log.add('commandQueued', batch.logged);
    object.reportChange();
    return batch.sent;
  }

  private sendBatch(): void {
    const { batch } = this;
    if (!batch || this.mustSettingsWait(batch.byKey.keys())) return;
    this.batch = undefined;
    for (const key of batch.byKey.keys()) {
      if (!isEqual(batch.byPath.get(key), this.valueBefore(key))) continue;
      batch.byKey.delete(key);
      batch.byPath.delete(key);
    }
    if (batch.byKey.size) return batch.settle(this.sendNow(settingsCommand, changeOf(batch), batch.logged));
    this.services.log.add('commandUnchanged', batch.logged);
    batch.settle('');
    this.object.reportChange();
  }

  private async sendNow(code: number, change: Change, logged?: LoggedCommand): Promise<string> {
    if ([...change.keys].some((key) => this.isBlocked(code, key)))
      throw new StateFailure(translate('Object control is busy'));
    return this.underway.send(code, change, logged);
  }
}

function applyAll(transforms: readonly Transform[], value: Json): Json {
  return transforms.reduce((current, transform) => transform(current), value);
}

const emptyValues = (): Values => ({ byKey: new Map(), byPath: new Map() });

function changeOf({ byKey, byPath }: Values): Change {
  const data: JsonMap = {};
  for (const [key, value] of byKey) setJsonAtPath(data, key.split('.'), deepCopyJson(value));
  return { data, keys: new Set(byKey.keys()), payload: byPath };
}
