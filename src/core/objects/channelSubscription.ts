import { runInAction } from 'mobx';
import { failureName } from '../api/errors';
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

/** A channel for an object and its related objects. Their commands and processes come by the account's session. */
export class ChannelSubscription implements ObjectSubscription {
  private readonly channel: Channel;
  private readonly unwatchAccount: () => void;
  /** The members that were requested of related objects, by object id. */
  private asked: ReadonlyMap<number, ReadonlySet<string>> = new Map();
  private readonly absent = new Set<number>();
  /** Whether the object has moved, so that members which its next copy lacks are gone. */
  private hasMoved = false;

  constructor(
    private readonly object: CloudObject,
    withSettings: boolean,
    private readonly session: LiveSession,
    private readonly rules: TypeRules,
    private readonly whenGone: () => void,
  ) {
    const settings = withSettings ? ['settings'] : [];
    const further = withSettings ? rules.settingMembers(object.type) : [];
    object.setAbsent([]);
    this.channel = session.openChannel();
    this.channel.onEvent((event) => this.take(event));
    this.unwatchAccount = session.onEvent((event) => this.takeAccount(event));
    this.takeRunning();
    void this.watch(object.id, [...cardFields, ...settings, 'dashboard', 'versions', 'links', 'store'], further);
  }

  get isLost(): boolean {
    return this.channel.isLost;
  }

  stop(): void {
    this.unwatchAccount();
    this.channel.close();
  }

  private take({ type, body }: ChannelEvent) {
    const { object } = this;
    const ids = readJsonPath(['objects'], body, 'integers') ?? [];
    if (type === 'remove' && ids.includes(object.id)) return this.whenGone();
    if (type === 'remove') this.unrelate(ids);
    if (type === 'remove') this.noteAbsent(ids, ids);
    if (type === 'migration' && ids.includes(object.id)) {
      this.hasMoved = true;
      object.areSettingsLoaded = false;
    }
    if (type === 'add') this.takeObjects(body);
    if (type === 'update') applyObjectEvent(object, type, { updates: body.updates ?? null });
    if (type === 'add' || type === 'update') this.askForNeeded();
  }

  private takeObjects({ objects }: JsonMap) {
    const { object } = this;
    const own =
      isJsonMap(objects) && Object.values(objects).find((json) => readJsonPath(['id'], json, 'integer') === object.id);
    if (isJsonMap(own)) {
      if (this.hasMoved)
        for (const member of Object.keys(object.ownJson))
          if (!Object.hasOwn(own, member)) removeMember(object.ownJson, member);
      this.hasMoved = false;
      // The cloud sends an empty list if there are no settings.
      object.areSettingsLoaded ||= own.settings !== undefined && own.settings !== null;
      object.applySnapshot(own);
    }
    applyObjectEvent(object, 'add', { objects: objects ?? null });
  }

  private askForNeeded() {
    const { object, asked } = this;
    const needed = neededObjects(object.ownJson, object.areSettingsLoaded, this.rules);
    this.asked = needed;
    const gone = [...asked.keys()].filter((id) => !needed.has(id));
    if (gone.length) {
      this.channel.unwatch(gone);
      this.unrelate(gone);
    }
    for (const [id, fields] of needed)
      if ([...fields].some((field) => !asked.get(id)?.has(field))) void this.watch(id, [...fields]);
    if ([...needed.keys()].some((id) => !asked.has(id))) this.takeRunning();
  }

  private unrelate(ids: readonly number[]) {
    const { object } = this;
    object.relatedObjects = object.relatedObjects.filter(({ id }) => !ids.includes(id));
    object.changed();
  }

  /** Requests an object. A cloud that doesn't know the `further` fields refuses, and is asked again without them. */
  private async watch(id: number, fields: readonly string[], further: readonly string[] = []): Promise<void> {
    try {
      const { missing } = await this.channel.watch([id], [...fields, ...further]);
      if (missing.includes(this.object.id)) this.whenGone();
      else this.noteAbsent([id], missing);
    } catch (failure) {
      logLine(`--sse-- v4 card: ${failureName(failure)}`);
      if (further.some((field) => !fields.includes(field)) && !this.channel.isClosed) {
        this.channel.unwatch([id]);
        return this.watch(id, fields);
      }
      // The next change of the object requests it again.
      this.asked = new Map([...this.asked].filter(([other]) => other !== id));
    }
  }

  private noteAbsent(ids: readonly number[], missing: readonly number[]) {
    for (const id of ids) {
      if (missing.includes(id)) this.absent.add(id);
      else this.absent.delete(id);
    }
    this.object.setAbsent(this.absent);
  }

  private takeAccount({ type, body }: ChannelEvent) {
    if (type === 'add') this.takeRunning();
    // Without commands, the event only brings objects that the session watches.
    if (type === 'add' && isJsonMap(body.commands)) this.object.control?.observeAll(this.near(body.commands));
    if (type !== 'update' && type !== 'delete') return;
    const [commands, processes] = [this.near(body.commands), this.near(body.processes)];
    if (Object.keys({ ...commands, ...processes }).length) applyObjectEvent(this.object, type, { commands, processes });
    if (type === 'delete') this.tellOtherEnds(body.commands, commands);
  }

  /** Emits the ends of unknown commands. The cloud may report only the end of a restore from an uploaded file. */
  private tellOtherEnds(all: Json | undefined, near: JsonMap) {
    const others = Object.entries(isJsonMap(all) ? all : {}).filter(
      ([id, result]) => !Object.hasOwn(near, id) && readJsonPath(['object_id'], result, 'integer') === undefined,
    );
    const { finished, processTable } = this.object;
    for (const end of processTable.finishCommands(Object.fromEntries(others))) finished.emit(end);
  }

  /** Takes in the commands and processes that run now. */
  private takeRunning() {
    const { control, processTable, id } = this.object;
    const { account } = this.session;
    const commands = this.near(account.commands);
    runInAction(() => {
      control?.observeCommands(commands);
      processTable.replace(this.near(account.processes));
      processTable.noteProgress(commands, id);
      this.object.changed();
    });
  }

  /** Picks the commands and processes of the object and its related objects from those of the whole account. */
  private near(running: Json | undefined): JsonMap {
    const { id: ownId, control, processTable } = this.object;
    const isNear = ([id, value]: [string, Json]) => {
      const objectId = readJsonPath(['object_id'], value, 'integer');
      if (objectId !== undefined) return objectId === ownId || this.asked.has(objectId);
      return processTable.knows(id) || control?.underway.expects(id);
    };
    return Object.fromEntries(Object.entries(isJsonMap(running) ? running : {}).filter(isNear));
  }
}
