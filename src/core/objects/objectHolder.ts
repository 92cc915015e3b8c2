import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { Commands } from '../api/commands';
import { ServerFailure, StateFailure } from '../api/errors';
import type { Foreground } from '../api/foreground';
import type { OldCabinetClient } from '../api/oldCabinet';
import { tellRefusal } from '../api/tellRefusal';
import type { Json, JsonMap } from '../json/json';
import { readJsonPath, valueIn } from '../json/read';
import { isSameJson } from '../json/same';
import { deepCopyJson } from '../json/write';
import { NoAnswer } from '../loading';
import { logLine } from '../log/logLine';
import { type HeatingMode, presetMode } from '../model/heatingProgramme';
import { isKind } from '../model/kinds';
import { DeviceRecord } from '../model/records/devices';
import type { ObjectRecord } from '../model/records/objectRecord';
import { controlDeviceOf, linkedRecord, parseObjectRecord } from '../model/records/parse';
import { HeatingProgrammeRecord } from '../model/records/programmes';
import { SystemRecord } from '../model/records/systems';
import type { Notices } from '../notices';
import { StaleAnswer } from '../turns';
import { type Held, type LocalEdit, LocalEdits } from './localEdits';
import type { ObjectStore } from './objectStore';
import { StoredObject } from './storedObject';

type HeldByPath = (path: string) => Held | undefined;

const followTime = 10_000;
/** After so long, copies show what controllers have been told. */
const reportTime = 7_000;
/** So long nothing may come before what is shown counts as old. */
const lossTime = 60_000;
/** Every copy has another time. Whoever wants to know it reads it at that moment, so it is no news. */
const clock = 'system_time';
/** The devices that are part of a controller. */
const builtIn: JsonMap = { local_id_object_type: 0, local_id_object_group: [4, 5] };

export interface HolderServices {
  oldCabinet: OldCabinetClient;
  notices: Notices;
  foreground: Foreground;
  /** Those of the account that have been asked for. */
  holders: Map<number, ObjectHolder>;
}

/**
 * The one holder of an old-cabinet object. Newer copies of the object go to its `take`. It begins with JSON of its own:
 * the record can stand within another one, which would else change without a word.
 */
export function holderOf({ forHolders }: Pick<ObjectStore, 'forHolders'>, record: ObjectRecord): ObjectHolder {
  const { holders } = forHolders;
  const known = holders.get(record.id);
  if (known) return known;
  const holder = new ObjectHolder(parseObjectRecord(deepCopyJson(record.json)), forHolders);
  if (record.id >= 0) holders.set(record.id, holder);
  return holder;
}

/**
 * The same for an object that has come whole within another one's copy, asked for at that moment. The newer copy counts,
 * unless the object's own record is followed, which tells more.
 */
export function holderOfPart(objects: Pick<ObjectStore, 'forHolders'>, part: JsonMap, askedAt: number): ObjectHolder {
  const holder = holderOf(objects, parseObjectRecord(part));
  if (!holder.isFollowed) holder.take(deepCopyJson(part), askedAt, false);
  return holder;
}

/**
 * An object of the old cabinet, shared by all who show it. The cloud reports nothing by itself: the object is fetched
 * again and again. What the user sets goes into it at once and is held against copies that don't have it yet.
 */
export class ObjectHolder extends StoredObject {
  /** The programme that a device works for. */
  programme: ObjectRecord | undefined = undefined;
  /** What a controller has built in. */
  devices: readonly DeviceRecord[] = [];
  /** The cloud can't be reached, so that what is shown may be old. */
  isLost = false;
  /** The newest copy is of the object itself, and not only what another one tells of it. */
  isWhole = false;
  /** When the newest copy was asked for, as `performance.now()` tells it. */
  askedAt = -Infinity;
  private otherChannel: ObjectHolder | undefined = undefined;
  private followers = 0;
  private hasOwnCopy = false;
  private view: ObjectRecord;
  private mode: HeatingMode | undefined = undefined;
  private isClosed = false;
  private running: Promise<ObjectRecord> | undefined = undefined;
  private readonly edits = new LocalEdits();
  private heardAt = Date.now();
  /** The cloud gives no copies any more, and the user knows. */
  private isRefused = false;
  /** By path, the last request that sets it and has no answer yet. */
  private readonly unanswered = new Map<string, Promise<unknown>>();
  /** Ends what still waits for its time. */
  private readonly stops = new Map<unknown, () => void>();

