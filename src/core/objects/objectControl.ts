import { compareStructural as isEqual } from 'mobx';
import { FormatFailure, StateFailure } from '../api/errors';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { putMember } from '../json/order';
import { applyPatch, parsePatchPath, type PatchOperation, patchTargetKeyPath, touchedPaths } from '../json/patches';
import { deepCopyJson, setJsonAtPath } from '../json/write';
import { typeCode } from '../model/typeCode';
import type { Notice } from '../notices';
import { translate } from '../texts/translate';
import type { CloudObject } from './cloudObject';
import type { CommandLog, LoggedCommand } from './commandLog';
import { commandFailureText, isSuccess, resultCode, resultNotice, SystemUnavailableError } from './commandResults';
import { checkTexts, resultLimit } from './settingRules';
import { type TypeRules, valueIn } from './storedObject';

/** How a command leaves. The answer names it by its "command_id". */
export type CommandSender = (
  objectId: number,
  code: number,
  data: JsonMap,
  kind: number,
  operationId: string,
) => Promise<JsonMap>;

export interface ControlServices {
  send: CommandSender;
  notify: (notice: Notice) => void;
  log: CommandLog;
  rules: TypeRules;
}

type Transform = (value: Json) => Json;
type Timer = ReturnType<typeof setTimeout>;

/** The changes of one value that haven't been sent. */
interface QueuedEdit {
  readonly code: number;
  readonly key: string;
  readonly valuePath: string;
  readonly transforms: Transform[];
}

interface Change {
  readonly data: JsonMap;
  /** What the command changes, as it names it. */
  readonly keys: Set<string>;
  /** The new values by the paths at which the object will hold them. */
  readonly payload: Map<string, Json>;
}

/** Settings that wait for the running settings command. */
interface SettingsBatch extends Change {
  readonly log: LoggedCommand;
  readonly pathOfKey: Map<string, string>;
  readonly sent: Promise<string>;
  settle(commandId: string | Promise<string>): void;
}

interface TrackedCommand extends LoggedCommand {
  readonly keys: ReadonlySet<string>;
  readonly payload: Map<string, Json>;
  /** The paths whose value the cloud has reported since. */
  readonly confirmed: Set<string>;
  resultTimer?: Timer;
  releaseTimer?: Timer;
}

const acceptLimit = 60_000;
const settingsPause = 30_000;
const keptResults = 50;

/** What the user has set on one open object and the controller has not confirmed. */
export class ObjectControl {
  /** Oldest first. */
  private readonly tracked: TrackedCommand[] = [];
  private readonly edits = new Map<string, QueuedEdit>();
  private batch: SettingsBatch | undefined;
  /** Settings leave one command after the other. */
  private running: TrackedCommand | undefined;
  /** Results that came before the answer to their command. */
  private readonly earlyResults = new Map<string, Json>();
  private readonly settled: string[] = [];
  private isClosed = false;
  private whenSent: (() => void) | undefined;

  constructor(
    private readonly object: CloudObject,
    private readonly services: ControlServices,
  ) {}

  /** Nobody changes anything any more; only what still waits is sent. */
  get isLeaving(): boolean {
    return this.whenSent !== undefined;
  }

  /** What the user has set at a path; undefined when that is the stored value. */
  pendingAt(path: string): Json | undefined {
    if (!this.tracked.length && !this.edits.size && !this.batch) return undefined;
    const mirror = this.services.rules.mirrorOf(this.object.type, path);
    const mirrored = mirror === undefined ? undefined : this.changedAt(mirror);
    return mirrored === undefined ? this.changedAt(path) : mirrored;
  }

  isPending(key: string, prefixMatch: boolean): boolean {
    return this.edits.has(key) || this.isBusy(key, prefixMatch);
  }

  /** Changes of one value add up, and leave together as soon as nothing is in their way. */
  queueEdit(code: number, key: string, valuePath: string, transform: Transform): void {
    const edit = this.edits.get(key) ?? { code, key, valuePath, transforms: [] };
    edit.transforms.push(transform);
    this.edits.set(key, edit);
    this.object.changed();
    this.flush();
  }

  /** Gives the cloud's name of the command; an empty text when there was nothing left to change. */
  async submit(code: number, data: JsonMap, keys: ReadonlySet<string>, payload: JsonMap): Promise<string> {
    const change = { data, keys: new Set(keys), payload: new Map(Object.entries(payload)) };
    if (code !== 0) return this.start(code, change);
    checkTexts(data, this.object.type);
    return this.running || this.batch ? this.wait(change) : this.start(code, change);
  }

