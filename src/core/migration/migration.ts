import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { FormatFailure, isRefusal, StateFailure } from '../api/errors';
import type { Foreground } from '../api/foreground';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { logLine } from '../log/logLine';
import { attempt } from '../settings/storing';
import { Turns, type Turn } from '../turns';

/** Also the first part of the requests' paths. */
export type MigrationKind = 'widgets' | 'projects' | 'monitoring' | 'sharing';
export type MigrationResult = 'done' | 'failed' | 'doneErrors';

export interface MovableSystem {
  id: number;
  name: string;
  serial: string;
}

const pollInterval = 3000;
const retryPause = 30_000;
const pageSize = 100;
const maxTasks = 1000;
const endUnclear = 'The end of a move is known in part: ';

/** Moves one kind of data from the old cabinet, controller by controller. Once started, the cloud goes on by itself. */
export class Migration {
  /** The controllers whose data can be moved. */
  systems: readonly MovableSystem[] = [];
  isLoaded = false;
  isRunning = false;
  /** Whether a request to start the migration, or to decline it, is in flight. */
  isBusy = false;
  /** Whether the last check of a running migration has failed. */
  hasCheckFailed = false;
  hasErrors = false;
  /** Whether the data counts as moved; undefined if the cloud doesn't say. */
  private isMoved: boolean | undefined = undefined;
  /** Whether a request to start was sent from here. */
  private hasTried = false;
  /** Whether the page has closed, perhaps while a request to start was in flight. */
  private isClosed = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly turns = new Turns();

  constructor(
    readonly kind: MigrationKind,
    private readonly newCabinet: Pick<NewCabinetClient, 'accountRequest'>,
    private readonly foreground: Pick<Foreground, 'whenActive'>,
    private readonly onEnd: (result: MigrationResult) => void,
    /** Called instead if it had ended before this page opened. */
    private readonly onPast?: (result: MigrationResult) => void,
  ) {
    makeAutoObservable<
      Migration,
      'hasTried' | 'isClosed' | 'mayHaveBegun' | 'timer' | 'turns' | 'newCabinet' | 'foreground' | 'onEnd' | 'onPast'
    >(this, {
      systems: observableRef,
      kind: false,
      hasTried: false,
      isClosed: false,
      mayHaveBegun: false,
      timer: false,
      turns: false,
      newCabinet: false,
      foreground: false,
      onEnd: false,
      onPast: false,
    });
  }

  get isOffered(): boolean {
    return this.isMoved === false && !this.isRunning && this.systems.length > 0;
  }

  open(): void {
    void this.load();
  }

  close(): void {
    this.isClosed = true;
    this.turns.stop();
    clearTimeout(this.timer);
  }

  /** Loads what can be moved, and follows a migration that is already running. */
  async load(): Promise<void> {
    const turn = this.turns.next();
    clearTimeout(this.timer);
    this.isRunning = this.hasErrors = this.hasCheckFailed = false;
    this.isMoved = undefined;
    try {
      await this.readSystems(turn);
      if (!turn.isOver && this.mayHaveBegun) await this.follow(turn, false);
    } catch (failure) {
      logLine(`${this.kind}: nothing known of what can be brought over: ${failure}`);
      if (!turn.isOver && !isRefusal(failure)) this.timer = setTimeout(() => void this.load(), retryPause);
    }
    if (!turn.isOver) runInAction(() => (this.isLoaded = true));
  }

  async begin(ids: readonly number[]): Promise<void> {
    if (this.isBusy || !this.isOffered || !ids.length) return;
    await this.whileBusy(async () => {
      // Perhaps only the response was lost last time, and nothing may be moved twice.
      if (this.hasTried && (await this.followIfBegun())) return;
      this.hasTried = true;
      try {
        await this.request('', 'POST', { system_ids: [...ids] });
      } catch (failure) {
        const hasBegun = await attempt(endUnclear, () => this.followIfBegun());
        if (isRefusal(failure) || !hasBegun) throw failure;
        return;
      }
      const turn = this.turns.next();
      runInAction(() => {
        this.hasErrors = false;
        this.isMoved = this.isRunning = true;
      });
      void this.follow(turn, true);
    });
  }

  /** Only possible for shared access, and final. */
  async decline(): Promise<void> {
    if (this.kind !== 'sharing') throw new StateFailure('This migration cannot be declined');
    if (this.isBusy || !this.isOffered) return;
    await this.whileBusy(async () => {
      try {
        await this.request('/decline', 'POST');
      } catch (failure) {
        // Perhaps only the response was lost. After a refusal, another phone may have moved the data.
        await attempt(endUnclear, () => this.readSystems(this.turns.next()));
        if (isRefusal(failure) || !this.isMoved) throw failure;
      }
      this.close();
      runInAction(() => {
        this.isMoved = true;
        this.hasErrors = false;
        this.systems = [];
      });
    });
  }

