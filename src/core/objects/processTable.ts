import { isJsonMap, type Json } from '../json/json';
import { readJsonPath } from '../json/read';
import { Signal } from '../realtime/signal';

/** A process on a controller, such as an update or a search for devices, or the progress of a command. */
export interface ProcessEntry {
  /** The id of a process, or "command:" and the id of a command. */
  readonly key: string;
  readonly objectId: number;
  readonly type: number | undefined;
  readonly data: Json | undefined;
}

export interface ProcessFinished {
  readonly key: string;
  readonly objectId: number | undefined;
  readonly type: number | undefined;
  readonly code: number;
}

const commandKey = (id: string) => `command:${id}`;

/** The processes and commands that run on an open object and its related objects. */
export class ProcessTable {
  readonly finished = new Signal<ProcessFinished>();
  private readonly running = new Map<string, ProcessEntry>();
  private readonly objectOfCommand = new Map<string, number>();

  get entries(): readonly ProcessEntry[] {
    return [...this.running.values()];
  }

  /** Whether the cloud has reported a running process or command with this id. */
  knows(id: string): boolean {
    return this.running.has(id) || this.running.has(commandKey(id)) || this.objectOfCommand.has(id);
  }

  /** Takes in the full list of processes. With `keepsCommands`, the progress of commands is kept. */
  replace(processes: Json | undefined, keepsCommands = false): void {
    if (!keepsCommands) this.clear();
    for (const key of this.running.keys()) if (!key.startsWith(commandKey(''))) this.running.delete(key);
    this.merge(processes);
  }

  merge(processes: Json | undefined): void {
    for (const [key, value] of entriesOf(processes)) {
      const objectId = wholeAt(value, 'object_id');
      if (objectId === undefined || wholeAt(value, 'code') === undefined) continue;
      this.running.set(key, { key, objectId, type: wholeAt(value, 'type'), data: dataOf(value) });
    }
  }

  /** @param ownId the object of commands that have no "object_id" */
  updateProgress(commands: Json | undefined, ownId: number): void {
    for (const [id, value] of entriesOf(commands)) {
      const reportedId = wholeAt(value, 'object_id');
      if (reportedId !== undefined) this.objectOfCommand.set(id, reportedId);
      const progress = readJsonPath(['progress'], value, 'map');
      if (!progress) continue;
      const key = commandKey(id);
      const objectId = this.objectOfCommand.get(id) ?? ownId;
      this.running.set(key, { key, objectId, type: wholeAt(progress, 'type'), data: dataOf(progress) });
    }
  }

  /** Removes processes that have ended, and returns how. */
  finish(processes: Json | undefined): ProcessFinished[] {
    return entriesOf(processes).flatMap(([key, value]) => this.end(key, value));
  }

  finishCommands(commands: Json | undefined): ProcessFinished[] {
    return entriesOf(commands).flatMap(([id, value]) => {
      this.objectOfCommand.delete(id);
      return this.end(commandKey(id), value);
    });
  }

  clear(): void {
    this.running.clear();
    this.objectOfCommand.clear();
  }

  private end(key: string, value: Json): ProcessFinished[] {
    const entry = this.running.get(key);
    this.running.delete(key);
    const code = wholeAt(value, 'code');
    if (code === undefined) return [];
    return [{ key, objectId: entry?.objectId, type: wholeAt(value, 'type') ?? entry?.type, code }];
  }
}

const entriesOf = (map: Json | undefined) => (isJsonMap(map) ? Object.entries(map) : []);
const dataOf = (value: Json) => (isJsonMap(value) ? value.data : undefined);

function wholeAt(value: Json, key: string): number | undefined {
  const number = readJsonPath([key], value, 'number');
  return number === undefined ? undefined : Math.trunc(number);
}
