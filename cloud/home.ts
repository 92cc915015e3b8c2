import { reportedChanges } from '../src/core/catalog/samples/reportedChanges';
import type { Json, JsonMap } from '../src/core/json/json';
import { applyPatch, parsePatchPath, type PatchOperation } from '../src/core/json/patches';
import { readJsonPath, valueIn } from '../src/core/json/read';
import type { AnswerMap } from './answers';
import { catalog } from './catalog';
import { families, familyOf, resultCodes, states } from './codes';
import { sampleObjects, makeObject } from './defaultHome';
import type { Command, CommandResult, Payloads } from './fixtures';
import { followSchedules, settleHeating } from './heating';
import { Past } from './past';
import { statusOf } from './selection';
import { wifiCommands } from './wifi';

export interface CommandOrder {
  objectId: number;
  code: number;
  payload: JsonMap;
}

export type HomeEvent =
  | { type: 'update'; id: number; updates: PatchOperation[] }
  | { type: 'add'; object: JsonMap }
  | { type: 'remove'; id: number }
  | { type: 'commandStarted'; command: string; id: number }
  | { type: 'commandFinished'; command: string; id: number; code: number; payload?: JsonMap }
  | { type: 'processReported'; process: string; id: number }
  | { type: 'processFinished'; process: string; id: number; code: number; kind: number };

/** A fault that a test orders for the next command. */
export interface CommandTrouble {
  /** The controller's result code instead of 0. */
  code?: number;
  /** No result at all, or one that arrives before the response to the command. */
  result?: 'none' | 'early';
  /** Whether the response lacks the command's id. */
  isNameless?: boolean;
}

/** The paths of readings that fluctuate, by family. */
const readingPaths: Readonly<Record<number, string>> = {
  [families.pressure]: 'state.value',
  [families.temperature]: 'state.value',
  [families.humidity]: 'state.value',
  [families.meter]: 'dashboard.phases.a.voltage',
  [families.mixer]: 'dashboard.coolant.value',
  [families.boiler]: 'dashboard.heating.temperature',
  [families.boilerCircuit]: 'dashboard.actual',
  [families.hotWaterCircuit]: 'dashboard.actual',
  [families.mixingCircuit]: 'dashboard.actual',
  [families.directCircuit]: 'dashboard.actual',
};

/** Changes of one object, as event streams send them. */
export const updateEntries = (id: number, updates: PatchOperation[]): AnswerMap[] =>
  updates.map(({ jsonpath, operation = 'update', key, value }) => ({
    instance: { root: 'objects', id },
    jsonpath,
    operation,
    key,
    value,
  }));

/** The stream event for a change of a running command or process. */
export function runningEvent(home: Home, event: HomeEvent): [type: string, body: AnswerMap] | undefined {
  switch (event.type) {
    case 'commandStarted':
      return ['update', { commands: { [event.command]: home.commands.get(event.command) } }];
    case 'commandFinished': {
      const { command, code, payload } = event;
      return ['delete', { commands: { [command]: payload ? { code, payload } : { code } } }];
    }
    case 'processReported':
      return ['update', { processes: { [event.process]: home.processes.get(event.process) } }];
    case 'processFinished':
      return ['delete', { processes: { [event.process]: { code: event.code, type: event.kind } } }];
    default:
      return undefined;
  }
}

/** The top-level member that a change belongs to. */
export const memberOf = ({ jsonpath, key }: PatchOperation) => parsePatchPath(String(jsonpath))[0] ?? String(key);

/** Whether an event can change which objects a list has, or their order, if the list depends on these members. */
export const canChangeLists = (event: HomeEvent, members: ReadonlySet<string>) =>
  event.type === 'add' ||
  event.type === 'remove' ||
  (event.type === 'update' &&
    event.updates.some(
      (update) => members.has(memberOf(update)) && !/(^|\.)state\.value$/.test(String(update.jsonpath)),
    ));

/** Calls `next` with the value, at once unless it is a promise. */
function whenReady<T>(value: T | Promise<T>, next: (value: T) => void) {
  if (value instanceof Promise) void value.then(next);
  else next(value);
}

/** One account's objects in the new cabinet. Its readings change while somebody watches. */
export class Home {
  readonly objects = new Map<number, JsonMap>();
  /** Commands in flight, as event streams send them. */
  readonly commands = new Map<string, AnswerMap>();
  /** Running processes, as event streams send them. */
  readonly processes = new Map<string, AnswerMap>();
  /** By system, the account that shares it with this user. */
  readonly owners = new Map<number, number>();
  /** The people who may use each object, with their permission. */
  readonly shares = new Map<number, Map<number, number>>();
  /** Controllers from the old cabinet, whose tiles, projects and the like can still be moved. */
  readonly fromOldCabinet = new Set<number>();
  readonly past = new Past((object) => this.systemOf(object));
  /** The language of the user's last request, in which new objects are named. */
  language = 'ru';
  /** Milliseconds that a controller takes for each step of a command. */
  pace = 250;

