import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { isRefusal } from '../../api/errors';
import type { Foreground } from '../../api/foreground';
import { Commands } from '../../api/old/commands';
import type { OldCabinetClient } from '../../api/oldCabinet';
import { showRefusal } from '../../api/showRefusal';
import type { Json, JsonMap } from '../../json/json';
import { valueIn } from '../../json/read';
import { isSameJson } from '../../json/same';
import { BackgroundFailure, isBrokenOff } from '../../loading';
import { logLine } from '../../log/logLine';
import { type HeatingMode, presetMode } from '../../model/old/heatingProgramme';
import { isKind } from '../../model/old/kinds';
import type { DeviceRecord } from '../../model/old/records/devices';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import { controlDeviceOf, linkedRecord, parseObjectRecord } from '../../model/old/records/parse';
import { HeatingProgrammeRecord } from '../../model/old/records/programmes';
import { SystemRecord } from '../../model/old/records/systems';
import type { Notices } from '../../notices';
import { StaleAnswer } from '../../turns';
import type { ObjectStore } from '../objectStore';
import { StoredObject } from '../storedObject';
import { ChangeQueue } from './changeQueue';
import { type EditOptions, type LocalEdit, LocalEdits } from './localEdits';
import { logFailure, ObjectPoll } from './objectPoll';
import {
  channelOf,
  fetchBuiltInDevices,
  fetchByLocalId,
  fetchOtherChannel,
  fetchProgramme,
  floorChannel,
  isUsedByProgramme,
} from './relatedRecords';

type EditOptionsOf = (path: string) => EditOptions | undefined;

/** After this long, snapshots include a change that the cloud has accepted. */
const reportTime = 7_000;
/**
 * When to check whether another phone has undone a change: one that sent at the same moment, and one that sent later, but
 * from a snapshot that still lacked the change.
 */
const undoneChecks = [reportTime, 2 * reportTime];
/** The controller's time. It differs in every snapshot, so it alone redraws no page. */
const clockKey = 'system_time';

export interface HolderServices {
  oldCabinet: OldCabinetClient;
  notices: Notices;
  foreground: Foreground;
  /** The account's holders by the ids of their objects. */
  holders: Map<number, ObjectHolder>;
  /** The account's controllers, as a page has loaded them last. */
  systems?: readonly SystemRecord[];
}

/** The one holder of an old-cabinet object. A newer snapshot of the object has to be passed to its `applySnapshot`. */
export function holderOf({ forHolders }: Pick<ObjectStore, 'forHolders'>, record: ObjectRecord): ObjectHolder {
  const { holders } = forHolders;
  const known = holders.get(record.id);
  if (known) return known;
  const holder = new ObjectHolder(record, forHolders);
  if (record.id >= 0) holders.set(record.id, holder);
  return holder;
}

/**
 * The holder of an object that has come as a part of another one's snapshot. It takes the part over, unless it has the
 * object's own record, which tells more, and polls it or has got it in the same response, such as a list.
 * @param askedAt when the snapshot was requested
 */
export function holderOfNestedObject(
  objects: Pick<ObjectStore, 'forHolders'>,
  part: JsonMap,
  askedAt: number,
): ObjectHolder {
  const holder = holderOf(objects, parseObjectRecord(part));
  const keepsOwnRecord = holder.hasOwnRecord && (holder.isFollowed || holder.askedAt === askedAt);
  if (!keepsOwnRecord) holder.applySnapshot(part, askedAt, false);
  return holder;
}

/**
 * An object of the old cabinet, shared by all pages that show it. As the cloud pushes no changes, `ObjectPoll` fetches
 * the object again and again. `LocalEdits` lays the user's edits over it, and `ChangeQueue` sends them in order.
 */
export class ObjectHolder extends StoredObject {
  /** The programme that a device works for. */
  programme: ObjectRecord | undefined = undefined;
  /** The devices that a controller has built in. */
  devices: readonly DeviceRecord[] = [];
  /** Whether the newest snapshot is the object's own record, not a part of another object's. */
  hasOwnRecord = false;
  /** When the newest snapshot was requested, in the time of `performance.now()`. */
  askedAt = -Infinity;
  private otherChannel: ObjectHolder | undefined = undefined;
  private currentRecord!: ObjectRecord;
  private preferredMode: HeatingMode | undefined = undefined;
  private readonly edits: LocalEdits;
  private readonly queue: ChangeQueue;
  private readonly poll: ObjectPoll;

