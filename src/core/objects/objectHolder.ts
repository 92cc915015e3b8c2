import { makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { Commands } from '../api/commands';
import { failureDetails, StateFailure } from '../api/errors';
import { failureText, refusalNotice } from '../api/errorTexts';
import type { OldCabinetClient } from '../api/oldCabinet';
import type { Json, JsonMap } from '../json/json';
import { readJsonPath, valueIn } from '../json/read';
import { logLine } from '../log/logLine';
import { type HeatingMode, presetMode } from '../model/heatingProgramme';
import { isKind } from '../model/kinds';
import { DeviceRecord } from '../model/records/devices';
import type { ObjectRecord } from '../model/records/objectRecord';
import { linkedRecord, parseObjectRecord } from '../model/records/parse';
import { HeatingProgrammeRecord } from '../model/records/programmes';
import { SystemRecord } from '../model/records/systems';
import type { Notices } from '../notices';
import { StaleAnswer } from '../turns';
import { type LocalEdit, LocalEdits } from './localEdits';
import { StoredObject } from './storedObject';

const followTime = 10_000;
const pauseTime = 2_000;
/** The devices that are part of a controller. */
const builtIn: JsonMap = { local_id_object_type: 0, local_id_object_group: [4, 5] };

export interface HolderServices {
  oldCabinet: OldCabinetClient;
  commands: Commands;
  notices: Notices;
  /** The holder of another object. */
  holderOf(record: ObjectRecord): ObjectHolder;
}

/**
 * An object of the old cabinet, shared by all who show it. The cloud reports nothing by itself: the object is fetched
 * again and again. What the user sets goes into it at once and is held against copies that don't have it yet.
 */
export class ObjectHolder extends StoredObject {
  /** The programme that a device is bound to. */
  programme: ObjectRecord | undefined = undefined;
  /** What a controller has built in. */
  devices: readonly DeviceRecord[] = [];
  private otherChannel: ObjectHolder | undefined = undefined;
  private waiting = 0;
  private view: ObjectRecord;
  private mode: HeatingMode | undefined = undefined;
  private isClosed = false;
  private running: Promise<ObjectRecord> | undefined = undefined;
  private readonly edits = new LocalEdits();
  private readonly timers = new Map<unknown, ReturnType<typeof setTimeout>>();

  constructor(
    record: ObjectRecord,
    private readonly services: HolderServices,
  ) {
    super(record.json);
    this.view = record;
    makeObservable<ObjectHolder, 'otherChannel' | 'waiting'>(this, {
      programme: observableRef,
      devices: observableRef,
      otherChannel: observableRef,
      waiting: observable,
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

  /** The mode of an older heating programme, which doesn't tell it. */
  get presetMode(): HeatingMode | undefined {
    this.observed();
    return this.mode;
  }

  /** A room thermostat measures on two channels, which are objects of their own: air, then floor if there is one. */
  get channels(): readonly ObjectHolder[] {
    const { otherChannel: other } = this;
    if (!other) return [this];
    return channelOf(this) > channelOf(other) ? [other, this] : [this, other];
  }

  /** For whoever has found both channels of a thermostat. */
  join(other: ObjectHolder): void {
    runInAction(() => {
      this.otherChannel = other;
      other.otherChannel = this;
    });
  }

  /** Someone waits for a reload. */
  get isReloading(): boolean {
    return this.waiting > 0;
  }

  /** Fetches the object again, with what belongs to it. */
  async reload(): Promise<ObjectRecord> {
    runInAction(() => this.waiting++);
    try {
      return await this.refresh();
    } finally {
      runInAction(() => this.waiting--);
    }
  }

  /** Reloads now and every 10 seconds, until the returned function is called. */
  follow(): () => void {
    const key = {};
    const refresh = () => void this.refresh().catch(logFailure);
    this.timers.set(key, setInterval(refresh, followTime));
    refresh();
    return () => this.stopTimer(key);
  }

  /** Sets a value here only. It is held against so many copies from the cloud, else for 20 seconds. */
  setValue(path: string, value: Json, copies?: number): void {
    this.requireOpen();
    this.edits.set(this.map, path, value, copies);
    this.changed();
  }

  /**
   * Sets values and sends the command that changes them. After a refusal the old values are back, and the user is told.
   * @param values by their dotted paths in the object
   */
  change(
    values: Readonly<Record<string, Json>>,
    command: string,
    params: JsonMap,
    version?: 0 | 1,
    copies?: number,
  ): void {
    this.requireOpen();
    const edits = Object.entries(values).map(([path, value]) => this.edits.set(this.map, path, value, copies));
    this.changed();
    this.services.commands
      .sendCommand(this.view, command, params, version)
      .catch((failure) => this.takeBack(edits, command, failure));
  }

  /** Runs it 2 seconds after the last call with this key, also when the page that called has gone. */
  sendAfterPause(key: string, send: () => void): void {
    this.requireOpen();
    this.stopTimer(key);
    const run = () => {
      this.timers.delete(key);
      send();
    };
    this.timers.set(key, setTimeout(run, pauseTime));
  }

  /** For whoever has fetched a newer copy of the object, alone or in a list. */
  take(copy: JsonMap): void {
    this.edits.keepIn(copy);
    this.map = copy;
    this.changed();
    const heater = isKind(this.view, 'heating') && linkedRecord(this.view, 'config', 'boil_device');
    if (heater && heater.id >= 0) this.services.holderOf(heater).take(heater.json);
  }

  override changed(): void {
    this.view = parseObjectRecord(this.map);
    if (this.view instanceof HeatingProgrammeRecord) this.mode = presetMode(this.view, this.mode);
    super.changed();
  }

  /** Ends with the account: nothing is fetched or sent any more. */
  close(): void {
    this.isClosed = true;
    for (const key of this.timers.keys()) this.stopTimer(key);
  }

  private requireOpen() {
    if (this.isClosed) throw new StateFailure('Object is not open');
  }

  private stopTimer(key: unknown) {
    clearTimeout(this.timers.get(key));
    this.timers.delete(key);
  }

  private async refresh(): Promise<ObjectRecord> {
    this.requireOpen();
    this.running ??= this.fetch().finally(() => (this.running = undefined));
    return this.running;
  }

  private async fetch(): Promise<ObjectRecord> {
    const { id, systemId, localId } = this.view;
    this.take(id < 0 ? await this.fetchByLocalId(systemId, localId) : await this.services.oldCabinet.getObject(id));
    const { view } = this;
    if (view instanceof SystemRecord) void this.loadDevices(view).catch(logFailure);
    else if (isKind(view, 'modbusThermostat')) await this.loadOtherChannel(view).catch(logFailure);
    else await this.loadProgramme(view);
    return this.view;
  }

  private fetchByLocalId(systemId: number | undefined, localId: number | undefined): Promise<JsonMap> {
    const params = { id_system: systemId ?? null, local_id: localId ?? null };
    return this.services.oldCabinet.legacyRequest('objects/get_object_by_local_id', { params, quiet: true });
  }

  private async loadDevices({ systemId }: SystemRecord): Promise<void> {
    const filter = { id_system: systemId ?? null, ...builtIn };
    const items = await this.services.oldCabinet.legacyListItems('objects/list', { filter });
    const records = items.map((item) => parseObjectRecord(item));
    runInAction(() => (this.devices = records.filter((record) => record instanceof DeviceRecord)));
  }

  private async loadProgramme({ json, systemId }: ObjectRecord): Promise<void> {
    const localId = readJsonPath(['config', 'program_local_id'], json, 'integer');
    let programme: ObjectRecord | undefined;
    try {
      if (localId !== undefined) programme = parseObjectRecord(await this.fetchByLocalId(systemId, localId));
    } finally {
      runInAction(() => (this.programme = programme));
    }
  }

  /** The channels of a thermostat follow each other in the controller. */
  private async loadOtherChannel({ systemId, localId = 0 }: ObjectRecord): Promise<void> {
    const neighbour = channelOf(this) === 1 ? localId + 1 : localId - 1;
    const copy = await this.fetchByLocalId(systemId, neighbour);
    const record = parseObjectRecord(copy);
    if (!isKind(record, 'modbusThermostat')) return;
    const other = this.services.holderOf(record);
    other.take(copy);
    this.join(other);
  }

  private takeBack(edits: LocalEdit[], command: string, failure: unknown) {
    if (failure instanceof StaleAnswer) return;
    logLine(`Command ${command} for object ${this.id} failed: ${failure}`);
    for (const edit of edits) this.edits.undo(this.map, edit);
    this.changed();
    const answer = failureDetails(failure);
    this.services.notices.show({
      ...(answer ? refusalNotice(answer) : { title: failureText(failure) }),
      tone: 'error',
    });
    this.refresh().catch(logFailure);
  }
}

const channelOf = ({ record }: ObjectHolder) => readJsonPath(['info', 'channel_index'], record.json, 'integer') ?? 0;

function logFailure(failure: unknown) {
  logLine(`Object not reloaded: ${failure}`);
}