  /** The home that runs an object's commands: its owner's, if it is shared. */
  commandHomeOf = (_object: JsonMap): Home => this;
  /** Called with each change, to pass it on to other homes with the object. */
  onUpdate = (_id: number, _updates: PatchOperation[]) => {};

  /** Functions that simulate changes, called every 3 seconds while somebody watches. */
  readonly simulations: (() => void)[] = [];

  private readonly handlers: readonly Readonly<Record<number, Command>>[];
  private readonly watchers = new Set<(event: HomeEvent) => void>();
  private readonly troubles: CommandTrouble[] = [];
  private timer?: ReturnType<typeof setInterval>;
  private tickCount = 0;
  private commandCount = 0;
  private processCount = 0;

  constructor(
    objects = sampleObjects(),
    /** Handlers of commands, by code; the first one that returns a result counts. */
    commands: readonly Readonly<Record<number, Command>>[] = [],
    private readonly payloads: readonly Payloads[] = [],
  ) {
    this.handlers = [wifiCommands, ...commands];
    for (const object of objects) this.objects.set(Number(object.id), object);
  }

  watch(watcher: (event: HomeEvent) => void): () => void {
    this.watchers.add(watcher);
    this.timer ??= setInterval(() => this.tick(), 3000);
    return () => {
      this.watchers.delete(watcher);
      if (this.watchers.size) return;
      clearInterval(this.timer);
      this.timer = undefined;
    };
  }

  update(id: number, updates: PatchOperation[]) {
    this.applyUpdates(id, updates);
    this.onUpdate(id, updates);
  }

  /** Applies changes from another home, without passing them on. */
  applyUpdates(id: number, updates: PatchOperation[]) {
    const object = this.objects.get(id);
    if (!object) return;
    this.past.record(object);
    for (const update of updates) applyPatch(object, update);
    this.past.record(object);
    this.emit({ type: 'update', id, updates });
  }

  /** Sets a value. Maps that are missing on its path are created. */
  set(id: number, path: string, value: Json) {
    const keys = path.split('.');
    const object = this.objects.get(id);
    while (keys.length > 1 && valueIn(object, keys.slice(0, -1).join('.')) == null) value = { [keys.pop()!]: value };
    this.update(id, [{ jsonpath: `$.${keys.join('.')}`, operation: 'update', value }]);
  }

  /**
   * Adds an object to the home.
   * @param parentId its controller, or the programme of a circuit; for a controller, its own id
   * @param overrides values that differ from the usual, by dotted path
   */
  put(id: number, type: number, name: string, parentId: number, overrides?: JsonMap) {
    if (this.objects.has(id)) throw new Error(`The home has an object ${id} already`);
    const parent = this.objects.get(parentId);
    const systemId = Number(parent?.system_id ?? parentId);
    const orders = [...this.objects.values()].map(({ order }) => Number(order));
    const object = makeObject(id, type, name, systemId, { order: Math.max(-1, ...orders) + 1, ...overrides });
    if (parent && parentId !== systemId) object.parent_id = parentId;
    this.add(object);
    const children = parent && readJsonPath(['dashboard', 'children'], parent, 'list');
    if (parentId !== systemId) this.set(parentId, 'dashboard.children', [...(children ?? []), id]);
  }

  add(object: JsonMap) {
    this.objects.set(Number(object.id), object);
    this.emit({ type: 'add', object });
  }

  /** Removes an object and all below it, except objects that are to be kept. */
  remove(id: number, isKept = (_object: JsonMap) => false) {
    for (const object of this.objects.values())
      if (object.parent_id === id && object.id !== id) this.remove(Number(object.id), isKept);
    const object = this.objects.get(id);
    if (!object || isKept(object)) return;
    this.objects.delete(id);
    this.emit({ type: 'remove', id });
  }

  systemOf(object: JsonMap): JsonMap | undefined {
    return this.objects.get(Number(object.system_id));
  }

  /** Whether an object's controller has no connection. */
  private isOffline(object: JsonMap): boolean {
    return statusOf(this.systemOf(object)) === states.noConnection;
  }

  /** The account that shares an object with this user; undefined for own objects. */
  ownerOf(object: JsonMap): number | undefined {
    return this.owners.get(Number(object.system_id));
  }

  isSharedWith(object: JsonMap, person: number): boolean {
    return this.shares.get(Number(object.id))?.has(person) === true;
  }

