import { makeAutoObservable, observable } from 'mobx';
import type { JsonMap, ReadonlyJsonMap } from '../../json/json';
import type { PatchOperation } from '../../json/patches';
import { deepCopyJson } from '../../json/write';
import { typeCode } from '../../model/typeCode';
import { reportedChanges } from './reportedChanges';

/** A sample object that is open on a page. */
export interface SampleTarget {
  readonly json: ReadonlyJsonMap;
  /** Handles an event of the object's stream. Returns false once the object is closed. */
  receive(type: 'update' | 'delete', body: JsonMap): boolean;
}

/** A command and the progress of its simulation. */
export interface LocalCommand {
  readonly id: string;
  readonly objectId: number;
  readonly command: number;
  readonly payload: JsonMap;
  readonly updates: readonly PatchOperation[];
  answer: 'waiting' | 'given' | 'failed';
  /** 0: carried out, 1: refused. */
  outcome?: 0 | 1;
  hasReported: boolean;
  hasTimedOut: boolean;
  isReset: boolean;
}

interface Settling {
  resolve(answer: JsonMap): void;
  reject(error: Error): void;
  timer: ReturnType<typeof setTimeout>;
}

const timeout = 30_000;
const reportDelay = 1000;
const keptCommands = 200;

/** Simulates the cloud for the commands of sample objects, automatically or step by step. */
export class LocalCommands {
  /** The open objects by id. Filled by the page. */
  readonly objects = new Map<number, SampleTarget>();
  readonly commands: LocalCommand[] = [];
  isAutomatic: boolean;
  private count = 0;
  private isClosed = false;
  private readonly settling = new Map<string, Settling>();
  private readonly timers = new Set<ReturnType<typeof setTimeout>>();

  constructor({ automatic }: { automatic: boolean }) {
    this.isAutomatic = automatic;
    makeAutoObservable<this, 'settling' | 'timers'>(this, {
      objects: false,
      settling: false,
      timers: false,
      send: false,
    });
  }

  /** Sends a command. Has the signature that open objects require. */
  readonly send = async (objectId: number, command: number, payload: JsonMap, kind: number): Promise<JsonMap> => {
    if (this.isClosed) throw new Error('Catalog transport is disposed');
    const object = this.objects.get(objectId);
    if (!object || typeCode(Number(object.json.type)).kind !== kind) throw new Error('Object is outside this catalog');
    const sent = this.record(object.json, objectId, command, payload);
    const answer = new Promise<JsonMap>((resolve, reject) => {
      const timer = setTimeout(() => this.giveUp(sent), timeout);
      this.settling.set(sent.id, { resolve, reject, timer });
    });
    if (this.isAutomatic) this.playLater(sent);
    return answer;
  };

  private record(json: ReadonlyJsonMap, objectId: number, command: number, payload: JsonMap): LocalCommand {
    const sent: LocalCommand = observable.object(
      {
        id: `catalog-${++this.count}`,
        objectId,
        command,
        payload: deepCopyJson(payload),
        updates: reportedChanges(json as JsonMap, command, payload),
        answer: 'waiting',
        outcome: undefined,
        hasReported: false,
        hasTimedOut: false,
        isReset: false,
      },
      {},
      { deep: false },
    );
    this.commands.push(sent);
    if (this.commands.length > keptCommands) {
      const oldest = this.commands.findIndex((known) => this.isSettled(known));
      if (oldest >= 0) this.commands.splice(oldest, 1);
    }
    return sent;
  }

  private playLater(sent: LocalCommand): void {
    this.answer(sent);
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      this.report(sent);
      this.finish(sent);
    }, reportDelay);
    this.timers.add(timer);
  }

  /** Whether the simulation of a command has ended. */
  isSettled({ answer, isReset, hasTimedOut, outcome, hasReported }: LocalCommand): boolean {
    return (
      isReset ||
      hasTimedOut ||
      answer === 'failed' ||
      (answer === 'given' && (outcome === 1 || (outcome === 0 && hasReported)))
    );
  }

  /** The cloud accepts the command, or the request fails. */
  answer(sent: LocalCommand, isFailure = false): void {
    const settling = this.settling.get(sent.id);
    if (!settling || sent.answer !== 'waiting' || sent.isReset || sent.hasTimedOut) return;
    sent.answer = isFailure ? 'failed' : 'given';
    if (isFailure) settling.reject(new Error('Локальная ошибка POST'));
    else settling.resolve({ command_id: sent.id });
    this.stopWaiting(sent);
  }

  /** The device carries out the command, or refuses it. */
  finish(sent: LocalCommand, isRefusal = false): void {
    if (sent.isReset || sent.answer === 'failed' || sent.outcome !== undefined) return;
    const code = isRefusal ? 1 : 0;
    const result: JsonMap = isRefusal ? { code, payload: 'Локальный отказ: устройство не отвечает' } : { code };
    if (!this.objects.get(sent.objectId)?.receive('delete', { commands: { [sent.id]: result } })) return;
    sent.outcome = code;
    this.stopWaiting(sent);
  }

  /** The device reports its new values. */
  report(sent: LocalCommand): void {
    if (sent.isReset || sent.answer === 'failed' || sent.hasReported || sent.outcome === 1) return;
    const updates = sent.updates.map((update) => ({ ...update }) as JsonMap);
    if (!this.objects.get(sent.objectId)?.receive('update', { updates })) return;
    sent.hasReported = true;
    this.stopWaiting(sent);
  }

  /** Cancels the commands of an object whose data is replaced. */
  reset(objectId: number): void {
    for (const sent of this.commands) {
      if (sent.objectId !== objectId) continue;
      sent.isReset = true;
      this.settling.get(sent.id)?.resolve({});
      this.stopWaiting(sent);
    }
  }

  private giveUp(sent: LocalCommand): void {
    sent.hasTimedOut = true;
    this.settling.get(sent.id)?.resolve({});
    this.settling.delete(sent.id);
  }

  private stopWaiting(sent: LocalCommand): void {
    if (!this.isSettled(sent)) return;
    clearTimeout(this.settling.get(sent.id)?.timer);
    this.settling.delete(sent.id);
  }

  close(): void {
    this.isClosed = true;
    this.timers.forEach(clearTimeout);
    for (const { resolve, timer } of this.settling.values()) {
      clearTimeout(timer);
      resolve({});
    }
    this.settling.clear();
  }
}
