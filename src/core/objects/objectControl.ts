import { compareStructural as isEqual, reaction, runInAction } from 'mobx';
import { failureCode, failureName, notFound, StateFailure } from '../api/errors';
import type { Foreground } from '../api/foreground';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { applyPatch, type PatchOperation, touchedPaths } from '../json/patches';
import { mapsAt, readJsonPath, valueIn } from '../json/read';
import { deepCopyJson, setJsonAtPath } from '../json/write';
import { BackgroundFailure, NoAnswer } from '../loading';
import { typeCode } from '../model/typeCode';
import type { Notice } from '../notices';
import { translate } from '../texts/translate';
import { StaleAnswer } from '../turns';
import type { CloudObject } from './cloudObject';
import type { CommandLog, LoggedCommand } from './commandLog';
import { commandFailureText, isSuccess, resultCode, resultNotice, SystemUnavailableError } from './commandResults';
import { type Change, codeKey, CommandsUnderway, type TrackedCommand } from './commandsUnderway';
import { checkTexts, resultLimit } from './settingRules';
import { SettingsBatch } from './settingsBatch';
import type { TypeRules } from './storedObject';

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
  foreground: Foreground;
}

type Transform = (value: Json) => Json;

/** The changes of one value that haven't been sent. */
interface QueuedEdit {
  readonly code: number;
  readonly key: string;
  readonly valuePath: string;
  readonly transforms: Transform[];
}

const acceptLimit = 60_000;
const settingsPause = 30_000;
const lateResult = 3_000;
/** So long after an absence a copy is waited for. */
const lateNews = 3_000;
/** How many times more it is waited for a copy that shows what has come of a command. */
const lateCopies = 2;
/**
 * After another phone's change its values may still be on their way, and its next change not yet be known. Two phones
 * that have waited for each other mustn't go on at the same moment.
 */
const othersTurn = () => 1_000 + 2_000 * Math.random();
const keptResults = 50;

/**
 * What the user has set on one open object and the controller has not confirmed. On its way it is
 *
 * 1. in `edits` (a single value, by `queueEdit`) or in `batch` (settings that belong together, by `submit`), while
 *    another command has to end first;
 * 2. in `underway` once it has left (`start`), without a name until the answer brings one (`accept`);
 * 3. over, by the cloud's word (`takeResult`) or after too long a silence (`giveUp`). If the word was missed, the values
 *    must tell what has come of it (`detach`).
 *
 * The word may come before the name: `earlyResults` and `unsorted` keep it until then.
 */
export class ObjectControl {
  readonly underway = new CommandsUnderway();
  private readonly edits = new Map<string, QueuedEdit>();
  private batch: SettingsBatch | undefined;
  /** Settings leave one command after the other. */
  private running: TrackedCommand | undefined;
  /** Results that came before the answer to their command. */
  private readonly earlyResults = new Map<string, Json>();
  /** What runs, as told while an own command had no name yet: it may be that one. */
  private unsorted: JsonMap = {};
  private readonly settled: string[] = [];
  /** The keys whose last change came to nothing. */
  private readonly failed = new Set<string>();
  private isClosed = false;
  /** The wait for a copy from after an absence: others may have changed the object meanwhile. */
  news: Promise<void> | undefined;
  private stopWaiting: (() => void) | undefined;
  private readonly stopWatching: () => void;
  private whenDone: (() => void) | undefined;
  private hearsResults = false;

  constructor(
    private readonly object: CloudObject,
    private readonly services: ControlServices,
  ) {
    const { foreground } = services;
    const waitForNews = () => {
      const stops = [foreground.limit(lateNews, () => this.noteNews()), foreground.beforePause(() => this.noteNews())];
      this.news = new Promise((resolve) => (this.stopWaiting = () => [...stops, resolve].forEach((stop) => stop())));
    };
    this.stopWatching = reaction(
      () => foreground.isActive,
      (isActive) => isActive || waitForNews(),
    );
  }

  /** Nobody changes anything any more; only what still waits is sent. */
  get isLeaving(): boolean {
    return this.whenDone !== undefined;
  }

