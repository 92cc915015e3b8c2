import { compareStructural as isEqual } from 'mobx';
import { failureCode, failureName, notFound } from '../api/errors';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { patchTargetKeyPath, type PatchOperation, touchedPaths } from '../json/patches';
import { readJsonPath } from '../json/read';
import { deepCopyJson, setJsonAtPath } from '../json/write';
import { BackgroundFailure, isBrokenOff } from '../loading';
import { settingsCommand } from '../model/commandCodes';
import { typeCode } from '../model/typeCode';
import { translate } from '../texts/translate';
import type { CloudObject } from './cloudObject';
import { resultLimit } from './commandLimits';
import type { LoggedCommand } from './commandLog';
import { isSuccess, resultCode, resultNotice } from './commandResults';
import type { ControlServices } from './objectControl';
import { SentValues } from './sentValues';

/** What a command changes. */
export interface Change {
  readonly data: JsonMap;
  /** The changed paths within the data. */
  readonly keys: ReadonlySet<string>;
  /** The new values by their paths in the object. */
  readonly payload: ReadonlyMap<string, Json>;
}

/** A command of this client or of another one, from its start to its end. */
export interface TrackedCommand extends LoggedCommand {
  readonly keys: ReadonlySet<string>;
  readonly values: SentValues;
  /**
   * - `sent`: awaits the response, which brings the command id.
   * - `running`: awaits the result.
   * - `lost`: the response or the result was missed, so the object's values must tell how the command has ended.
   */
  phase: 'sent' | 'running' | 'lost';
  /** Stops the time limit of the phase. */
  stopLimit?: () => void;
  /** Defined while later changes wait for the command. */
  stopBlocking?: () => void;
}

/** The unsent changes, which may wait for a command. */
interface WaitingChanges {
  /** Whether a change waits for this command of another client. */
  awaits(command: TrackedCommand): boolean;
  /** Sends the changes that no longer have to wait. */
  flush(): void;
}

const responseLimit = 60_000;
/** How long later changes wait for a command at most; for another client's, `foreignCommandPause` is added. */
const blockLimit = 30_000;
/** How often, and at which interval, the object's values are checked for the outcome of a lost command. */
const checkCount = 3;
const checkInterval = 3_000;
/**
 * How long a change still waits after the result of another client's command: the new values and that client's next
 * command may not be known yet. The time is random, so that two waiting clients don't send at the same moment.
 */
const foreignCommandPause = () => 1_000 + 2_000 * Math.random();
const maxResults = 50;

/** The key under which a command runs that another client or a closed page has sent. */
export const foreignCommandKey = (code: number) => `command.${code}`;

/**
 * The commands that run on one object, of this client and of others. Each is in one phase, with one time limit. It ends
 * by its result, by the time limit, or, if the app has missed its end, by what the object's values tell.
 */
export class CommandsUnderway {
  /** The keys whose last change failed. */
  readonly failed = new Set<string>();
  /** Oldest first. */
  private readonly commands: TrackedCommand[] = [];
  /** The latest results by command id. A result can arrive before the response that brings the id. */
  private readonly results = new Map<string, Json>();
  /** The values that ended commands have set, oldest first, by their paths in the object, until events change these. */
  private readonly unreported = new Map<string, Json[]>();
  /** Commands that the cloud has listed while a response was awaited. One of them may be this client's own. */
  private unidentified: JsonMap = {};

  constructor(
    private readonly object: CloudObject,
    private readonly services: ControlServices,
    private readonly waitingChanges: WaitingChanges,
  ) {}

  get hasOwnCommands(): boolean {
    return this.commands.some(({ isForeign }) => !isForeign);
  }

  get isResponseAwaited(): boolean {
    return this.commands.some(({ phase }) => phase === 'sent');
  }

  /** Whether the next settings have to wait for this client's last ones. */
  get blocksSettings(): boolean {
    return this.commands.some(({ isForeign, stopBlocking }) => !isForeign && stopBlocking);
  }