  constructor(
    record: ObjectRecord,
    private readonly services: HolderServices,
  ) {
    super(record.json);
    this.view = record;
    this.findMode();
    makeObservable<ObjectHolder, 'otherChannel'>(this, {
      programme: observableRef,
      devices: observableRef,
      isLost: observable,
      askedAt: observable,
      take: action,
      otherChannel: observableRef,
    });
  }

  /** The typed view of the object as it is now; another one after each change. */
  get record(): ObjectRecord {
    this.observed();
    return this.view;
  }

  get name(): string {
    return this.record.name;
  }

  valueAt(path: string): Json | undefined {
    return valueIn(this.observed(), path);
  }

  /** What the cloud itself last told at a path where the user has set something since. */
  storedAt(path: string): Json | undefined {
    return this.edits.storedAt(path);
  }

  /** The mode of an older heating programme, which doesn't tell it. */
  get presetMode(): HeatingMode | undefined {
    this.observed();
    return this.mode;
  }

  /** The user has chosen this mode; it counts where several have the temperature in force. */
  preferMode(mode: HeatingMode): void {
    this.mode = mode;
  }

  /** A room thermostat measures on two channels, which are objects of their own: air, then floor if there is one. */
  get channels(): readonly ObjectHolder[] {
    const { otherChannel: other } = this;
    if (!other) return [this];
    return channelOf(this) > channelOf(other) ? [other, this] : [this, other];
  }

  /** The floor of a thermostat whose air isn't known yet: history and most settings belong to that. */
  get lacksAir(): boolean {
    return isKind(this.record, 'modbusThermostat') && !this.otherChannel && channelOf(this) === 2;
  }

  /** A programme uses the device, though nobody may know yet which one. */
  get isUsed(): boolean {
    const { localId, id } = programmeNumbers(this.record);
    return (localId ?? id) !== undefined;
  }

  /** For whoever has found both channels of a thermostat. */
  join(other: ObjectHolder): void {
    runInAction(() => {
      this.otherChannel = other;
      other.otherChannel = this;
    });
  }

  /** The adapter of the boiler that a programme heats with. The programme carries a copy, which tells less. */
  get boiler(): ObjectHolder | undefined {
    const heater = controlDeviceOf(this.record);
    return heater && isKind(heater, 'boilerAdapter') ? holderOf({ forHolders: this.services }, heater) : undefined;
  }

  /** Its own record comes again and again, which tells more than the copies within others. */
  get isFollowed(): boolean {
    return this.followers > 0 && this.hasOwnCopy;
  }

  /** Fetches the object again, with what belongs to it. A copy that is on its way may be from before. */
  async reload(): Promise<ObjectRecord> {
    await this.running?.catch(() => {});
    return this.refresh();
  }

  /** For whoever has pulled its page down: it never fails, but tells why nothing new came. */
  async renew(): Promise<void> {
    try {
      await this.reload();
    } catch (failure) {
      logFailure(failure);
      // What the app has missed while it was away, or its connection lost, comes by itself once that is over.
      const comesLater = failure instanceof NoAnswer && (failure.whenActive || failure.isLossOver);
      // Whoever has left the page doesn't wait for it any more.
      if (comesLater || !this.followers) return;
      this.isRefused ||= failure instanceof ServerFailure;
      tellRefusal(this.services.notices, failure);
    }
  }

