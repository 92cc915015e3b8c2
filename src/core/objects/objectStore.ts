import { reaction } from 'mobx';
import type { Access } from '../api/access';
import type { Foreground } from '../api/foreground';
import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import type { JsonMap } from '../json/json';
import { deepCopyJson } from '../json/write';
import type { OperationLog } from '../log/operationLog';
import { type ObjectKind, programmeKind } from '../model/typeCode';
import type { Notice, Notices } from '../notices';
import type { Streams } from '../realtime/eventStream';
import type { LiveSessions } from '../realtime/liveSession';
import { ChannelSubscription } from './channelSubscription';
import { CircuitDelegate } from './circuitDelegate';
import { CloudObject } from './cloudObject';
import { commandBody } from './commandLimits';
import { CommandLog } from './commandLog';
import { type CommandSender, ObjectControl } from './objectControl';
import { type ObjectSubscription, StreamSubscription } from './objectSubscription';
import type { HolderServices } from './old/objectHolder';
import type { TypeRules } from './storedObject';

const someProgramme = 0x2000000;

export interface ObjectServices {
  access: Access;
  newCabinet: NewCabinetClient;
  oldCabinet: OldCabinetClient;
  streams: Streams;
  live: LiveSessions;
  operations: OperationLog;
  notices: Notices;
  foreground: Foreground;
  rules: TypeRules;
}

export interface OpenOptions {
  /** False if the page shows none of the object's settings. */
  settings?: boolean;
  /** False if a list keeps the object up to date. */
  subscribe?: boolean;
  /** Takes the commands in place of the cloud. */
  send?: CommandSender;
  /** Shows the notices in place of the app. */
  notify?: (notice: Notice) => void;
}

/** Opens objects, which makes them live and changeable. Closes them all when account, token or server change. */
export class ObjectStore {
  private readonly subscriptions = new Map<CloudObject, ObjectSubscription | undefined>();
  /** The services for `holderOf`, whose code is loaded with the old cabinet's pages. */
  readonly forHolders: HolderServices;
  private readonly log: CommandLog;
  private readonly unwatch: () => void;

  constructor(private readonly services: ObjectServices) {
    this.log = new CommandLog(services.operations);
    const { oldCabinet, notices, foreground } = services;
    this.forHolders = { oldCabinet, notices, foreground, holders: new Map() };
    this.unwatch = reaction(
      () => services.access.epoch,
      () => this.resetObjectStore(),
    );
  }

  /** Whether the cloud doesn't have all of the user's changes yet. Some wait for an earlier command to end. */
  get hasUnsent(): boolean {
    return [...this.subscriptions.keys()].some(({ control }) => control?.hasUnsent);
  }

  /** Opens an object, which the caller has to close later. Opening it again is a no-op. */
  openObject(object: CloudObject, options: OpenOptions = {}): void {
    const { notices, rules, foreground } = this.services;
    const { settings = true, subscribe = true, send = this.send } = options;
    const notify = options.notify ?? ((notice) => notices.show(notice));
    if (object.control) object.control.stay();
    else {
      const otherCopies = () =>
        [...this.subscriptions.keys()].filter((other) => other.id === object.id && other !== object);
      object.control = new ObjectControl(object, { send, notify, log: this.log, rules, foreground, otherCopies });
      this.subscriptions.set(object, subscribe ? this.subscribe(object, settings) : undefined);
    }
    if (!object.circuits && rules.hasCircuits(object.type)) {
      const open = (id: number, tell: OpenOptions['notify']) =>
        this.openCircuit(object, id, { ...options, notify: tell });
      const close = (circuit: CloudObject) => this.closeObject(circuit);
      object.circuits = new CircuitDelegate(object, rules, { open, close }, notify);
    }
    object.reportChange();
  }

  /**
   * Takes no more changes. The earlier ones are still sent, and the user is told of a refusal.
   * @param whenClosed called after the last result. If a list keeps the object up to date, the list must stay open until
   *   then.
   */
  closeObject(object: CloudObject, whenClosed?: () => void): void {
    object.circuits?.close();
    object.circuits = undefined;
    const close = () => {
      this.closeNow(object);
      whenClosed?.();
    };
    if (object.control) object.control.leave(close, !!whenClosed || this.subscriptions.get(object) !== undefined);
    else whenClosed?.();
  }

  /** Makes an independent, closed copy, which a page opens in place of a list's object. */
  copyObject(object: CloudObject): CloudObject {
    return new CloudObject(deepCopyJson(object.ownJson));
  }

  /** Loads an object by its id, without opening it. */
  async fetchObject(id: number, kind?: ObjectKind): Promise<CloudObject> {
    const { fetchObject } = await import('../realtime/fetchObject');
    return new CloudObject(await this.services.foreground.markFailure(fetchObject(this.services, id, kind)));
  }

  /** Whether an open object has been without a connection for a minute, so that its values may be outdated. */
  isLost(object: CloudObject): boolean {
    return this.subscriptions.get(object)?.isLost ?? false;
  }

  /** Closes all objects at once, without sending their changes. */
  resetObjectStore(): void {
    for (const object of this.subscriptions.keys()) this.closeNow(object);
    const { holders } = this.forHolders;
    for (const holder of holders.values()) holder.close();
    holders.clear();
    this.forHolders.systems = undefined;
  }

  close(): void {
    this.unwatch();
    this.resetObjectStore();
  }

  private subscribe(object: CloudObject, settings: boolean): ObjectSubscription {
    const { newCabinet, streams, live, rules } = this.services;
    const onGone = () => this.closeGone(object);
    return newCabinet.version === 'v4'
      ? new ChannelSubscription(object, settings, live.session(), rules, onGone)
      : new StreamSubscription(object, settings, streams, newCabinet, onGone);
  }

  private openCircuit(programme: CloudObject, id: number, options: OpenOptions): CloudObject {
    const listedCircuit = programme.relatedObjects.find((other) => other.id === id);
    const circuit = listedCircuit ? this.copyObject(listedCircuit) : new CloudObject({ id, type: someProgramme });
    this.openObject(circuit, options);
    return circuit;
  }

  private closeGone(object: CloudObject) {
    this.closeNow(object);
    object.markGone();
  }

  private closeNow(object: CloudObject) {
    this.subscriptions.get(object)?.stop();
    this.subscriptions.delete(object);
    object.circuits?.close();
    object.control?.close();
    object.circuits = object.control = undefined;
    object.processTable.clear();
    object.reportChange();
  }

  private readonly send: CommandSender = (id, code, data, kind, operationId): Promise<JsonMap> => {
    const path = `${kind === programmeKind ? 'programs' : 'devices'}/${id}/command`;
    const options = { params: commandBody(code, data), timeout: 60_000, quiet: true, operationId };
    return this.services.newCabinet.accountRequest(path, options);
  };
}