  /** What the user has set at a path; undefined when that is the stored value. */
  pendingAt(path: string): Json | undefined {
    if (this.underway.isEmpty && !this.edits.size && !this.batch) return undefined;
    const mirror = this.services.rules.mirrorOf(this.object.type, path);
    const mirrored = mirror === undefined ? undefined : this.changedAt(mirror);
    return mirrored === undefined ? this.changedAt(path) : mirrored;
  }

  isPending(key: string, prefixMatch: boolean): boolean {
    return this.edits.has(key) || this.isBusy(key, prefixMatch);
  }

  hasFailed(key: string): boolean {
    return this.failed.has(key);
  }

  /** Changes of one value add up, and leave together as soon as nothing is in their way. */
  queueEdit(code: number, key: string, valuePath: string, transform: Transform): void {
    const edit = this.edits.get(key) ?? { code, key, valuePath, transforms: [] };
    edit.transforms.push(transform);
    this.edits.set(key, edit);
    this.failed.delete(key);
    this.flush();
  }

  /** Gives the cloud's name of the command; an empty text when there was nothing left to change. */
  async submit(code: number, change: Change): Promise<string> {
    for (const key of change.keys) this.failed.delete(key);
    if (code !== 0) return this.start(code, change);
    checkTexts(change.data, this.object.type);
    return this.running || this.batch ? this.wait(change) : this.start(code, change);
  }

  /** The cloud lists all that runs. What it leaves out has ended unseen, though its result may still come. */
  observeAll(commands: Json | undefined): void {
    for (const command of this.underway.missingIn(isJsonMap(commands) ? commands : {})) {
      command.stopLooking?.();
      command.stopLooking = this.services.foreground.limit(lateResult, () => this.detach(command));
    }
    this.unsorted = {};
    this.observeCommands(commands);
  }

  /** What the object holds is the newest that can be known. */
  noteNews(): void {
    if (!this.stopWaiting) return;
    this.stopWaiting();
    this.news = this.stopWaiting = undefined;
    this.flush();
  }

  /** Takes over which commands run on the object, whoever has sent them. */
  observeCommands(commands: Json | undefined): void {
    const { log, foreground, rules } = this.services;
    if (!isJsonMap(commands)) return;
    for (const id of Object.keys(commands)) this.underway.find(id)?.stopLooking?.();
    if (this.underway.isAnswerAwaited) {
      // What comes later may tell only how far a command is.
      this.unsorted = { ...commands, ...this.unsorted };
      return;
    }
    for (const [id, value] of Object.entries(commands)) {
      if (this.settled.includes(id) || this.underway.find(id)) continue;
      const { id: ownId, type } = this.object;
      const keys = touchedPaths(ownId, value);
      const code = readJsonPath(['type'], value, 'integer');
      // What changes no value, such as an update, is known by its code.
      if (code !== undefined && readJsonPath(['object_id'], value, 'integer') === ownId)
        for (const key of [codeKey(code), ...rules.serviceKeys(type, code)]) keys.add(key);
      if (!keys.size) continue;
      for (const key of keys) this.failed.delete(key);
      const command = this.underway.add({ ...log.begin(this.object.id, code, true), id }, { keys, payload: new Map() });
      const release = () => {
        // Whatever waits for it goes out with what it will bring, else that would be undone.
        const isOwn = (operation: JsonMap) => touchedPaths(ownId, [operation]).size > 0;
        this.release(command, this.settled.includes(id) ? [] : mapsAt(['data'], value).filter(isOwn));
      };
      command.releaseTimer = setTimeout(release, settingsPause + othersTurn());
      const stops = [foreground.limit(resultLimit(code), () => this.finish(command)), foreground.beforePause(release)];
      command.stopWaiting = () => stops.forEach((stop) => stop());
      log.add('commandObserved', command);
    }
  }

