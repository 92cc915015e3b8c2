import { StateFailure } from '../api/errors';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { putMember } from '../json/order';
import { applyPatch, parsePatchPath, type PatchOperation } from '../json/patches';
import { readJsonPath, valueIn } from '../json/read';
import { logLine } from '../log/logLine';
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

/** An object of the new cabinet. Closed it can be read; the `ObjectStore` makes it live and changeable. */
export class CloudObject extends StoredObject {
  /** Holds what the user changes. The store gives and takes it, as all that an open object has. */
  control: ObjectControl | undefined = undefined;
  circuits: CircuitDelegate | undefined = undefined;
  private table: ProcessTable | undefined = undefined;
  private hasSettings = false;
  private isDeleted = false;
  private related: readonly CloudObject[] = [];
  private absent: ReadonlySet<number> | undefined = undefined;

  get name(): string {
    return decodeCharacters(readJsonPath(['name'], this.observed(), 'text') ?? '');
  }

  get systemId(): number | undefined {
    return readJsonPath(['system_id'], this.observed(), 'integer');
  }

  get parentId(): number | undefined {
    return readJsonPath(['parent_id'], this.observed(), 'integer');
  }

  /** Never changes, so reading it observes nothing. */
  get isSystem(): boolean {
    return typeCode(readJsonPath(['type'], this.map, 'integer') ?? -1).isSystem;
  }

  /** Lists leave the settings out; they come with the open object. */
  get areSettingsLoaded(): boolean {
    this.observed();
    return this.hasSettings;
  }

  /** Whoever loads them reports the change. */
  set areSettingsLoaded(areLoaded: boolean) {
    this.hasSettings = areLoaded;
  }

  /** The cloud has said that it doesn't exist any more. */
  get isGone(): boolean {
    this.observed();
    return this.isDeleted;
  }

  noteGone(): void {
    this.isDeleted = true;
    this.changed();
  }

  /** The object itself and those that came with it. */
  get relatedObjects(): readonly CloudObject[] {
    this.observed();
    return this.related;
  }

  /** Whoever relates objects reports the change. */
  set relatedObjects(objects: readonly CloudObject[]) {
    this.related = objects;
  }

  /** Whether an object that this one names doesn't exist. Until that is known, it may still come. */
  isAbsent(id: number): boolean {
    const isKnown = this.areSettingsLoaded && (this.absent?.has(id) ?? true);
    // What a system shows of its circuits names objects that came with the first of them.
    const isMissing = isKnown || (this.circuits?.first?.isAbsent(id) ?? false);
    return isMissing && !this.related.some((other) => other.id === id);
  }

  /** Related objects come with the settings, unless whoever asks for them one by one tells here which don't exist. */
  setAbsent(ids: Iterable<number>): void {
    this.absent = new Set(ids);
    this.changed();
  }

  get children(): readonly CloudObject[] {
    return this.relatedObjects.filter((other) => other.id !== this.id && other.parentId === this.id);
  }

  /** Open, and its controller takes commands. */
  get isControllable(): boolean {
    this.observed();
    return this.openControl !== undefined && !this.isSystemSyncing;
  }

  /** The controller is synchronising with the cloud. */
  get isSystemSyncing(): boolean {
    return this.systemStatus === syncing;
  }

  /** The controller is out of the cloud's reach: what is known of the object may be old. */
  get isSystemOffline(): boolean {
    return this.systemStatus === offline;
  }

  private get systemStatus(): number | undefined {
    const id = this.systemId;
    const system = this.isSystem ? this : this.relatedObjects.find((other) => other.id === id);
    return readJsonPath(['state', 'status'], system?.observed(), 'integer');
  }

  /** A programme has taken the object over. */
  get isBlocked(): boolean {
    const { blocked, links } = this.observed();
    return (
      blocked === true ||
      (isJsonMap(links) && Object.values(links).some((link) => isJsonMap(link) && link.blocked === true))
    );
  }

  /** The value to show at a dotted path: what the user has set first, then what is stored. */
  valueAt(path: string): Json | undefined {
    if (this.circuits?.holds(path)) return this.circuits.first?.valueAt(path);
    const stored = this.storedValueAt(path);
    const pending = this.control?.pendingAt(path);
    return pending === undefined ? stored : pending;
  }