  /** Shares an object with a person. Permission 0 ends the sharing. */
  share(id: number, person: number, permission: number) {
    if (!this.objects.has(id)) return;
    const people = this.shares.get(id) ?? new Map<number, number>();
    if (permission) people.set(person, permission);
    else people.delete(person);
    this.shares.set(id, people);
    this.set(id, 'access.sharing', people.size ? 1 : 0);
  }

  disturb(trouble: CommandTrouble) {
    this.troubles.push(trouble);
  }

  /** Whether the payload fits the command. */
  acceptsPayload(code: number, payload: JsonMap): boolean {
    return this.payloads.every((checks) => checks[code]?.(payload) ?? true);
  }

  /** Runs a command. Its effects follow as events. */
  runCommand(order: CommandOrder): { command_id?: string } {
    const command = `cmd-${++this.commandCount}`;
    const object = this.objects.get(order.objectId)!;
    const updates = reportedChanges(object, order.code, order.payload, catalog);
    const trouble = this.troubles.shift() ?? {};
    const failureCode = trouble.code ?? (this.isOffline(object) ? resultCodes.systemOffline : resultCodes.done);

    const carryOut = () => (failureCode ? { code: failureCode } : this.carryOut(order, object, updates));
    const finish = (result: CommandResult) => this.finishCommand(command, order.objectId, result);
    const finishLater = (result: CommandResult) => setTimeout(() => finish(result), this.pace);
    if (trouble.result === 'early') whenReady(carryOut(), finish);
    else setTimeout(() => this.startCommand(command, order, updates));
    if (!trouble.result) setTimeout(() => whenReady(carryOut(), finishLater), this.pace);
    return trouble.isNameless ? {} : { command_id: command };
  }

  private handlersOf({ code }: CommandOrder): Command[] {
    return this.handlers.flatMap((commands) => commands[code] ?? []);
  }

  private startCommand(command: string, order: CommandOrder, updates: PatchOperation[]) {
    const { objectId: id, code } = order;
    // Commands with their own handler have no values of the object in their payload, except settings.
    const hasHandler = this.handlersOf(order).length > 0;
    const data = hasHandler ? updates.filter((update) => memberOf(update) === 'settings') : updates;
    this.commands.set(command, { object_id: id, type: code, data: updateEntries(id, data) });
    this.emit({ type: 'commandStarted', command, id });
  }

  private carryOut(
    order: CommandOrder,
    object: JsonMap,
    updates: PatchOperation[],
  ): CommandResult | Promise<CommandResult> {
    for (const run of this.handlersOf(order)) {
      const result = run(this, object, order.payload);
      if (result) return result;
    }
    const commandHome = this.commandHomeOf(object);
    // A controller also stores settings that it has never reported.
    for (const { jsonpath } of updates) {
      const parent = String(jsonpath).split('.').slice(0, -1).join('.');
      if (parent && valueIn(object, parent) == null) commandHome.set(order.objectId, parent, {});
    }
    commandHome.update(order.objectId, updates);
    // The object can have been removed by now.
    settleHeating(commandHome, commandHome.objects.get(order.objectId) ?? object, updates);
    return { code: resultCodes.done };
  }

  private finishCommand(command: string, id: number, result: CommandResult) {
    this.commands.delete(command);
    this.emit({ type: 'commandFinished', command, id, ...result });
  }

  /** Starts a process, such as a backup, whose stages event streams report beside the commands. */
  startProcess(id: number) {
    const process = `process-${++this.processCount}`;
    let kind = 0;
    return {
      /** Reports the current stage and its progress. */
      report: (type: number, data?: JsonMap) => {
        kind = type;
        this.processes.set(process, { object_id: id, code: 1, type, data });
        this.emit({ type: 'processReported', process, id });
      },
      finish: (code = 0) => {
        this.processes.delete(process);
        this.emit({ type: 'processFinished', process, id, code, kind });
      },
    };
  }

  private emit(event: HomeEvent) {
    for (const watcher of this.watchers) watcher(event);
  }

  /** Runs the simulations, and moves each reading a little up, then down again. */
  private tick() {
    for (const simulate of this.simulations) simulate();
    followSchedules(this);
    const change = this.tickCount++ % 2 ? -0.1 : 0.1;
    for (const object of this.objects.values()) {
      const path = readingPaths[familyOf(object)] ?? '';
      const value = readJsonPath(path.split('.'), object, 'number');
      if (value === undefined || this.isOffline(object)) continue;
      this.commandHomeOf(object).set(Number(object.id), path, Math.round(10 * (value + change)) / 10);
    }
  }
}