  /** Whether a result with this command id can belong to one of the commands. */
  expects(id: string): boolean {
    return this.isResponseAwaited || this.find(id) !== undefined;
  }

  /** The commands that change the value with this key, or with `prefixMatch` a part of it. */
  commandsChanging(key: string, prefixMatch = true): TrackedCommand[] {
    return this.commands.filter((command) => covers(command, key, prefixMatch));
  }

  /**
   * Whether changes with this key have to wait in the other copies of the object: until the cloud has responded, since it
   * reports the command to them only then, and for settings as long as in this copy.
   */
  delaysCopies(key: string): boolean {
    return this.commandsChanging(key).some(
      ({ isForeign, phase, stopBlocking }) => !isForeign && (phase === 'sent' || stopBlocking),
    );
  }

  /** The commands of other clients that an edit of a list, for example, has to wait for. */
  othersBlocking(key: string): TrackedCommand[] {
    return this.commandsChanging(key).filter(({ isForeign, stopBlocking }) => isForeign && stopBlocking);
  }

  /** The value in flight at this path, from the newest command. */
  valueAt(path: string): Json | undefined {
    return this.commands.findLast(({ values }) => values.valueAt(path) !== undefined)?.values.valueAt(path);
  }

  /** Sends a command. Resolves with its id, or with '' if the response was missed. */
  async send(code: number, { data, keys, payload }: Change, logged?: LoggedCommand): Promise<string> {
    const { object } = this;
    const { log, send } = this.services;
    const command = this.add(logged ?? log.begin(object.id, code), keys, payload);
    log.add('commandStarted', command);
    if (code === settingsCommand) this.block(command, blockLimit);
    this.enterPhase(command, 'sent', responseLimit, () => this.timeOut(command, responseLimit));
    object.reportChange();
    try {
      const response = await send(object.id, code, data, typeCode(object.type).kind, command.operationId);
      return this.accept(command, response.command_id);
    } catch (failure) {
      log.add('commandSendFailed', command, { cause: failureName(failure) }, 'error');
      if (failureCode(failure) === notFound) object.markGone();
      if (!this.commands.includes(command)) return '';
      if (!payload.size || !mayHaveArrived(failure)) {
        this.endCommand(command, true);
        throw failure;
      }
      this.checkOutcomeLater(command);
      this.identifyForeign();
      return '';
    }
  }

  /** Takes in the full list of running commands. A command that it lacks has ended, but its result may still arrive. */
  observeAll(commands: Json | undefined): void {
    const running = isJsonMap(commands) ? commands : {};
    for (const command of this.commands) {
      const { id = '', phase, values } = command;
      if (phase === 'sent' || Object.hasOwn(running, id)) values.forgetCopies();
      else if (!this.results.has(id)) this.checkOutcomeLater(command);
    }
    this.unidentified = {};
    this.observeCommands(running);
  }

  /** Takes in some of the running commands, of all clients. */
  observeCommands(commands: Json | undefined): void {
    if (!isJsonMap(commands)) return;
    for (const command of this.commands)
      if (command.phase === 'lost' && Object.hasOwn(commands, command.id ?? '')) this.awaitResult(command);
    // The first report of a command is complete; later ones may tell only its progress.
    this.unidentified = { ...commands, ...this.unidentified };
    this.identifyForeign();
  }

  takeResult(id: string, result: Json): void {
    const { results, object } = this;
    const { log } = this.services;
    const isNew = !results.has(id);
    if (isNew) results.set(id, result);
    if (results.size > maxResults) results.delete([...results.keys()][0]!);
    const command = this.find(id);
    if (command) this.finish(command, result);
    else if (isNew && !this.isResponseAwaited)
      log.add('commandUntrackedResult', { ...log.begin(object.id, undefined), id }, { code: resultCode(result) });
  }

  compare(before: JsonMap, members: JsonMap): void {
    for (const { values } of this.commands) values.compare(before, members);
  }

  rebase(operation: PatchOperation): void {
    if (this.isLateReport(operation)) return;
    for (const { values } of this.commands) values.rebase(operation);
  }

