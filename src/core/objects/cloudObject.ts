import { StateFailure } from '../api/errors';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { putMember } from '../json/order';
import { applyPatch, parsePatchPath, type PatchOperation } from '../json/patches';
import { readJsonPath, valueIn } from '../json/read';
import { logLine } from '../log/logLine';
import { settingsCommand } from '../model/commandCodes';
import { offline, syncing } from '../model/systemStatus';
import { typeCode } from '../model/typeCode';
import type { Signal } from '../realtime/signal';
import { decodeCharacters } from '../texts/characters';
import { translate } from '../texts/translate';
import type { CircuitDelegate } from './circuitDelegate';
import { SystemUnavailableError } from './commandResults';
import type { ObjectControl } from './objectControl';
import { type ProcessEntry, type ProcessFinished, ProcessTable } from './processTable';
import { settingLock } from './settingRules';
import { StoredObject } from './storedObject';

/** An object of the new cabinet. While the `ObjectStore` has it open, it is live and can be changed. */
export class CloudObject extends StoredObject {
  /** The user's unconfirmed changes. The store sets `control` and `circuits` while the object is open. */
  control: ObjectControl | undefined = undefined;
  circuits: CircuitDelegate | undefined = undefined;
  private table: ProcessTable | undefined = undefined;
  private hasSettings = false;
  private refusal: unknown = undefined;
  private isDeleted = false;
  private related: readonly CloudObject[] = [];
  private absentIds: ReadonlySet<number> | undefined = undefined;

  get name(): string {
    return decodeCharacters(readJsonPath(['name'], this.observed(), 'text') ?? '');
  }

  get systemId(): number | undefined {
    return readJsonPath(['system_id'], this.observed(), 'integer');
  }

  get parentId(): number | undefined {
    return readJsonPath(['parent_id'], this.observed(), 'integer');
  }

  /** Not observable, since it never changes. */
  get isSystem(): boolean {
    return typeCode(readJsonPath(['type'], this.map, 'integer') ?? -1).isSystem;
  }

  /** Whether the settings are here. Objects from lists get them only once they are opened. */
  get areSettingsLoaded(): boolean {
    this.observed();
    return this.hasSettings;
  }

  /** The caller has to call `reportChange`. */
  set areSettingsLoaded(areLoaded: boolean) {
    this.hasSettings = areLoaded;
    if (areLoaded) this.refusal = undefined;
  }

  /** Why the cloud has refused to send the settings, until they come: the request for them is repeated. */
  get settingsFailure(): unknown {
    this.observed();
    return this.refusal;
  }

  /** Ignored if the settings are here: a v3 server is asked for them anew after each loss of the connection. */
  failSettings(failure: unknown): void {
    if (this.hasSettings) return;
    this.refusal = failure;
    this.reportChange();
  }

  /** Whether the cloud has reported that the object no longer exists. */
  get isGone(): boolean {
    this.observed();
    return this.isDeleted;
  }

  markGone(): void {
    this.isDeleted = true;
    this.reportChange();
  }

  /** The object itself and the objects that the cloud sends along with it. */
  get relatedObjects(): readonly CloudObject[] {
    this.observed();
    return this.related;
  }

  /** The caller has to call `reportChange`. */
  set relatedObjects(objects: readonly CloudObject[]) {
    this.related = objects;
  }

  /** Whether an object that this one refers to doesn't exist. False while that isn't known. */
  isAbsent(id: number): boolean {
    if (this.relatedObjects.some((other) => other.id === id)) return false;
    if (this.areSettingsLoaded && (!this.absentIds || this.absentIds.has(id))) return true;
    // A heating programme shows settings of its first circuit. The objects that they refer to come with that circuit.
    return this.circuits?.firstCircuit?.isAbsent(id) ?? false;
  }

  /** Sets which related objects don't exist. Without this call, all that are missing once the settings are loaded. */
  setAbsent(ids: Iterable<number>): void {
    this.absentIds = new Set(ids);
    this.reportChange();
  }

  get children(): readonly CloudObject[] {
    return this.relatedObjects.filter((other) => other.id !== this.id && other.parentId === this.id);
  }

  /** Whether the object is open and its controller takes commands. */
  get isControllable(): boolean {
    this.observed();
    return this.openControl !== undefined && !this.isSystemSyncing;
  }

  /** Whether the controller is synchronising with the cloud. */
  get isSystemSyncing(): boolean {
    return this.systemStatus === syncing;
  }

  /** Whether the cloud can't reach the controller, so that the object's values may be outdated. */
  get isSystemOffline(): boolean {
    return this.systemStatus === offline;
  }

  private get systemStatus(): number | undefined {
    const id = this.systemId;
    const system = this.isSystem ? this : this.relatedObjects.find((other) => other.id === id);
    return readJsonPath(['state', 'status'], system?.observed(), 'integer');
  }

  /** Whether a programme controls the object. */
  get isBlocked(): boolean {
    const { blocked, links } = this.observed();
    return (
      blocked === true ||
      (isJsonMap(links) && Object.values(links).some((link) => isJsonMap(link) && link.blocked === true))
    );
  }