  /** One page of the migration's errors, from an index on. The last page isn't full. */
  async errors(from: number, count = pageSize): Promise<JsonMap[]> {
    if (this.kind === 'widgets') return this.list('/alerts', { offset: from, limit: count });
    return (await this.list('/alerts')).slice(from, from + count);
  }

  /** Whether the cloud may have tasks already. Tiles count as moved from the start, shared access only at the end. */
  private get mayHaveBegun(): boolean {
    const isMoved = this.isMoved === true;
    const hasSystems = this.systems.length > 0;
    if (this.kind === 'widgets') return isMoved;
    if (this.kind === 'sharing') return hasSystems && !isMoved;
    return hasSystems || isMoved;
  }

  /** Asks the cloud whether the migration has started, and follows it if so. Rejects without a response. */
  private async followIfBegun(): Promise<boolean> {
    const turn = this.turns.next();
    clearTimeout(this.timer);
    await this.readSystems(turn);
    const hasBegun = this.isMoved === true || (await this.tasks(turn)).some(isActive);
    if (hasBegun && !turn.isOver) await this.follow(turn, true);
    return hasBegun;
  }

  private async whileBusy(action: () => Promise<void>): Promise<void> {
    this.isBusy = true;
    try {
      await action();
    } finally {
      runInAction(() => (this.isBusy = false));
    }
  }

  private async readSystems(turn: Turn): Promise<void> {
    const { systems, [this.kind]: isMoved } = await this.request('/systems', 'GET');
    if (turn.isOver) return;
    runInAction(() => {
      this.systems = (Array.isArray(systems) ? systems : []).flatMap(systemFrom);
      this.isMoved = typeof isMoved === 'boolean' ? isMoved : undefined;
    });
  }

  /**
   * Polls every three seconds until all tasks have ended.
   * @param hasRunHere whether the migration was started here, or found running
   */
  private async follow(turn: Turn, hasRunHere: boolean): Promise<void> {
    let tasks: JsonMap[];
    try {
      tasks = await this.tasks(turn);
    } catch (failure) {
      logLine(`${this.kind}: the move was not asked for: ${failure}`);
      return this.followLater(turn, hasRunHere, true);
    }
    // The tasks of a migration that has just started can still be missing.
    if (tasks.some(isActive) || (hasRunHere && !tasks.length)) return this.followLater(turn, true);
    if (!turn.isOver) await this.finish(turn, tasks, hasRunHere);
  }

  private followLater(turn: Turn, hasRunHere: boolean, hasCheckFailed = false): void {
    if (turn.isOver || this.isClosed) return;
    this.isRunning = true;
    this.hasCheckFailed = hasCheckFailed;
    this.timer = setTimeout(() => void this.follow(turn, hasRunHere), pollInterval);
  }

  /** Loads what has become of an ended migration, and reports it. */
  private async finish(turn: Turn, tasks: readonly JsonMap[], hasRunHere: boolean): Promise<void> {
    const isSharing = this.kind === 'sharing';
    if (isSharing && hasRunHere) await attempt(endUnclear, () => this.readSystems(turn));
    const errors = isSharing && this.isMoved ? [] : await attempt(endUnclear, () => this.errors(0, 2));
    if (turn.isOver) return;
    runInAction(() => {
      this.isRunning = this.hasCheckFailed = false;
      this.hasErrors = Boolean(errors?.length);
    });
    const report = hasRunHere ? this.onEnd : this.onPast;
    report?.(resultOf(tasks));
  }

  private async tasks(turn: Turn): Promise<JsonMap[]> {
    if (this.kind !== 'widgets') return this.list('/tasks');
    const tasks: JsonMap[] = [];
    for (let offset = 0; offset < maxTasks && !turn.isOver; offset += pageSize) {
      const page = await this.list('/tasks', { offset, limit: pageSize });
      tasks.push(...page);
      if (page.length < pageSize) break;
    }
    return tasks;
  }

  private async list(path: string, params?: JsonMap): Promise<JsonMap[]> {
    const { content } = await this.request(path, 'GET', params);
    if (!Array.isArray(content)) throw new FormatFailure('Expected migration list');
    return content.filter(isJsonMap);
  }

  private async request(path: string, method: string, params?: JsonMap): Promise<JsonMap> {
    await this.foreground.whenActive();
    const options = { method, params, quiet: true, anyContent: method === 'GET' };
    return this.newCabinet.accountRequest(`${this.kind}/ze2_migration${path}`, options);
  }
}

function resultOf(tasks: readonly JsonMap[]): MigrationResult {
  if (tasks.every(({ status }) => status === 'completed')) return 'done';
  return tasks.every(({ status }) => status === 'failed') ? 'failed' : 'doneErrors';
}

const isActive = ({ status }: JsonMap) => status === 'pending' || status === 'processing';

function systemFrom(json: Json): MovableSystem[] {
  if (!isJsonMap(json) || !Number.isInteger(json.id)) return [];
  const { id, name, serial_number: serial } = json;
  return [{ id: Number(id), name: typeof name === 'string' && name ? name : String(id), serial: String(serial ?? '') }];
}