  constructor(
    { json }: ObjectRecord,
    private readonly services: HolderServices,
  ) {
    super(json);
    this.edits = new LocalEdits(json);
    this.queue = new ChangeQueue(services.foreground);
    this.poll = new ObjectPoll(() => this.fetch(), services);
    this.update();
    makeObservable<ObjectHolder, 'otherChannel'>(this, {
      programme: observableRef,
      devices: observableRef,
      hasOwnRecord: observable,
      askedAt: observable,
      applySnapshot: action,
      otherChannel: observableRef,
    });
  }

  /** The typed view of the object. Each change makes a new one. */
  get record(): ObjectRecord {
    this.observed();
    return this.currentRecord;
  }

  get name(): string {
    return this.record.name;
  }

  valueAt(path: string): Json | undefined {
    return valueIn(this.observed(), path);
  }

  /** The cloud's own value, without the user's edits. */
  storedAt(path: string): Json | undefined {
    return this.edits.storedAt(path);
  }

  /** The mode of an older heating programme, which doesn't report it. */
  get presetMode(): HeatingMode | undefined {
    this.observed();
    return this.preferredMode;
  }

  /** Sets the mode that counts if several have the programme's present temperature. */
  preferMode(mode: HeatingMode): void {
    this.preferredMode = mode;
  }

  /** A room thermostat measures on two channels, which are objects of their own: air, then floor if there is one. */
  get channels(): readonly ObjectHolder[] {
    const { otherChannel: other } = this;
    if (!other) return [this];
    return channelOf(this.record) > channelOf(other.record) ? [other, this] : [this, other];
  }

  /** Whether this is a thermostat's floor whose air, which has the history and most settings, isn't known yet. */
  get isMissingAirChannel(): boolean {
    return isKind(this.record, 'modbusThermostat') && !this.otherChannel && channelOf(this.record) === floorChannel;
  }

  /** Makes this and the other object the two channels of one thermostat. */
  join(other: ObjectHolder): void {
    runInAction(() => {
      this.otherChannel = other;
      other.otherChannel = this;
    });
  }

  /** Whether a programme uses the device, even if `programme` isn't known. */
  get isUsed(): boolean {
    return isUsedByProgramme(this.record);
  }

  /** The adapter of the boiler that a programme heats with. The part within the programme tells less. */
  get boiler(): ObjectHolder | undefined {
    const heater = controlDeviceOf(this.record);
    return heater && isKind(heater, 'boilerAdapter') ? holderOf({ forHolders: this.services }, heater) : undefined;
  }

  /** The cloud can't be reached, so that the object may be out of date. */
  get isLost(): boolean {
    return this.poll.isLost;
  }

  /** Whether the object's own record is polled. */
  get isFollowed(): boolean {
    return this.poll.isFollowed;
  }

  /** Polls the object, and what belongs to it, until the returned function is called. */
  follow(): () => void {
    return this.poll.follow();
  }

  /** Fetches the object again, with what belongs to it. */
  async reload(): Promise<ObjectRecord> {
    await this.poll.reload();
    return this.currentRecord;
  }

  /** Reloads for a user who has pulled the page down. Never fails, but tells the user why nothing new came. */
  reloadForUser(): Promise<void> {
    return this.poll.reloadForUser();
  }

  /** Sets a value without sending it. The returned function restores the old one, unless there is a newer edit. */
  setValue(path: string, value: Json, options?: EditOptions): () => void {
    const edit = this.edits.add(path, value, false, options);
    this.reportChange();
    return () => {
      this.edits.remove(edit);
      this.reportChange();
    };
  }

  /**
   * Sets values and sends the command that changes them. If that fails, the old values come back, the user is told, and
   * the result is false. After the sign-out it does nothing, since pages that close still call it.
   * @param values by their dotted paths in the object
   * @param params several are sent one by one, each after the one before has succeeded
   * @param options for all values, or by their paths
   */
  change(
    values: Readonly<Record<string, Json>>,
    command: string,
    params: JsonMap | readonly JsonMap[],
    version?: 0 | 1,
    options?: EditOptions | EditOptionsOf,
  ): Promise<boolean> {
    const sendOne = (one: JsonMap) => this.sendCommand(command, one, version);
    const sendAll = () => {
      const [first, ...others] = [params].flat();
      let sent = sendOne(first!);
      for (const next of others) sent = this.queue.sendAfter(sent, () => sendOne(next));
      return sent;
    };
    return this.changeBy(values, sendAll, options);
  }