  /** Reloads now, every 10 seconds and when the app or the connection comes back, until the returned function is called. */
  follow(): () => void {
    if (this.isClosed) return () => {};
    const key = {};
    this.followers++;
    const refresh = () => void this.refresh().catch((failure: unknown) => this.noteRefusal(failure));
    const stopAsking = this.services.foreground.every(followTime, refresh);
    this.stops.set(key, () => {
      this.followers--;
      stopAsking();
    });
    return () => this.stop(key);
  }

  /** Sets a value here only. The result brings back the one before, unless the user has set another since. */
  setValue(path: string, value: Json, held?: Held): () => void {
    if (this.isClosed) return () => {};
    const edit = this.edits.set(this.map, path, value, false, held);
    this.changed();
    return () => {
      this.edits.undo(this.map, edit);
      this.changed();
    };
  }

  /**
   * Sets values and sends the command that changes them. After a refusal the old values are back, the user has been
   * told, and the result is false. After the sign-out it does nothing: pages that close still call it.
   * @param values by their dotted paths in the object
   * @param params several go out one by one, each once the one before was taken
   * @param held for all values, or by their paths
   */
  change(
    values: Readonly<Record<string, Json>>,
    command: string,
    params: JsonMap | readonly JsonMap[],
    version?: 0 | 1,
    held?: Held | HeldByPath,
  ): Promise<boolean> {
    const commands = new Commands(this.services.oldCabinet);
    const send = (one: JsonMap) => commands.sendCommand(this.view, command, one, version);
    const [first, ...others] = [params].flat();
    const sendAll = () => {
      let sent: Promise<unknown> = send(first!);
      for (const one of others) sent = this.sendAfter(sent, () => send(one));
      return sent;
    };
    return this.changeBy(values, sendAll, held);
  }

  /**
   * The same for a map, or a list such as a week, that the cloud takes only as a whole: what others have changed of it
   * meanwhile stays, and what they have removed isn't sent. Of two phones that send at the same moment, the cloud keeps
   * the later one's whole; then the other one sends its own again.
   * @param paramsOf makes the command's parameters of the whole
   */
  async changeWhole(
    path: string,
    value: Json,
    command: string,
    paramsOf: (whole: Json) => JsonMap,
    version?: 0 | 1,
  ): Promise<boolean> {
    const send = async () => {
      const whole = valueIn(this.map, path);
      this.edits.noteSending(path);
      if (whole != null)
        await new Commands(this.services.oldCabinet).sendCommand(this.view, command, paramsOf(whole), version);
    };
    const sendNewest = () => this.sendAfter(this.takeNewest().catch(logFailure), send);
    const sendIfOverwritten = async () => {
      await this.takeNewest();
      if (this.edits.isOverwritten(path))
        await this.changeWhole(path, valueIn(this.map, path)!, command, paramsOf, version);
    };
    const isTaken = await this.changeBy({ [path]: value }, sendNewest, { isWhole: true });
    if (!isTaken) return false;
    const key = `look at ${path}`;
    this.stop(key);
    const timer = setTimeout(() => void sendIfOverwritten().catch(logFailure), reportTime);
    this.stops.set(key, () => clearTimeout(timer));
    return true;
  }

  /** The same for what is changed by another request. */
  changeBy(
    values: Readonly<Record<string, Json>>,
    send: () => Promise<unknown>,
    held?: Held | HeldByPath,
  ): Promise<boolean> {
    return this.changeAtOnce(values, () => this.inOrder(Object.keys(values), send), held);
  }

  /** The same for whoever keeps an order of his own among the requests. */
  async changeAtOnce(
    values: Readonly<Record<string, Json>>,
    send: () => Promise<unknown>,
    held?: Held | HeldByPath,
  ): Promise<boolean> {
    if (this.isClosed) return false;
    const heldAt = typeof held === 'function' ? held : () => held;
    const edits = Object.entries(values).map(([path, value]) =>
      this.edits.set(this.map, path, value, true, heldAt(path)),
    );
    this.changed();
    try {
      await send();
      return true;
    } catch (failure) {
      this.takeBack(edits, failure);
      return false;
    } finally {
      for (const edit of edits) edit.answeredAt = performance.now();
    }
  }