  clear(): void {
    for (const command of this.commands.splice(0)) {
      stopTimers(command);
      this.services.log.add('commandDetached', command, {}, 'warning');
    }
  }

  private find(id: string): TrackedCommand | undefined {
    return this.commands.find((command) => command.id === id);
  }

  private add(logged: LoggedCommand, keys: Change['keys'], payload: Change['payload'] = new Map()): TrackedCommand {
    const command: TrackedCommand = { ...logged, keys, values: new SentValues(payload), phase: 'running' };
    this.commands.push(command);
    return command;
  }

  private enterPhase(
    command: TrackedCommand,
    phase: TrackedCommand['phase'],
    limit: number,
    whenLate: () => void,
  ): void {
    command.stopLimit?.();
    command.phase = phase;
    command.stopLimit = this.services.foreground.limit(limit, whenLate);
  }

  /** Has later changes wait: settings for this client's settings, edits of lists for another client's command. */
  private block(command: TrackedCommand, limit: number): void {
    const release = () => {
      command.stopBlocking?.();
      command.stopBlocking = undefined;
      this.waitingChanges.flush();
    };
    const timer = setTimeout(release, limit);
    const stopListening = command.isForeign ? this.services.foreground.beforePause(release) : undefined;
    command.stopBlocking = () => {
      clearTimeout(timer);
      stopListening?.();
    };
  }

  private accept(command: TrackedCommand, id: Json | undefined): string {
    if (!this.commands.includes(command)) return '';
    if (typeof id !== 'string' || !id) throw new Error(translate('Ответ сервера не содержит корректный command_id'));
    command.id = id;
    this.awaitResult(command);
    this.services.log.add('commandAccepted', command);
    this.refresh();
    const result = this.results.get(id);
    if (result !== undefined) this.finish(command, result);
    return id;
  }

  private awaitResult(command: TrackedCommand): void {
    const limit = resultLimit(command.code);
    const whenLate = () => (command.isForeign ? this.endCommand(command) : this.timeOut(command, limit));
    this.enterPhase(command, 'running', limit, whenLate);
  }

  /** Once no response is awaited, listed commands with an unknown id count as those of other clients. */
  private identifyForeign(): void {
    if (this.isResponseAwaited) return;
    const commands = Object.entries(this.unidentified);
    this.unidentified = {};
    for (const [id, value] of commands) if (!this.results.has(id) && !this.find(id)) this.addForeign(id, value);
  }

  private addForeign(id: string, value: Json): void {
    const { log, rules } = this.services;
    const { id: ownId, type } = this.object;
    const keys = touchedPaths(ownId, value);
    const code = readJsonPath(['type'], value, 'integer');
    // A command that changes no value, such as an update, is known by its code.
    if (code !== undefined && readJsonPath(['object_id'], value, 'integer') === ownId)
      for (const key of [foreignCommandKey(code), ...rules.serviceKeys(type, code)]) keys.add(key);
    if (!keys.size) return;
    for (const key of keys) this.failed.delete(key);
    const command = this.add({ ...log.begin(ownId, code, true), id }, keys);
    this.awaitResult(command);
    this.block(command, blockLimit + foreignCommandPause());
    log.add('commandObserved', command);
  }

  /** Ends a command by its result, and tells the user of a refusal. */
  private finish(command: TrackedCommand, result: Json): void {
    const hasWorked = isSuccess(command.code, result);
    this.services.log.add('commandResult', command, { code: resultCode(result) }, hasWorked ? 'info' : 'error');
    if (hasWorked) this.storeValues(command);
    const end = () => this.endCommand(command, !hasWorked);
    if (this.waitingChanges.awaits(command)) this.enterPhase(command, 'running', foreignCommandPause(), end);
    else end();
    const notice = command.isForeign ? undefined : resultNotice(command.code, command.id!, result);
    if (notice) this.services.notify(notice);
  }