  /** Like `change`, for values that another request changes. */
  changeBy(
    values: Readonly<Record<string, Json>>,
    send: () => Promise<unknown>,
    options?: EditOptions | EditOptionsOf,
  ): Promise<boolean> {
    return this.changeAtOnce(values, () => this.queue.send(Object.keys(values), send), options);
  }

  /** Like `changeBy`, but doesn't wait for earlier requests: for callers that order theirs. */
  changeAtOnce(
    values: Readonly<Record<string, Json>>,
    send: () => Promise<unknown>,
    options?: EditOptions | EditOptionsOf,
  ): Promise<boolean> {
    const optionsAt = typeof options === 'function' ? options : () => options;
    const edits = Object.entries(values).map(([path, value]) => this.edits.add(path, value, true, optionsAt(path)));
    return this.submit(edits, send);
  }

  /**
   * Like `change`, for a map or a list, such as a week, that the cloud takes only as a whole. The change is merged into
   * the cloud's newest value before it is sent, or dropped if another phone has removed that value. If two phones send
   * within seconds, the cloud keeps only the later value, and the other phone sends its change again.
   * @param paramsOf makes the command's parameters of the merged value
   */
  async changeWhole(
    path: string,
    value: Json,
    command: string,
    paramsOf: (whole: Json) => JsonMap,
    version?: 0 | 1,
  ): Promise<boolean> {
    const edit = this.edits.add(path, value, true, { isMerged: true });
    let replaced: Json | undefined;
    const sendMerged = async () => {
      const merged = valueIn(this.map, path);
      replaced = this.storedAt(path);
      if (merged != null) await this.sendCommand(command, paramsOf(merged), version);
    };
    const fetchAndSend = () => this.queue.sendAfter(this.fetchNewest().catch(logFailure), sendMerged);
    const isTaken = await this.submit([edit], () => this.queue.send([path], fetchAndSend));

    const sendAgainIfUndone = async () => {
      await this.services.foreground.whenActive();
      if (!this.edits.isNewest(edit)) return;
      await this.fetchNewest();
      if (!this.edits.isUndone(edit, replaced)) return;
      const editedValue = valueIn(this.map, path)!;
      // A new edit takes the place of the earlier ones, which would soon expire.
      this.edits.dropAt(path);
      await this.changeWhole(path, editedValue, command, paramsOf, version);
    };
    if (isTaken) for (const time of undoneChecks) setTimeout(() => void sendAgainIfUndone().catch(logFailure), time);
    return isTaken;
  }

  /**
   * Calls `send` once no further call with this key has come for a while, even if the calling page has closed, and at
   * the latest when the app goes to the background. `send` has to pass the values to `change`: only then does a failure
   * restore the old ones.
   */
  sendAfterPause(key: string, send: () => void, pause = 2000): void {
    this.queue.sendAfterPause(key, send, pause);
  }

  /** Sends a request once `earlier` has succeeded, and at the latest when the app goes to the background. */
  sendAfter(earlier: Promise<unknown>, request: () => Promise<unknown>): Promise<unknown> {
    return this.queue.sendAfter(earlier, request);
  }

  /**
   * Takes over a snapshot of the object, fetched alone or in a list. On a slow network it can arrive after one that was
   * requested later, and is then dropped.
   * @param isWhole false for a part of another object's snapshot
   */
  applySnapshot(snapshot: JsonMap, askedAt = performance.now(), isWhole = true): void {
    if (askedAt < this.askedAt) return;
    this.askedAt = askedAt;
    this.hasOwnRecord = isWhole;
    this.edits.replaceSnapshot(snapshot, askedAt);
    const { map } = this;
    this.update();
    if (!isSameJson(this.map, map, clockKey)) super.reportChange();
    const heater = isKind(this.currentRecord, 'heating') && linkedRecord(this.currentRecord, 'config', 'boil_device');
    if (heater && heater.id >= 0) holderOfNestedObject({ forHolders: this.services }, heater.json, askedAt);
  }

