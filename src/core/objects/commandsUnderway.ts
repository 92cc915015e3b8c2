import { compareStructural as isEqual } from 'mobx';
import type { Json, JsonMap } from '../json/json';
import { applyPatch, parsePatchPath, type PatchOperation, patchTargetKeyPath } from '../json/patches';
import { valueIn } from '../json/read';
import { deepCopyJson } from '../json/write';
import type { LoggedCommand } from './commandLog';

/** What a command changes. */
export interface Change {
  readonly data: JsonMap;
  /** The paths within the data. */
  readonly keys: ReadonlySet<string>;
  /** The new values by the paths at which the object will hold them. */
  readonly payload: ReadonlyMap<string, Json>;
}

/** A command between its start and its result. */
export interface TrackedCommand extends LoggedCommand {
  readonly keys: ReadonlySet<string>;
  readonly payload: Map<string, Json>;
  /** The paths whose value the cloud has reported since. */
  readonly reported: Set<string>;
  /** The paths that a full copy has since brought with the value from before. */
  readonly unchanged: Set<string>;
  /** The cloud may have taken it, but its name will never be known. */
  isAnswerLost?: boolean;
  releaseTimer?: ReturnType<typeof setTimeout>;
  /** Ends the wait for its result. */
  stopWaiting?: () => void;
  /** Ends the wait that begins once the cloud no longer lists it among what runs. */
  stopLooking?: () => void;
}

/** Under this key a command runs that another client has sent, or a page that was left since. */
export const codeKey = (code: number) => `command.${code}`;

/** The commands that run on one object, its own and those of other clients, and the values that they will bring. */
export class CommandsUnderway {
  /** Oldest first. */
  private readonly all: TrackedCommand[] = [];

  get isEmpty(): boolean {
    return !this.all.length;
  }

  /** The cloud hasn't said yet how it names one of them. */
  get isAnswerAwaited(): boolean {
    return this.all.some(awaitsAnswer);
  }

  /** One that this app has sent hasn't ended. */
  get hasOwn(): boolean {
    return this.all.some(({ isForeign }) => !isForeign);
  }

  /** Whether a result of this name can be meant for one of them. */
  expects(id: string): boolean {
    return this.isAnswerAwaited || this.find(id) !== undefined;
  }

  add(logged: LoggedCommand, { keys, payload }: Pick<Change, 'keys' | 'payload'>): TrackedCommand {
    const command = {
      ...logged,
      keys,
      payload: new Map(payload),
      reported: new Set<string>(),
      unchanged: new Set<string>(),
    };
    this.all.push(command);
    return command;
  }

  find(id: string): TrackedCommand | undefined {
    return this.all.find((command) => command.id === id);
  }

  /** Those that wait for no answer, and that the cloud doesn't list among all that run. Of the others no copy can tell. */
  missingIn(running: JsonMap): TrackedCommand[] {
    const isMissing = (command: TrackedCommand) => !awaitsAnswer(command) && !Object.hasOwn(running, command.id ?? '');
    for (const command of this.all) if (!isMissing(command)) command.unchanged.clear();
    return this.all.filter(isMissing);
  }

  has(command: TrackedCommand): boolean {
    return this.all.includes(command);
  }

  /** False when it had ended before. */
  remove(command: TrackedCommand): boolean {
    const place = this.all.indexOf(command);
    if (place < 0) return false;
    this.all.splice(place, 1);
    clearTimeout(command.releaseTimer);
    command.stopWaiting?.();
    command.stopLooking?.();
    return true;
  }

  removeAll(): TrackedCommand[] {
    return [...this.all].filter((command) => this.remove(command));
  }

  /** Whether one of them changes this, or with `prefixMatch` a part of it. */
  change(key: string, prefixMatch: boolean, isMeant: (command: TrackedCommand) => boolean = () => true): boolean {
    return this.all.some((command) => isMeant(command) && covers(command, key, prefixMatch));
  }

  /** The value that the newest of them will bring, unless the cloud has reported one since. */
  valueAt(path: string): Json | undefined {
    return this.all.findLast(({ payload, reported }) => payload.has(path) && !reported.has(path))?.payload.get(path);
  }

  /** The values that a successful command has brought and the cloud hasn't reported; older commands no longer count. */
  bring(command: TrackedCommand): [string, Json][] {
    const older = this.all.slice(0, this.all.indexOf(command));
    const brought = [...command.payload].filter(([path]) => !command.reported.has(path));
    for (const [path] of brought) report(older, path);
    return brought;
  }

  /**
   * A full copy is about to replace members of the object. Where it brings another value, that one counts; where it
   * still has the old one, the change is only not there yet.
   */
  compare(before: JsonMap, members: JsonMap): void {
    for (const { payload, reported, unchanged } of this.all)
      for (const path of payload.keys())
        if (Object.hasOwn(members, path.split('.')[0]!))
          (isEqual(valueIn(members, path), valueIn(before, path)) ? unchanged : reported).add(path);
  }

  /** Repeats a reported change within a value that is still on its way, such as a list. */
  rebase(operation: PatchOperation): void {
    const target = patchTargetKeyPath(operation);
    if (target === undefined) return;
    const segments = parsePatchPath(String(operation.jsonpath));
    const isUpdate = (operation.operation ?? 'update') === 'update';
    for (const { payload, reported } of this.all) {
      for (const [path, value] of payload) {
        const isInside = target.startsWith(`${path}.`) || (!isUpdate && segments.join('.') === path);
        if (isInside && !reported.has(path)) {
          const document = { value: deepCopyJson(value) };
          const jsonpath = ['value', ...segments.slice(path.split('.').length)].join('.');
          if (applyPatch(document, { ...operation, jsonpath })) payload.set(path, document.value);
        } else if (isRelated(path, target)) reported.add(path);
      }
    }
  }
}

const awaitsAnswer = ({ id, isAnswerLost }: TrackedCommand) => id === undefined && !isAnswerLost;

/** Another client's command also covers what lies above and below. */
function covers({ keys, isForeign }: TrackedCommand, path: string, prefixMatch: boolean): boolean {
  const isNear = (key: string) => path.startsWith(`${key}.`) || (prefixMatch && key.startsWith(`${path}.`));
  return keys.has(path) || (isForeign && [...keys].some(isNear));
}

function report(commands: readonly TrackedCommand[], path: string): void {
  for (const { payload, reported } of commands)
    for (const own of payload.keys()) if (isRelated(own, path)) reported.add(own);
}

/** One path lies at, above or below the other. */
function isRelated(one: string, other: string): boolean {
  return one === other || one.startsWith(`${other}.`) || other.startsWith(`${one}.`);
}