  /** The value to show at a dotted path: the user's unconfirmed one, if any, or the stored one. */
  valueAt(path: string): Json | undefined {
    if (this.circuits?.holds(path)) return this.circuits.firstCircuit?.valueAt(path);
    const stored = this.storedValueAt(path);
    const pending = this.control?.pendingAt(path);
    return pending === undefined ? stored : pending;
  }

  /** The value as the cloud last reported it. */
  storedValueAt(path: string): Json | undefined {
    return this.circuits?.holds(path)
      ? this.circuits.firstCircuit?.storedValueAt(path)
      : valueIn(this.observed(), path);
  }

  /** Whether a change or command with this key is pending; with `prefixMatch` also one for a part of the value. */
  isPathPending(path: string, prefixMatch = true): boolean {
    this.observed();
    if (this.circuits?.holds(path)) return this.circuits.isPending;
    return this.control?.isPending(path, prefixMatch) ?? false;
  }

  /** Whether changes with this key have to wait in the other copies of the object for a command of this copy. */
  delaysCopies(key: string): boolean {
    this.observed();
    return this.control?.underway.delaysCopies(key) ?? false;
  }

  /** Whether the last change with this key failed. */
  hasPathFailed(path: string): boolean {
    this.observed();
    const holder = this.circuits?.holds(path) ? this.circuits.firstCircuit : this;
    return holder?.control?.hasFailed(path) ?? false;
  }

  /** Whether a programme or the device's own bypass keeps the user from changing the setting. */
  isPathLocked(path: string): boolean {
    return settingLock(this, path) !== undefined;
  }

  requireSystemAvailable(): void {
    if (this.isSystemSyncing) throw new SystemUnavailableError();
  }

  /**
   * Changes a value by a function. The new value is shown at once; quick changes of one value add up and are sent
   * together. A failure after this call is shown as a notice.
   * @param key the path of the value in the command's data
   * @param valuePath the path of the value in the object
   */
  queueEdit(code: number, key: string, valuePath: string, transform: (value: Json) => Json): void {
    this.requireSystemAvailable();
    const control = this.openControl;
    if (!control || this.isPathLocked(valuePath)) throw new StateFailure(translate('Object control is unavailable'));
    if (code !== settingsCommand || !this.circuits?.holds(key))
      return control.queueEdit(code, key, valuePath, transform);
    const value = transform(this.valueAt(valuePath) ?? null);
    const written = this.circuits.write({ [key]: value }, { [valuePath]: value }, true);
    written.catch((failure) => control.notifyUnsaved(failure));
  }

  /**
   * Sends a command. Resolves with its id once the cloud has accepted it, or with '' if nothing was left to change or the
   * response was missed.
   * @param keys the keys that are pending until the command ends
   * @param payload the new values by their paths in the object, shown at once
   */
  async sendObjectCommand(
    code: number,
    data: JsonMap,
    keys: ReadonlySet<string>,
    payload: JsonMap = {},
  ): Promise<string> {
    this.requireSystemAvailable();
    if (!this.openControl) throw new StateFailure(translate('Object control is unavailable'));
    return this.openControl.submit(code, { data, keys, payload: new Map(Object.entries(payload)) });
  }

  /** The processes that run on the controller, and the progress of commands. */
  get processes(): readonly ProcessEntry[] {
    this.observed();
    return this.processTable.entries;
  }

  /** Whether the cloud lists a running command or process with this id. */
  isRunning(id: string): boolean {
    this.observed();
    return this.processTable.knows(id);
  }

  /** Emits the end of each command and process. */
  get finished(): Signal<ProcessFinished> {
    return this.processTable.finished;
  }

  get processTable(): ProcessTable {
    return (this.table ??= new ProcessTable());
  }

  /** The JSON that the cloud's events change in place. The caller has to call `reportChange` afterwards. */
  get ownJson(): JsonMap {
    return this.observed();
  }

  /** Replaces members of the object by those of a full copy. */
  applySnapshot(members: JsonMap): void {
    this.control?.underway.compare(this.map, members);
    for (const [key, value] of Object.entries(members))
      if (key !== 'settings' || value !== null) putMember(this.map, key, value);
    this.reportChange();
    // After the rest of the cloud's event.
    if (isJsonMap(members.settings)) queueMicrotask(() => this.control?.endCopyWait());
  }

  /** Applies reported changes. Those that don't fit the object are skipped. */
  patch(operations: readonly PatchOperation[]): void {
    const { underway } = this.control ?? {};
    for (const operation of operations) {
      // A section that is sent whole repeats most of its values unchanged.
      const section = underway && wholeSection(operation);
      if (section) underway.compare(this.map, section);
      if (!applyPatch(this.map, operation))
        logLine(`--sse-- операция не применилась: ${operation.operation} ${operation.jsonpath} ${operation.key}`);
      else if (!section) underway?.rebase(operation);
    }
    this.reportChange();
  }

  override reportChange(): void {
    this.control?.dropIfSyncing();
    super.reportChange();
  }

  private get openControl(): ObjectControl | undefined {
    return this.control?.isLeaving ? undefined : this.control;
  }
}

function wholeSection({ jsonpath, operation, value }: PatchOperation): JsonMap | undefined {
  const segments = parsePatchPath(String(jsonpath));
  const isWhole = segments.length === 1 && (operation ?? 'update') === 'update' && isJsonMap(value);
  return isWhole ? { [segments[0]!]: value } : undefined;
}