  /** Writes the values of a successful command into the object. They also replace those of older commands. */
  private storeValues(command: TrackedCommand): void {
    const olderCommands = this.commands.slice(0, this.commands.indexOf(command));
    for (const [path, value] of command.values.currentValues) {
      for (const { values } of olderCommands) values.replaceAt(path);
      setJsonAtPath(this.object.ownJson, path.split('.'), deepCopyJson(value));
      this.unreported.set(path, [...(this.unreported.get(path) ?? []), value]);
    }
  }

  /**
   * Whether an operation only reports the value of a command that has ended. On v4, values and results come by different
   * streams, so the results of several commands can arrive first, and the next value can already be in flight.
   */
  private isLateReport(operation: PatchOperation): boolean {
    const path = patchTargetKeyPath(operation) ?? '';
    const values = this.unreported.get(path) ?? [];
    const index = values.findIndex((value) => isEqual(operation.value, value));
    if (index < 0) this.unreported.delete(path);
    else this.unreported.set(path, values.slice(index + 1));
    return index >= 0;
  }

  private checkOutcomeLater(command: TrackedCommand, checksLeft = checkCount): void {
    this.enterPhase(command, 'lost', checkInterval, () => this.checkOutcome(command, checksLeft - 1));
  }

  /** Infers from the object's values how a lost command has ended: a refused one has left them as they were. */
  private checkOutcome(command: TrackedCommand, checksLeft: number): void {
    const { id, values } = command;
    if (this.mayBeRunning(command)) {
      // No copy of the object can show the outcome yet.
      values.forgetCopies();
      checksLeft = checkCount;
    }
    const { report } = values;
    if (!report && checksLeft) return this.checkOutcomeLater(command, checksLeft);
    const isSaved = values.currentValues.every(([path, value]) => isEqual(this.object.storedValueAt(path), value));
    const isRefused = !isSaved && (report === 'unchanged' || (!report && id === undefined));
    this.services.log.add('commandDetached', command, {}, 'warning');
    this.endCommand(command, isRefused);
    if (isRefused) this.services.notify({ title: translate('Не удалось сохранить изменение'), tone: 'error' });
  }

  /** Whether one of the running commands may be this one: without its id, it is taken for another client's. */
  private mayBeRunning({ id, keys }: TrackedCommand): boolean {
    return id === undefined && [...keys].some((key) => this.commandsChanging(key).some(({ isForeign }) => isForeign));
  }

  private timeOut(command: TrackedCommand, limit: number): void {
    const stage = command.phase === 'sent' ? 'http' : 'result';
    this.services.log.add('commandTimeout', command, { stage }, 'error');
    this.endCommand(command, true);
    this.services.notify({
      title: translate(
        stage === 'http' ? 'Не получен ответ на отправку команды за {} с' : 'Не получен результат команды за {} с',
        limit / 1000,
      ),
      details: `command_id: ${command.id ?? translate('(id ещё не пришёл)')}`,
      tone: 'error',
    });
  }

  private endCommand(command: TrackedCommand, hasFailed = false): void {
    this.commands.splice(this.commands.indexOf(command), 1);
    stopTimers(command);
    if (hasFailed) for (const key of command.keys) this.failed.add(key);
    this.refresh();
  }

  /** Called when a command has got its id or has ended. */
  private refresh(): void {
    this.identifyForeign();
    this.object.reportChange();
    // After the rest of the cloud's event.
    queueMicrotask(() => this.waitingChanges.flush());
  }
}

function stopTimers({ stopLimit, stopBlocking }: TrackedCommand): void {
  stopLimit?.();
  stopBlocking?.();
}

/** Whether a command changes the value at a path. Another client's command also covers what lies above and below it. */
function covers({ keys, isForeign }: TrackedCommand, path: string, prefixMatch: boolean): boolean {
  const isNear = (key: string) => path.startsWith(`${key}.`) || (prefixMatch && key.startsWith(`${path}.`));
  return keys.has(path) || (isForeign && [...keys].some(isNear));
}

/** Whether the cloud may have got the request: the app was put away or lost its connection before the response came. */
const mayHaveArrived = (failure: unknown) => isBrokenOff(failure) && !(failure instanceof BackgroundFailure);