  takeResult(id: string, result: Json): void {
    const { log, notify } = this.services;
    const isRepeated = this.settled.includes(id);
    this.settled.push(id);
    if (this.settled.length > keptResults) this.settled.shift();
    const command = this.underway.find(id);
    const code = resultCode(result);
    if (!command) {
      if (this.underway.isAnswerAwaited) this.earlyResults.set(id, this.earlyResults.get(id) ?? result);
      else if (!isRepeated)
        log.add('commandUntrackedResult', { ...log.begin(this.object.id, undefined), id }, { code });
      return;
    }
    const hasWorked = isSuccess(command.code, result);
    log.add('commandResult', command, { code }, hasWorked ? 'info' : 'error');
    for (const [path, value] of hasWorked ? this.underway.bring(command) : [])
      setJsonAtPath(this.object.ownJson, path.split('.'), deepCopyJson(value));
    const finish = () => this.finish(command, !hasWorked);
    // Of two phones that send as soon as one has ended, each would undo what the other has changed.
    if (this.isAwaited(command)) command.stopLooking = this.services.foreground.limit(othersTurn(), finish);
    else finish();
    const notice = command.isForeign ? undefined : resultNotice(command.code, id, result);
    if (notice) notify(notice);
  }

  /** A system that synchronises takes nothing: what waits for it is dropped, and the user is told. */
  dropIfSyncing(): boolean {
    if (!this.object.isSystemSyncing) return false;
    const { edits, batch } = this;
    const refusal = new SystemUnavailableError();
    for (const key of [...edits.keys(), ...(batch?.keys ?? [])]) this.failed.add(key);
    if (edits.size) this.services.notify({ title: refusal.message, tone: 'error' });
    edits.clear();
    this.batch = undefined;
    batch?.settle(Promise.reject(refusal));
    this.checkDone();
    return true;
  }

  /** Also when the page has been left meanwhile. */
  tellUnsaved(failure: unknown): void {
    if (failure instanceof StaleAnswer) return;
    const title = commandFailureText(failure);
    this.services.notify({ title, details: translate('Не удалось сохранить изменение'), tone: 'error' });
  }

  /**
   * Calls back once nothing is left to do: all that waits has gone out, and where results can be heard, the user has
   * been told of every refusal.
   */
  leave(whenDone: () => void, hearsResults: boolean): void {
    this.whenDone = whenDone;
    this.hearsResults = hearsResults;
    this.checkDone();
  }

  /** The object was opened again before all had gone out. */
  stay(): void {
    this.whenDone = undefined;
  }

  /** Ends at once, whatever still waits. */
  close(): void {
    this.isClosed = true;
    this.stopWatching();
    this.stopWaiting?.();
    this.whenDone = undefined;
    this.edits.clear();
    this.batch?.settle('');
    this.batch = this.running = undefined;
    for (const command of this.underway.removeAll()) this.services.log.add('commandDetached', command, {}, 'warning');
  }

  /** The stored value with all that the user has changed laid over it. */
  private changedAt(path: string): Json | undefined {
    const sent = this.sentAt(path);
    const transforms = [...this.edits.values()].flatMap((edit) => (edit.valuePath === path ? edit.transforms : []));
    return transforms.length ? applyAll(transforms, this.orStored(sent, path)) : sent;
  }

  private sentAt(path: string): Json | undefined {
    const waiting = this.batch?.payload.get(path);
    return waiting === undefined ? this.underway.valueAt(path) : waiting;
  }

  /** A null on its way is a value too. */
  private orStored(value: Json | undefined, path: string): Json {
    return value === undefined ? (this.object.storedValueAt(path) ?? null) : value;
  }

  private isBusy(key: string, prefixMatch = true): boolean {
    return Boolean(this.batch?.keys.has(key)) || this.underway.change(key, prefixMatch);
  }

  /** Settings wait for each other, but another kind of command must end before what it changes is set. */
  private isTaken(code: number, key: string): boolean {
    return code === 0 ? this.underway.change(key, true, (command) => command.code !== 0) : this.isBusy(key);
  }

  /** Something that goes out whole waits for this command of another phone. */
  private isAwaited(command: TrackedCommand): boolean {
    return (
      isOthers(command) &&
      [...this.edits.values()].some(
        ({ key, valuePath }) =>
          !isSingle(this.object.storedValueAt(valuePath)) && this.underway.change(key, true, (one) => one === command),
      )
    );
  }

  /** @param expected what others are about to change */
  private flush(expected: readonly PatchOperation[] = []): void {
    const { foreground } = this.services;
    if (!foreground.isActive) return void foreground.whenActive().then(() => this.flush());
    runInAction(() => {
      if (!this.isClosed && !this.dropIfSyncing()) this.sendWaiting(expected);
    });
  }