  /**
   * Runs it once no further call with this key has come for a while, also when the page that called has gone, and at
   * the latest when the app goes to the background. It names the values that were set meanwhile again, so that a
   * refusal takes them back.
   */
  sendAfterPause(key: string, send: () => void, pause = 2000): void {
    if (this.isClosed) return;
    this.stop(key);
    const run = () => {
      this.stop(key);
      send();
    };
    const timer = setTimeout(run, pause);
    const stopListening = this.services.foreground.beforePause(run);
    this.stops.set(key, () => {
      clearTimeout(timer);
      stopListening();
    });
  }

  /**
   * For whoever has fetched a copy of the object, alone or in a list. On a slow network one can come after another that
   * was asked for later; it has nothing new to tell.
   */
  take(copy: JsonMap, askedAt = performance.now(), isWhole = true): void {
    if (askedAt < this.askedAt) return;
    this.askedAt = askedAt;
    this.isWhole = isWhole;
    this.edits.keepIn(copy, askedAt);
    const isNews = !isSameJson(copy, this.map, clock);
    this.map = copy;
    if (isNews) this.changed();
    else this.view = parseObjectRecord(copy);
    const heater = isKind(this.view, 'heating') && linkedRecord(this.view, 'config', 'boil_device');
    if (heater && heater.id >= 0) holderOfPart({ forHolders: this.services }, heater.json, askedAt);
  }

  override changed(): void {
    this.view = parseObjectRecord(this.map);
    this.findMode();
    super.changed();
  }

  /** Ends with the account: nothing is fetched or sent any more. */
  close(): void {
    this.isClosed = true;
    for (const key of this.stops.keys()) this.stop(key);
  }

  private findMode() {
    if (this.view instanceof HeatingProgrammeRecord) this.mode = presetMode(this.view, this.mode);
  }

  private requireOpen() {
    if (this.isClosed) throw new StateFailure('Object is not open');
  }

  private stop(key: unknown) {
    this.stops.get(key)?.();
    this.stops.delete(key);
  }

  private async refresh(): Promise<ObjectRecord> {
    this.requireOpen();
    this.running ??= this.fetch().finally(() => (this.running = undefined));
    return this.running;
  }

  private async fetchCopy(): Promise<JsonMap> {
    const { id, systemId, localId } = this.view;
    try {
      const copy = await (id < 0 ? this.fetchByLocalId(systemId, localId) : this.services.oldCabinet.getObject(id));
      this.heardAt = Date.now();
      this.isRefused = false;
      return copy;
    } catch (failure) {
      if (failure instanceof ServerFailure) this.heardAt = Date.now();
      throw failure;
    } finally {
      runInAction(() => (this.isLost = Date.now() - this.heardAt >= lossTime));
    }
  }

  /** The object alone. A copy that is on its way may be from before. */
  private async takeNewest(): Promise<void> {
    const askedAt = performance.now();
    this.take(await this.fetchCopy(), askedAt);
  }

  private async fetch(): Promise<ObjectRecord> {
    await this.takeNewest();
    this.hasOwnCopy = true;
    const { view } = this;
    if (view instanceof SystemRecord) void this.loadDevices(view).catch(logFailure);
    else if (isKind(view, 'modbusThermostat')) await this.loadOtherChannel(view).catch(logFailure);
    else await this.loadProgramme(view).catch(logFailure);
    return this.view;
  }

  /** Else an object that is gone looks alive. */
  private noteRefusal(failure: unknown) {
    logFailure(failure);
    if (!(failure instanceof ServerFailure) || this.isRefused) return;
    this.isRefused = true;
    tellRefusal(this.services.notices, failure);
  }