  /** Takes over which commands run on the object, whoever has sent them. */
  observeCommands(commands: Json | undefined): void {
    if (!isJsonMap(commands) || this.isAnswerAwaited) return;
    const { log } = this.services;
    for (const [id, value] of Object.entries(commands)) {
      if (this.settled.includes(id) || this.tracked.some((known) => known.id === id)) continue;
      const keys = touchedPaths(this.object.id, value);
      if (!keys.size) continue;
      const type = isJsonMap(value) ? Number(value.type ?? Number.NaN) : Number.NaN;
      const code = Number.isInteger(type) ? type : undefined;
      const command = this.track({ ...log.begin(this.object.id, code, true), id }, { keys, payload: new Map() });
      command.resultTimer = setTimeout(() => this.finish(command), resultLimit(code));
      log.add('commandObserved', command);
    }
  }

  takeResult(id: string, result: Json): void {
    const { log, notify } = this.services;
    const isRepeated = this.settled.includes(id);
    this.settled.push(id);
    if (this.settled.length > keptResults) this.settled.shift();
    const command = this.tracked.find((known) => known.id === id);
    const code = resultCode(result);
    if (!command) {
      if (this.isAnswerAwaited) this.earlyResults.set(id, this.earlyResults.get(id) ?? result);
      else if (!isRepeated)
        log.add('commandUntrackedResult', { ...log.begin(this.object.id, undefined), id }, { code });
      return;
    }
    const hasWorked = isSuccess(command.code, result);
    log.add('commandResult', command, { code }, hasWorked ? 'info' : 'error');
    if (hasWorked) this.keep(command);
    this.finish(command);
    const notice = command.isForeign ? undefined : resultNotice(command.code, id, result);
    if (notice) notify(notice);
  }

  /**
   * A full copy is about to replace members of the object. Where it brings another value, that one counts; where it
   * still has the old one, the change is only not there yet.
   */
  compare(members: JsonMap): void {
    for (const { payload, confirmed } of this.tracked)
      for (const path of payload.keys())
        if (Object.hasOwn(members, path.split('.')[0]!) && !isEqual(valueIn(members, path), this.storedAt(path)))
          confirmed.add(path);
  }

  /** Repeats a reported change within a value that is still on its way, such as a list. */
  rebase(operation: PatchOperation): void {
    const target = patchTargetKeyPath(operation);
    if (target === undefined) return;
    const segments = parsePatchPath(String(operation.jsonpath));
    const isUpdate = (operation.operation ?? 'update') === 'update';
    for (const { payload, confirmed } of this.tracked) {
      for (const [path, value] of payload) {
        const isInside = target.startsWith(`${path}.`) || (!isUpdate && segments.join('.') === path);
        if (isInside && !confirmed.has(path)) {
          const document = { value: deepCopyJson(value) };
          const jsonpath = ['value', ...segments.slice(path.split('.').length)].join('.');
          if (applyPatch(document, { ...operation, jsonpath })) payload.set(path, document.value);
        } else if (isRelated(path, target)) confirmed.add(path);
      }
    }
  }

  /** A system that synchronises takes nothing: what waits for it is dropped, and the user is told. */
  dropIfSyncing(): boolean {
    if (!this.object.isSystemSyncing) return false;
    const { edits, batch } = this;
    const refusal = new SystemUnavailableError();
    if (edits.size) this.services.notify({ title: refusal.message, tone: 'error' });
    edits.clear();
    this.batch = undefined;
    batch?.settle(Promise.reject(refusal));
    this.checkSent();
    return true;
  }

  tellUnsaved(failure: unknown): void {
    const title = commandFailureText(failure);
    if (!this.isClosed) this.services.notify({ title, details: 'Не удалось сохранить изменение', tone: 'error' });
  }

  /** Calls back once all that waits has gone out. */
  leave(whenSent: () => void): void {
    this.whenSent = whenSent;
    this.checkSent();
  }

  /** The object was opened again before all had gone out. */
  stay(): void {
    this.whenSent = undefined;
  }

  /** Ends at once, whatever still waits. */
  close(): void {
    this.isClosed = true;
    this.whenSent = undefined;
    this.edits.clear();
    this.batch?.settle('');
    this.batch = this.running = undefined;
    for (const command of this.tracked.splice(0)) {
      stopTimers(command);
      this.services.log.add('commandDetached', command, {}, 'warning');
    }
  }

  private get isAnswerAwaited(): boolean {
    return this.tracked.some(({ id }) => id === undefined);
  }