  /** The value as the cloud last reported it. */
  storedValueAt(path: string): Json | undefined {
    return this.circuits?.holds(path) ? this.circuits.first?.storedValueAt(path) : valueIn(this.observed(), path);
  }

  /** A change or command with this key is on its way; with `prefixMatch` also one that changes a part of it. */
  isPathPending(path: string, prefixMatch = true): boolean {
    this.observed();
    if (this.circuits?.holds(path)) return this.circuits.isPending;
    return this.control?.isPending(path, prefixMatch) ?? false;
  }

  /** The last change with this key was refused, or nothing has been heard of it. */
  hasPathFailed(path: string): boolean {
    this.observed();
    const holder = this.circuits?.holds(path) ? this.circuits.first : this;
    return holder?.control?.hasFailed(path) ?? false;
  }

  /** The setting can't be changed now, since a programme or the device itself holds it. */
  isPathLocked(path: string): boolean {
    return settingLock(this, path) !== undefined;
  }

  requireSystemAvailable(): void {
    if (this.isSystemSyncing) throw new SystemUnavailableError();
  }

  /**
   * Changes a value by a function. It shows at once; quick changes of one value add up and go out together. A
   * failure after this call is shown as a notice.
   * @param key where the command's data hold the value
   * @param valuePath where the object holds it
   */
  queueEdit(code: number, key: string, valuePath: string, transform: (value: Json) => Json): void {
    this.requireSystemAvailable();
    const control = this.openControl;
    if (!control || this.isPathLocked(valuePath)) throw new StateFailure(translate('Object control is unavailable'));
    if (code !== 0 || !this.circuits?.holds(key)) return control.queueEdit(code, key, valuePath, transform);
    const value = transform(this.valueAt(valuePath) ?? null);
    const written = this.circuits.write({ [key]: value }, { [valuePath]: value }, true);
    written.catch((failure) => control.tellUnsaved(failure));
  }

  /**
   * Sends a command and gives the cloud's name of it once the cloud has accepted it.
   * @param keys what it changes, for `isPathPending`
   * @param payload the new values by their paths in the object, shown from now on
   */
  async sendObjectCommand(
    code: number,
    data: JsonMap,
    keys: ReadonlySet<string>,
    payload: JsonMap = {},
  ): Promise<string> {
    this.requireSystemAvailable();
    if (!this.openControl) throw new StateFailure('Object is not open');
    return this.openControl.submit(code, { data, keys, payload: new Map(Object.entries(payload)) });
  }

  /** What runs on the controller now. */
  get processes(): readonly ProcessEntry[] {
    this.observed();
    return this.processTable.entries;
  }

  /** The cloud lists a command or process of this name among what runs. */
  isRunning(id: string): boolean {
    this.observed();
    return this.processTable.knows(id);
  }

  /** A command or a process has ended, with its code. */
  get finished(): Signal<ProcessFinished> {
    return this.processTable.finished;
  }

  get processTable(): ProcessTable {
    return (this.table ??= new ProcessTable());
  }

  /** The map that the cloud's events change; call `changed` after it. */
  get ownJson(): JsonMap {
    return this.observed();
  }

  /** What a full copy brings replaces what was there. */
  takeCopy(members: JsonMap): void {
    this.control?.underway.compare(this.map, members);
    for (const [key, value] of Object.entries(members))
      if (key !== 'settings' || value !== null) putMember(this.map, key, value);
    this.changed();
    // Once all that has come with it is taken in too.
    if (isJsonMap(members.settings)) queueMicrotask(() => this.control?.noteFreshCopy());
  }

  /** Applies reported changes; those that fit nowhere are skipped. */
  patch(operations: readonly PatchOperation[]): void {
    const { underway } = this.control ?? {};
    for (const operation of operations) {
      // A section that comes whole says of most of its values only that they are as before.
      const section = underway && wholeSection(operation);
      if (section) underway.compare(this.map, section);
      if (!applyPatch(this.map, operation))
        logLine(`--sse-- операция не применилась: ${operation.operation} ${operation.jsonpath} ${operation.key}`);
      else if (!section) underway?.rebase(operation);
    }
    this.changed();
  }

  override changed(): void {
    this.control?.dropIfSyncing();
    super.changed();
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
