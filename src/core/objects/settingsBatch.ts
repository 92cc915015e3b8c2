import { compareStructural as isEqual } from 'mobx';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { putMember, removeMember } from '../json/order';
import { deepCopyJson } from '../json/write';
import type { LoggedCommand } from './commandLog';
import type { Change } from './commandsUnderway';

/** Settings that wait for the running settings command and then leave as one. */
export class SettingsBatch implements Change {
  readonly data: JsonMap = {};
  readonly keys = new Set<string>();
  readonly payload = new Map<string, Json>();
  /** The cloud's name of the command, or an empty text when there was nothing left to change. */
  readonly sent: Promise<string>;
  settle!: (sent: string | Promise<string>) => void;
  private readonly pathOfKey = new Map<string, string>();

  constructor(readonly log: LoggedCommand) {
    this.sent = new Promise((resolve) => (this.settle = resolve));
  }

  add({ data, keys, payload }: Change): void {
    merge(this.data, data);
    const [onlyPath] = payload.keys();
    for (const key of keys) {
      this.keys.add(key);
      if (payload.has(key)) this.pathOfKey.set(key, key);
      else if (keys.size === 1 && payload.size === 1) this.pathOfKey.set(key, onlyPath!);
    }
    for (const [path, value] of payload) this.payload.set(path, value);
  }

  /** Leaves out what is already so. */
  dropUnchanged(valueAt: (path: string) => Json): void {
    for (const [key, path] of this.pathOfKey) {
      if (!isEqual(this.payload.get(path), valueAt(path))) continue;
      removeLeaf(this.data, key.split('.'));
      this.keys.delete(key);
      this.payload.delete(path);
    }
  }
}

function merge(into: JsonMap, from: JsonMap): void {
  for (const [key, value] of Object.entries(from)) {
    const known = Object.hasOwn(into, key) ? into[key] : undefined;
    if (isJsonMap(known) && isJsonMap(value)) merge(known, value);
    else putMember(into, key, deepCopyJson(value));
  }
}

/** Takes a value out, and the maps that are empty without it. */
function removeLeaf(map: JsonMap, [key = '', ...rest]: string[]): void {
  const inner = map[key];
  if (rest.length && isJsonMap(inner)) removeLeaf(inner, rest);
  if (!rest.length || (isJsonMap(inner) && !Object.keys(inner).length)) removeMember(map, key);
}