  private sendWaiting(expected: readonly PatchOperation[]): void {
    if (this.edits.size) this.object.changed();
    const settings = newChange();
    for (const { code, key, valuePath, transforms } of this.edits.values()) {
      if ((code === 0 && this.running) || this.isTaken(code, key)) continue;
      // What is more than one value, such as a week, goes out whole, with what others have made of it.
      const awaitsNews = this.stopWaiting || this.underway.change(key, true, isOthers);
      if (awaitsNews && !isSingle(this.object.storedValueAt(valuePath))) continue;
      this.edits.delete(key);
      if (this.object.isPathLocked(valuePath)) {
        this.failed.add(key);
        this.services.notify({ title: translate('app.lockedByProgram'), tone: 'neutral' });
        continue;
      }
      const before = patched(this.orStored(this.sentAt(valuePath), valuePath), valuePath, expected);
      const value = applyAll(transforms, before);
      if (isEqual(value, before)) continue;
      const change = code === 0 ? settings : newChange();
      setJsonAtPath(change.data, key.split('.'), deepCopyJson(value));
      change.keys.add(key);
      change.payload.set(valuePath, value);
      if (code !== 0) this.submit(code, change).catch((failure) => this.tellUnsaved(failure));
    }
    if (settings.keys.size) this.submit(0, settings).catch((failure) => this.tellUnsaved(failure));
    this.sendBatch();
    this.checkDone();
  }

  private wait(change: Change): Promise<string> {
    const { log } = this.services;
    const batch = (this.batch ??= new SettingsBatch(log.begin(this.object.id, 0)));
    batch.add(change);
    log.add('commandQueued', batch.log);
    this.object.changed();
    return batch.sent;
  }

  private sendBatch(): void {
    const { batch } = this;
    if (!batch || this.running) return;
    this.batch = undefined;
    batch.dropUnchanged((path) => this.orStored(this.underway.valueAt(path), path));
    if (Object.keys(batch.data).length) return batch.settle(this.start(0, batch, batch.log));
    this.services.log.add('commandUnchanged', batch.log);
    batch.settle('');
    this.object.changed();
  }

  private async start(code: number, change: Change, logged?: LoggedCommand): Promise<string> {
    const { object } = this;
    const { log, send, foreground } = this.services;
    object.requireSystemAvailable();
    if ([...change.keys].some((key) => this.isTaken(code, key)))
      throw new StateFailure(translate('Object control is busy'));

    const command = this.underway.add(logged ?? log.begin(object.id, code), change);
    log.add('commandStarted', command);
    if (code === 0) {
      this.running = command;
      command.releaseTimer = setTimeout(() => this.release(command), settingsPause);
    }
    command.stopWaiting = foreground.limit(acceptLimit, () => this.giveUp(command, 'http', acceptLimit));
    object.changed();
    try {
      const answer = await send(object.id, code, change.data, typeCode(object.type).kind, command.operationId);
      return this.accept(command, answer.command_id);
    } catch (failure) {
      log.add('commandSendFailed', command, { cause: failureName(failure) }, 'error');
      if (failureCode(failure) === notFound) object.noteGone();
      if (!this.underway.has(command)) return '';
      if (command.payload.size && mayHaveArrived(failure)) return this.lookFor(command);
      this.finish(command, true);
      throw failure;
    }
  }

  private accept(command: TrackedCommand, id: Json | undefined): string {
    if (!this.underway.has(command)) return '';
    if (typeof id !== 'string' || !id) throw new Error(translate('Ответ сервера не содержит корректный command_id'));
    command.id = id;
    this.sortOut();
    const { log, foreground } = this.services;
    log.add('commandAccepted', command);
    command.stopWaiting?.();
    const limit = resultLimit(command.code);
    command.stopWaiting = foreground.limit(limit, () => this.giveUp(command, 'result', limit));
    const result = this.earlyResults.get(id);
    if (result !== undefined) this.takeResult(id, result);
    this.object.changed();
    this.checkDone();
    return id;
  }