  /** The stored value with what is on its way and what waits laid over it. */
  private changedAt(path: string): Json | undefined {
    const sent = this.sentAt(path);
    const transforms = [...this.edits.values()].flatMap((edit) => (edit.valuePath === path ? edit.transforms : []));
    return transforms.length ? applyAll(transforms, sent ?? this.storedAt(path)) : sent;
  }

  private sentAt(path: string): Json | undefined {
    const waiting = this.batch?.payload.get(path);
    return waiting === undefined ? this.runningAt(path) : waiting;
  }

  private runningAt(path: string): Json | undefined {
    return this.tracked
      .findLast(({ payload, confirmed }) => payload.has(path) && !confirmed.has(path))
      ?.payload.get(path);
  }

  private storedAt(path: string): Json {
    return this.object.storedValueAt(path) ?? null;
  }

  private currentAt(path: string): Json {
    return this.runningAt(path) ?? this.storedAt(path);
  }

  private isBusy(key: string, prefixMatch = true): boolean {
    return Boolean(this.batch?.keys.has(key)) || this.tracked.some((command) => covers(command, key, prefixMatch));
  }

  /** New settings wait for each other, but they can't overtake another kind of command. */
  private isHeld(key: string): boolean {
    return this.tracked.some((command) => command.code !== 0 && covers(command, key));
  }

  private flush(): void {
    if (this.isClosed || this.dropIfSyncing()) return;
    const settings = newChange();
    for (const { code, key, valuePath, transforms } of this.edits.values()) {
      if (code === 0 ? this.running || this.isHeld(key) : this.isBusy(key)) continue;
      this.edits.delete(key);
      if (this.object.isPathLocked(valuePath)) {
        this.services.notify({ title: translate('app.lockedByProgram'), tone: 'neutral' });
        this.object.changed();
        continue;
      }
      const before = this.sentAt(valuePath) ?? this.storedAt(valuePath);
      const value = applyAll(transforms, before);
      if (isEqual(value, before)) continue;
      const change = code === 0 ? settings : newChange();
      setJsonAtPath(change.data, key.split('.'), deepCopyJson(value));
      change.keys.add(key);
      change.payload.set(valuePath, value);
      if (code !== 0) this.sendEdits(code, change);
    }
    if (settings.keys.size) this.sendEdits(0, settings);
    this.sendBatch();
    this.checkSent();
  }

  private sendEdits(code: number, { data, keys, payload }: Change): void {
    this.submit(code, data, keys, Object.fromEntries(payload)).catch((failure) => this.tellUnsaved(failure));
  }

  private wait({ data, keys, payload }: Change): Promise<string> {
    const { log } = this.services;
    const batch = (this.batch ??= newBatch(log.begin(this.object.id, 0)));
    merge(batch.data, data);
    const [onlyPath] = payload.keys();
    for (const key of keys) {
      batch.keys.add(key);
      if (payload.has(key)) batch.pathOfKey.set(key, key);
      else if (keys.size === 1 && payload.size === 1) batch.pathOfKey.set(key, onlyPath!);
    }
    for (const [path, value] of payload) batch.payload.set(path, value);
    log.add('commandQueued', batch.log);
    this.object.changed();
    return batch.sent;
  }

  private sendBatch(): void {
    const { batch } = this;
    if (!batch || this.running) return;
    this.batch = undefined;
    for (const [key, path] of batch.pathOfKey) {
      if (!isEqual(batch.payload.get(path), this.currentAt(path))) continue;
      removeLeaf(batch.data, key.split('.'));
      batch.keys.delete(key);
      batch.payload.delete(path);
    }
    if (Object.keys(batch.data).length) return batch.settle(this.start(0, batch, batch.log));
    this.services.log.add('commandUnchanged', batch.log);
    batch.settle('');
    this.object.changed();
  }

  private async start(code: number, change: Change, logged?: LoggedCommand): Promise<string> {
    const { object } = this;
    const { log, send } = this.services;
    object.requireSystemAvailable();
    const isTaken = code === 0 ? this.isHeld : this.isBusy;
    if ([...change.keys].some((key) => isTaken.call(this, key))) throw new StateFailure('Object control is busy');

    const command = this.track(logged ?? log.begin(object.id, code), change);
    log.add('commandStarted', command);
    if (code === 0) {
      this.running = command;
      command.releaseTimer = setTimeout(() => this.release(command), settingsPause);
    }
    command.resultTimer = setTimeout(() => this.giveUp(command, 'http', acceptLimit), acceptLimit);
    object.changed();
    try {
      const answer = await send(object.id, code, change.data, typeCode(object.type).kind, command.operationId);
      return this.accept(command, answer.command_id);
    } catch (failure) {
      const cause = failure instanceof Error ? failure.name : typeof failure;
      log.add('commandSendFailed', command, { cause }, 'error');
      if (this.finish(command)) throw failure;
      return '';
    }
  }

