import { isJsonMap, type Json } from '../json/json';
import { readJsonPath } from '../json/read';
import { Signal } from '../realtime/signal';

/** Something that runs on a controller, such as an update or a search for devices, or the progress of a command. */
export interface ProcessEntry {
  /** The cloud's name for a process; "command:" and the name of a command. */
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

/** What runs on one open object and those that came with it. */
export class ProcessTable {
  readonly finished = new Signal<ProcessFinished>();
  private readonly running = new Map<string, ProcessEntry>();
  private readonly objectOfCommand = new Map<string, number>();

  get entries(): readonly ProcessEntry[] {
    return [...this.running.values()];
  }

  /** Whether a process or command of this name has been told of. */
  knows(id: string): boolean {
    return this.running.has(id) || this.running.has(commandKey(id)) || this.objectOfCommand.has(id);
  }

  /** Takes the whole picture; the progress of commands may not be in it. */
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

  /** @param ownId the object of commands that name none */
  noteProgress(commands: Json | undefined, ownId: number): void {
    for (const [id, value] of entriesOf(commands)) {
      const named = wholeAt(value, 'object_id');
      if (named !== undefined) this.objectOfCommand.set(id, named);
      const progress = readJsonPath(['progress'], value, 'map');
      if (!progress) continue;
      const key = commandKey(id);
      const objectId = this.objectOfCommand.get(id) ?? ownId;
      this.running.set(key, { key, objectId, type: wholeAt(progress, 'type'), data: dataOf(progress) });
    }
  }

  /** Gives the ends that the cloud has told. */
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