  private fetchByLocalId(systemId: number | undefined, localId: number | undefined): Promise<JsonMap> {
    return this.services.oldCabinet.getObjectByLocalId(systemId, localId, { isRepeated: true });
  }

  private async loadDevices({ systemId }: SystemRecord): Promise<void> {
    const filter = { id_system: systemId ?? null, ...builtIn };
    const items = await this.services.oldCabinet.legacyListItems('objects/list', { start: 0, amount: 9999, filter });
    const records = items.map((item) => parseObjectRecord(item));
    runInAction(() => (this.devices = records.filter((record) => record instanceof DeviceRecord)));
  }

  private async loadProgramme(record: ObjectRecord): Promise<void> {
    const programme = await this.fetchProgramme(record);
    runInAction(() => (this.programme = programme && parseObjectRecord(programme)));
  }

  private async fetchProgramme(record: ObjectRecord): Promise<JsonMap | undefined> {
    const { localId, id } = programmeNumbers(record);
    if (localId !== undefined) return this.fetchByLocalId(record.systemId, localId);
    return id === undefined ? undefined : this.services.oldCabinet.getObject(id);
  }

  /** The channels of a thermostat follow each other in the controller. */
  private async loadOtherChannel({ systemId, localId = 0 }: ObjectRecord): Promise<void> {
    const neighbour = channelOf(this) === 1 ? localId + 1 : localId - 1;
    const askedAt = performance.now();
    const copy = await this.fetchByLocalId(systemId, neighbour);
    const record = parseObjectRecord(copy);
    if (!isKind(record, 'modbusThermostat')) return;
    const other = holderOf({ forHolders: this.services }, record);
    // The next one may be another thermostat.
    if (channelOf(other) === channelOf(this)) return;
    other.take(copy, askedAt);
    this.join(other);
  }

  /** Requests can overtake each other, and the older value would stay: two that set the same go one after the other. */
  private inOrder(paths: readonly string[], send: () => Promise<unknown>): Promise<unknown> {
    const earlier = paths.flatMap((path) => this.unanswered.get(path) ?? []);
    const sent = earlier.length ? this.sendAfter(Promise.allSettled(earlier), send) : send();
    const forget = () => {
      for (const path of paths) if (this.unanswered.get(path) === sent) this.unanswered.delete(path);
    };
    for (const path of paths) this.unanswered.set(path, sent);
    void sent.then(forget, forget);
    return sent;
  }

  /** Once that has gone well, and at the latest when the app goes to the background. */
  private async sendAfter(earlier: Promise<unknown>, send: () => Promise<unknown>): Promise<unknown> {
    let sent: Promise<unknown> | undefined;
    const sendOnce = () => (sent ??= this.isClosed ? Promise.reject(new StaleAnswer()) : send());
    const stopListening = this.services.foreground.beforePause(() => void sendOnce().catch(() => {}));
    await earlier.finally(stopListening);
    return sendOnce();
  }

  private takeBack(edits: LocalEdit[], failure: unknown) {
    if (failure instanceof StaleAnswer) return;
    logLine(`Change of object ${this.id} failed: ${failure}`);
    for (const edit of edits) this.edits.undo(this.map, edit);
    this.changed();
    tellRefusal(this.services.notices, failure);
    this.refresh().catch(logFailure);
  }
}

/** How the controller or the cloud numbers the programme that uses a device. Thermostats never name theirs. */
function programmeNumbers(device: ObjectRecord): { localId?: number; id?: number } {
  if (isKind(device, 'modbusThermostat')) return {};
  const read = (path: string) => readJsonPath(path.split('.'), device.json, 'integer');
  return {
    localId: read('config.program_local_id') ?? read('state.block_local_id'),
    id: isKind(device, 'mixer') ? read('lk.under_control.id') : undefined,
  };
}

const channelOf = ({ record }: ObjectHolder) => readJsonPath(['info', 'channel_index'], record.json, 'integer') ?? 0;

function logFailure(failure: unknown) {
  logLine(`Object not reloaded: ${failure}`);
}