  private finish(command: TrackedCommand, hasFailed = false): boolean {
    if (!this.underway.remove(command)) return false;
    if (hasFailed) for (const key of command.keys) this.failed.add(key);
    if (this.running === command) this.running = undefined;
    if (!this.underway.isAnswerAwaited) this.earlyResults.clear();
    this.sortOut();
    this.object.changed();
    queueMicrotask(() => this.flush());
    return true;
  }

  /** All names are known: what else runs was sent by others, or its answer was lost. */
  private sortOut(): void {
    if (this.underway.isAnswerAwaited) return;
    const { unsorted } = this;
    this.unsorted = {};
    this.observeCommands(unsorted);
  }

  /** The answer was missed. Without its name no list of what runs has the command. */
  private lookFor(command: TrackedCommand): string {
    command.isAnswerLost = true;
    this.sortOut();
    command.stopWaiting?.();
    command.stopLooking = this.services.foreground.limit(lateResult, () => this.detach(command));
    return '';
  }

  /** The result was missed, so the values must tell: a refused change has left all as it was. */
  private detach(command: TrackedCommand, copies = lateCopies): void {
    const { keys, payload, reported, unchanged, isAnswerLost } = command;
    // Without its name it is listed like another client's; until that ends, no copy can tell.
    const isForeign = (other: TrackedCommand) => other.isForeign;
    const isRunning = isAnswerLost && [...keys].some((key) => this.underway.change(key, true, isForeign));
    if (isRunning) unchanged.clear();
    const isSeen = reported.size > 0 || [...payload.keys()].every((path) => unchanged.has(path));
    if (!isSeen && (isRunning || copies)) {
      const left = isRunning ? copies : copies - 1;
      command.stopLooking = this.services.foreground.limit(lateResult, () => this.detach(command, left));
      return;
    }
    const isSaved = ([path, value]: [string, Json]) => isEqual(this.object.storedValueAt(path), value);
    const isRefused = (isSeen || isAnswerLost) && !reported.size && ![...payload].every(isSaved);
    this.services.log.add('commandDetached', command, {}, 'warning');
    this.finish(command, isRefused);
    if (isRefused) this.services.notify({ title: translate('Не удалось сохранить изменение'), tone: 'error' });
  }

  /** The next settings don't wait for ever. */
  private release(command: TrackedCommand, expected?: readonly PatchOperation[]): void {
    clearTimeout(command.releaseTimer);
    command.releaseTimer = undefined;
    if (this.running === command) this.running = undefined;
    this.flush(expected);
  }

  private giveUp(command: TrackedCommand, stage: 'http' | 'result', limit: number): void {
    this.services.log.add('commandTimeout', command, { stage }, 'error');
    this.finish(command, true);
    this.services.notify({
      title: translate(
        stage === 'http' ? 'Не получен ответ на отправку команды за {} с' : 'Не получен результат команды за {} с',
        limit / 1000,
      ),
      details: `command_id: ${command.id ?? translate('(id ещё не пришёл)')}`,
      tone: 'error',
    });
  }

  private checkDone(): void {
    const isWaiting = this.hearsResults ? this.underway.hasOwn : this.underway.isAnswerAwaited;
    if (!this.edits.size && !this.batch && !isWaiting) this.whenDone?.();
  }
}

/** Another phone's, unless it has been waited for long enough. */
const isOthers = ({ isForeign, releaseTimer }: TrackedCommand) => isForeign && releaseTimer !== undefined;

const isSingle = (value: Json | undefined) => typeof value === 'number' || typeof value === 'boolean';

/** An absence has broken off the request on its way. */
const mayHaveArrived = (failure: unknown) =>
  failure instanceof NoAnswer && !(failure instanceof BackgroundFailure) && failure.whenActive !== undefined;

function applyAll(transforms: readonly Transform[], value: Json): Json {
  return transforms.reduce((current, transform) => transform(current), value);
}

/** The value at this path of an object after these changes. */
function patched(value: Json, path: string, operations: readonly PatchOperation[]): Json {
  if (!operations.length) return value;
  const document: JsonMap = {};
  setJsonAtPath(document, path.split('.'), deepCopyJson(value));
  for (const operation of operations) applyPatch(document, operation);
  return valueIn(document, path) ?? value;
}

function newChange() {
  return { data: {} as JsonMap, keys: new Set<string>(), payload: new Map<string, Json>() };
}
