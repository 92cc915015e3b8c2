import { runInAction } from 'mobx';
import { failureName, isRefusal, SessionFailure } from '../api/errors';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { removeMember } from '../json/order';
import { readJsonPath } from '../json/read';
import { logLine } from '../log/logLine';
import type { Channel, ChannelEvent } from '../realtime/channel';
import { cardFields, type LiveSession } from '../realtime/liveSession';
import type { CloudObject } from './cloudObject';
import { neededObjects } from './neededObjects';
import { applyObjectEvent } from './objectEvents';
import type { ObjectSubscription } from './objectSubscription';
import type { TypeRules } from './storedObject';

/** How long an object waits before it is requested again after a refusal, in milliseconds. */
const retryPause = 5_000;

/** A channel for an object and its related objects. Their commands and processes come by the account's session. */
export class ChannelSubscription implements ObjectSubscription {
  private readonly channel: Channel;
  private readonly unwatchAccount: () => void;
  /** The members that were requested of related objects, by object id. */
  private requestedMembers: ReadonlyMap<number, ReadonlySet<string>> = new Map();
  private readonly absentIds = new Set<number>();
  /** Whether the object has moved, so that members which its next copy lacks are gone. */
  private hasMoved = false;

  constructor(
    private readonly object: CloudObject,
    private readonly withSettings: boolean,
    private readonly session: LiveSession,
    private readonly rules: TypeRules,
    private readonly onGone: () => void,
  ) {
    object.setAbsent([]);
    this.channel = session.openChannel();
    this.channel.onEvent((event) => this.applyEvent(event));
    this.channel.documents.onChange((changed) => this.removeMissing([...changed.keys()]));
    this.unwatchAccount = session.onEvent((event) => this.applyAccountEvent(event));
    this.applyRunning();
    void this.watchObject();
  }

  get isLost(): boolean {
    return this.channel.isLost;
  }

  stop(): void {
    this.unwatchAccount();
    this.channel.close();
  }

  private applyEvent({ type, body }: ChannelEvent) {
    const { object } = this;
    switch (type) {
      case 'add':
        this.applyObjects(body);
        return this.requestNeededObjects();
      case 'update':
        applyObjectEvent(object, type, { updates: body.updates ?? null });
        return this.requestNeededObjects();
      case 'migration':
        if (!readJsonPath(['objects'], body, 'integers')?.includes(object.id)) return;
        this.hasMoved = true;
        object.areSettingsLoaded = false;
    }
  }

  /** A deletion comes as an event or, after a long disconnection, with the answer to the next request. */
  private removeMissing(changedIds: readonly number[]) {
    const ids = changedIds.filter((id) => this.channel.documents.isMissing(id));
    if (ids.includes(this.object.id)) return this.onGone();
    if (!ids.length) return;
    this.unrelate(ids);
    this.updateAbsent(ids, ids);
  }

  private applyObjects({ objects }: JsonMap) {
    const { object } = this;
    const ownRecord =
      isJsonMap(objects) && Object.values(objects).find((json) => readJsonPath(['id'], json, 'integer') === object.id);
    if (isJsonMap(ownRecord)) {
      if (this.hasMoved)
        for (const member of Object.keys(object.ownJson))
          if (!Object.hasOwn(ownRecord, member)) removeMember(object.ownJson, member);
      this.hasMoved = false;
      // The cloud sends an empty list if there are no settings.
      object.areSettingsLoaded ||= ownRecord.settings !== undefined && ownRecord.settings !== null;
      object.applySnapshot(ownRecord);
    }
    applyObjectEvent(object, 'add', { objects: objects ?? null });
  }

  private requestNeededObjects() {
    const { object, requestedMembers: requestedBefore } = this;
    const needed = neededObjects(object.ownJson, object.areSettingsLoaded, this.rules);
    this.requestedMembers = needed;
    const goneIds = [...requestedBefore.keys()].filter((id) => !needed.has(id));
    if (goneIds.length) {
      this.channel.unwatch(goneIds);
      this.unrelate(goneIds);
    }
    for (const [id, fields] of needed)
      if ([...fields].some((field) => !requestedBefore.get(id)?.has(field))) void this.watch(id, [...fields]);
    const hasNewObjects = [...needed.keys()].some((id) => !requestedBefore.has(id));
    if (hasNewObjects) this.applyRunning();
  }