  private accept(command: TrackedCommand, id: Json | undefined): string {
    if (!this.tracked.includes(command)) return '';
    if (typeof id !== 'string' || !id) throw new FormatFailure('Ответ сервера не содержит корректный command_id');
    command.id = id;
    this.services.log.add('commandAccepted', command);
    clearTimeout(command.resultTimer);
    const limit = resultLimit(command.code);
    command.resultTimer = setTimeout(() => this.giveUp(command, 'result', limit), limit);
    const result = this.earlyResults.get(id);
    if (result !== undefined) this.takeResult(id, result);
    this.checkSent();
    return id;
  }

  private track(logged: LoggedCommand, { keys, payload }: Pick<TrackedCommand, 'keys' | 'payload'>): TrackedCommand {
    const command = { ...logged, keys, payload, confirmed: new Set<string>() };
    this.tracked.push(command);
    return command;
  }

  /** The values of a successful command are the stored ones from now on, unless the cloud has reported others. */
  private keep(command: TrackedCommand): void {
    const older = this.tracked.slice(0, this.tracked.indexOf(command));
    for (const [path, value] of command.payload) {
      if (command.confirmed.has(path)) continue;
      for (const { payload, confirmed } of older)
        for (const own of payload.keys()) if (isRelated(own, path)) confirmed.add(own);
      setJsonAtPath(this.object.ownJson, path.split('.'), deepCopyJson(value));
    }
  }

  private finish(command: TrackedCommand): boolean {
    const place = this.tracked.indexOf(command);
    if (place < 0) return false;
    this.tracked.splice(place, 1);
    stopTimers(command);
    if (this.running === command) this.running = undefined;
    if (!this.isAnswerAwaited) this.earlyResults.clear();
    this.object.changed();
    queueMicrotask(() => this.flush());
    return true;
  }

  /** The next settings don't wait for ever. */
  private release(command: TrackedCommand): void {
    if (this.running === command) this.running = undefined;
    this.flush();
  }

  private giveUp(command: TrackedCommand, stage: 'http' | 'result', limit: number): void {
    this.services.log.add('commandTimeout', command, { stage }, 'error');
    this.finish(command);
    const missed = stage === 'http' ? 'ответ на отправку команды' : 'результат команды';
    this.services.notify({
      title: `Не получен ${missed} за ${limit / 1000} с`,
      details: `command_id: ${command.id ?? '(id ещё не пришёл)'}`,
      tone: 'error',
    });
  }

  private checkSent(): void {
    const isWaiting = this.edits.size > 0 || this.batch || this.isAnswerAwaited;
    if (!isWaiting) this.whenSent?.();
  }
}

function covers({ keys, isForeign }: TrackedCommand, path: string, prefixMatch = true): boolean {
  if (keys.has(path)) return true;
  const isNear = (key: string) => path.startsWith(`${key}.`) || (prefixMatch && key.startsWith(`${path}.`));
  return isForeign && [...keys].some(isNear);
}

/** One path lies at, above or below the other. */
function isRelated(one: string, other: string): boolean {
  return one === other || one.startsWith(`${other}.`) || other.startsWith(`${one}.`);
}

function applyAll(transforms: readonly Transform[], value: Json): Json {
  return transforms.reduce((current, transform) => transform(current), value);
}

function newChange(): Change {
  return { data: {}, keys: new Set(), payload: new Map() };
}

function newBatch(log: LoggedCommand): SettingsBatch {
  let settle!: SettingsBatch['settle'];
  const sent = new Promise<string>((resolve) => (settle = resolve));
  return { ...newChange(), log, pathOfKey: new Map(), sent, settle };
}

function merge(into: JsonMap, from: JsonMap): void {
  for (const [key, value] of Object.entries(from)) {
    const known = Object.hasOwn(into, key) ? into[key] : undefined;
    if (isJsonMap(known) && isJsonMap(value)) merge(known, value);
    else putMember(into, key, deepCopyJson(value));
  }
}

/** Takes a value out, and the maps that are empty without it. */
function removeLeaf(map: JsonMap, [key, ...rest]: string[]): void {
  const inner = map[key!];
  if (rest.length && isJsonMap(inner)) removeLeaf(inner, rest);
  if (!rest.length || (isJsonMap(inner) && !Object.keys(inner).length)) delete map[key!];
}

function stopTimers({ resultTimer, releaseTimer }: TrackedCommand): void {
  clearTimeout(resultTimer);
  clearTimeout(releaseTimer);
}
