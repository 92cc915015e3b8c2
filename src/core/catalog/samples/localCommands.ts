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
  /** The cloud's answer. A command is `dropped` when its object's data is replaced. */
  answer: 'waiting' | 'given' | 'failed' | 'timedOut' | 'dropped';
  /** 0: carried out, 1: refused. */
  outcome?: 0 | 1;
  hasReported: boolean;
}

/** The request of a command. Its time limit also covers what the device reports after the answer. */
interface OpenRequest {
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
  private readonly requests = new Map<string, OpenRequest>();
  private readonly timers = new Set<ReturnType<typeof setTimeout>>();

  constructor({ automatic }: { automatic: boolean }) {
    this.isAutomatic = automatic;
    makeAutoObservable<this, 'requests' | 'timers'>(this, {
      objects: false,
      requests: false,
      timers: false,
      send: false,
    });
  }

  /** Sends a command. Has the signature that open objects require. */
  readonly send = async (objectId: number, command: number, payload: JsonMap, kind: number): Promise<JsonMap> => {
    if (this.isClosed) throw new Error('Catalog transport is disposed');
    const object = this.objects.get(objectId);
    if (!object || typeCode(Number(object.json.type)).kind !== kind) throw new Error('Object is outside this catalog');
    const localCommand = this.record(object.json, objectId, command, payload);
    const answer = new Promise<JsonMap>((resolve, reject) => {
      const timer = setTimeout(() => this.giveUp(localCommand), timeout);
      this.requests.set(localCommand.id, { resolve, reject, timer });
    });
    if (this.isAutomatic) this.playLater(localCommand);
    return answer;
  };

  private record(json: ReadonlyJsonMap, objectId: number, command: number, payload: JsonMap): LocalCommand {
    const localCommand: LocalCommand = observable.object(
      {
        id: `catalog-${++this.count}`,
        objectId,
        command,
        payload: deepCopyJson(payload),
        updates: reportedChanges(json as JsonMap, command, payload),
        answer: 'waiting',
        outcome: undefined,
        hasReported: false,
      },
      {},
      { deep: false },
    );
    this.commands.push(localCommand);
    if (this.commands.length > keptCommands) {
      const oldest = this.commands.findIndex((known) => this.isSettled(known));
      if (oldest >= 0) this.commands.splice(oldest, 1);
    }
    return localCommand;
  }

  private playLater(localCommand: LocalCommand): void {
    this.answer(localCommand);
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      this.report(localCommand);
      this.finish(localCommand);
    }, reportDelay);
    this.timers.add(timer);
  }

  /** Whether the simulation of a command has ended. */
  isSettled({ answer, outcome, hasReported }: LocalCommand): boolean {
    if (answer === 'given') return outcome === 1 || (outcome === 0 && hasReported);
    return answer !== 'waiting';
  }

  /** The cloud accepts the command, or the request fails. */
  answer(localCommand: LocalCommand, isFailure = false): void {
    const request = this.requests.get(localCommand.id);
    if (!request || localCommand.answer !== 'waiting') return;
    localCommand.answer = isFailure ? 'failed' : 'given';
    if (isFailure) request.reject(new Error('Локальная ошибка POST'));
    else request.resolve({ command_id: localCommand.id });
    this.closeIfSettled(localCommand);
  }

  /** The device carries out the command, or refuses it. */
  finish(localCommand: LocalCommand, isRefusal = false): void {
    if (!canArrive(localCommand) || localCommand.outcome !== undefined) return;
    const code = isRefusal ? 1 : 0;
    const result: JsonMap = isRefusal ? { code, payload: 'Локальный отказ: устройство не отвечает' } : { code };
    if (!this.objects.get(localCommand.objectId)?.receive('delete', { commands: { [localCommand.id]: result } }))
      return;
    localCommand.outcome = code;
    this.closeIfSettled(localCommand);
  }

  /** The device reports its new values. */
  report(localCommand: LocalCommand): void {
    if (!canArrive(localCommand) || localCommand.outcome === 1 || localCommand.hasReported) return;
    const updates = localCommand.updates.map((update) => ({ ...update }) as JsonMap);
    if (!this.objects.get(localCommand.objectId)?.receive('update', { updates })) return;
    localCommand.hasReported = true;
    this.closeIfSettled(localCommand);
  }

  /** Drops the commands of an object whose data is replaced. */
  reset(objectId: number): void {
    for (const localCommand of this.commands) {
      if (localCommand.objectId !== objectId) continue;
      localCommand.answer = 'dropped';
      this.requests.get(localCommand.id)?.resolve({});
      this.closeIfSettled(localCommand);
    }
  }

  private giveUp(localCommand: LocalCommand): void {
    localCommand.answer = 'timedOut';
    this.requests.get(localCommand.id)?.resolve({});
    this.requests.delete(localCommand.id);
  }

  private closeIfSettled(localCommand: LocalCommand): void {
    if (!this.isSettled(localCommand)) return;
    clearTimeout(this.requests.get(localCommand.id)?.timer);
    this.requests.delete(localCommand.id);
  }

  close(): void {
    this.isClosed = true;
    this.timers.forEach(clearTimeout);
    for (const { resolve, timer } of this.requests.values()) {
      clearTimeout(timer);
      resolve({});
    }
    this.requests.clear();
  }
}

/** Whether the device can get the command, even if the answer comes too late. */
const canArrive = ({ answer }: LocalCommand) => answer !== 'failed' && answer !== 'dropped';