  private unrelate(ids: readonly number[]) {
    const { object } = this;
    object.relatedObjects = object.relatedObjects.filter(({ id }) => !ids.includes(id));
    object.reportChange();
  }

  /** Requests the object itself, with all members that its pages show. */
  private watchObject(): Promise<void> {
    const { object, withSettings, rules } = this;
    const settingsFields = withSettings ? ['settings'] : [];
    const optionalFields = withSettings ? rules.settingMembers(object.type) : [];
    const fields = [...cardFields, ...settingsFields, 'dashboard', 'versions', 'links', 'store'];
    return this.watch(object.id, fields, optionalFields);
  }

  /** Requests an object. A cloud that doesn't know the `optionalFields` refuses, and is asked again without them. */
  private async watch(id: number, fields: readonly string[], optionalFields: readonly string[] = []): Promise<void> {
    try {
      const { missing } = await this.channel.watch([id], [...fields, ...optionalFields]);
      this.updateAbsent([id], missing);
    } catch (failure) {
      logLine(`--sse-- v4 card: ${failureName(failure)}`);
      if (this.channel.isClosed) return;
      if (optionalFields.some((field) => !fields.includes(field))) {
        this.channel.unwatch([id]);
        return this.watch(id, fields);
      }
      // Otherwise its page would wait for the settings for ever.
      if (id === this.object.id && !(failure instanceof SessionFailure)) {
        if (isRefusal(failure)) this.object.failSettings(failure);
        setTimeout(() => void this.watchObject(), retryPause);
      }
      // The next change of the object requests a related one again.
      this.requestedMembers = new Map([...this.requestedMembers].filter(([other]) => other !== id));
    }
  }

  private updateAbsent(ids: readonly number[], missing: readonly number[]) {
    for (const id of ids) {
      if (missing.includes(id)) this.absentIds.add(id);
      else this.absentIds.delete(id);
    }
    this.object.setAbsent(this.absentIds);
  }

  private applyAccountEvent({ type, body }: ChannelEvent) {
    if (type === 'add') {
      this.applyRunning();
      // Without commands, the event only brings objects that the session watches.
      if (isJsonMap(body.commands)) this.object.control?.underway.observeAll(this.pickRelated(body.commands));
    }
    if (type !== 'update' && type !== 'delete') return;
    const [commands, processes] = [this.pickRelated(body.commands), this.pickRelated(body.processes)];
    if (Object.keys({ ...commands, ...processes }).length) applyObjectEvent(this.object, type, { commands, processes });
    if (type === 'delete') this.emitOtherEnds(body.commands, commands);
  }

  /** Emits the ends of unknown commands. The cloud may report only the end of a restore from an uploaded file. */
  private emitOtherEnds(accountCommands: Json | undefined, relatedCommands: JsonMap) {
    const otherEnds = Object.entries(isJsonMap(accountCommands) ? accountCommands : {}).filter(
      ([id, result]) =>
        !Object.hasOwn(relatedCommands, id) && readJsonPath(['object_id'], result, 'integer') === undefined,
    );
    const { finished, processTable } = this.object;
    for (const end of processTable.finishCommands(Object.fromEntries(otherEnds))) finished.emit(end);
  }

  /** Takes in the commands and processes that run now. */
  private applyRunning() {
    const { control, processTable, id } = this.object;
    const { account } = this.session;
    const commands = this.pickRelated(account.commands);
    runInAction(() => {
      control?.underway.observeCommands(commands);
      processTable.replace(this.pickRelated(account.processes));
      processTable.updateProgress(commands, id);
      this.object.reportChange();
    });
  }

  /** Picks the commands and processes of the object and its related objects from those of the whole account. */
  private pickRelated(running: Json | undefined): JsonMap {
    const { id: ownId, control, processTable } = this.object;
    const isNear = ([id, value]: [string, Json]) => {
      const objectId = readJsonPath(['object_id'], value, 'integer');
      if (objectId !== undefined) return objectId === ownId || this.requestedMembers.has(objectId);
      return processTable.knows(id) || control?.underway.expects(id);
    };
    return Object.fromEntries(Object.entries(isJsonMap(running) ? running : {}).filter(isNear));
  }
}