  override reportChange(): void {
    this.update();
    super.reportChange();
  }

  /** Stops all fetching and sending, since the account has signed out. */
  close(): void {
    this.queue.close();
    this.poll.close();
  }

  /** Reads the object anew from the newest snapshot and the edits. */
  private update() {
    this.map = this.edits.editedSnapshot;
    this.currentRecord = parseObjectRecord(this.map);
    if (this.currentRecord instanceof HeatingProgrammeRecord)
      this.preferredMode = presetMode(this.currentRecord, this.preferredMode);
  }

  private sendCommand(command: string, params: JsonMap, version?: 0 | 1): Promise<unknown> {
    return new Commands(this.services.oldCabinet).sendCommand(this.currentRecord, command, params, version);
  }

  /** Shows edits and sends them. After a failure it removes them and tells the user. */
  private async submit(edits: readonly LocalEdit[], send: () => Promise<unknown>): Promise<boolean> {
    if (this.queue.isClosed) return false;
    this.reportChange();
    try {
      await send().catch((failure: unknown) => this.rethrowUnlessSaved(edits, failure));
      return true;
    } catch (failure) {
      for (const edit of edits) this.edits.remove(edit);
      this.reportChange();
      if (failure instanceof StaleAnswer) return false;
      logLine(`Change of object ${this.id} failed: ${failure}`);
      showRefusal(this.services.notices, failure);
      this.poll.refresh().catch(logFailure);
      return false;
    } finally {
      for (const edit of edits) this.edits.noteAnswer(edit);
    }
  }

  /** The cloud may have made the changes though the app, in the background or without a connection, missed the answer. */
  private async rethrowUnlessSaved(edits: readonly LocalEdit[], failure: unknown): Promise<void> {
    // A command that changes no value, such as a reset, leaves nothing by which to tell.
    if (!edits.length || !isBrokenOff(failure) || failure instanceof BackgroundFailure) throw failure;
    await new Promise((resolve) => setTimeout(resolve, reportTime));
    await this.services.foreground.whenActive();
    await this.fetchNewest();
    if (!edits.every((edit) => this.edits.isSaved(edit))) throw failure;
    // An edit that a newer one replaces may never have been made. If the newer one fails, too, the cloud's value shows.
    for (const edit of edits) if (!edit.options.isMerged && !this.edits.isNewest(edit)) this.edits.remove(edit);
  }

  private async fetch(): Promise<void> {
    await this.fetchNewest();
    const related = this.fetchRelated().catch(logFailure);
    // A controller can be shown without its devices.
    if (!(this.currentRecord instanceof SystemRecord)) await related;
  }

  /** Fetches the object alone. Joins no fetch that is in flight, which may bring a snapshot from before a change. */
  private async fetchNewest(): Promise<void> {
    if (this.queue.isClosed) throw new StaleAnswer();
    const { oldCabinet } = this.services;
    const { id, systemId, localId } = this.currentRecord;
    const askedAt = performance.now();
    const request = id < 0 ? fetchByLocalId(oldCabinet, systemId, localId) : oldCabinet.getObject(id);
    this.applySnapshot(await this.poll.watch(request), askedAt);
  }

  private async fetchRelated(): Promise<void> {
    const { currentRecord } = this;
    const { oldCabinet } = this.services;
    if (currentRecord instanceof SystemRecord) {
      const devices = await fetchBuiltInDevices(oldCabinet, currentRecord);
      runInAction(() => (this.devices = devices));
    } else if (isKind(currentRecord, 'modbusThermostat')) {
      const askedAt = performance.now();
      const json = await fetchOtherChannel(oldCabinet, currentRecord);
      if (!json) return;
      const other = holderOf({ forHolders: this.services }, parseObjectRecord(json));
      other.applySnapshot(json, askedAt);
      this.join(other);
    } else {
      const programme = await fetchProgramme(oldCabinet, currentRecord).catch((failure: unknown) => {
        // The device can still name a programme that has been deleted.
        if (!isRefusal(failure)) throw failure;
        return undefined;
      });
      runInAction(() => (this.programme = programme));
    }
  }
}
