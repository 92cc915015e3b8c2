import { makeObservable, observableShallow, reaction, runInAction } from 'mobx';
import { ServerFailure } from '../../api/errors';
import {
  buildLegacyCommand,
  type Commands,
  configurationTarget,
  legacyCommandCode,
  type LegacyChange,
} from '../../api/old/commands';
import type { OldCabinetClient } from '../../api/oldCabinet';
import { bind, type Bound } from '../../bound';
import type { Json, JsonMap } from '../../json/json';
import { removeMember } from '../../json/order';
import { readJsonPath } from '../../json/read';
import { deepCopyJson, setJsonAtPath } from '../../json/write';
import { logLine } from '../../log/logLine';
import { isKind } from '../../model/old/kinds';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import { parseObjectRecord } from '../../model/old/records/parse';
import { type Script, ScriptsProgrammeRecord } from '../../model/old/records/programmes';
import type { ObjectHolder } from './objectHolder';

export type Rule = Script['rules'][number];

const scriptsPath = 'config.scripts';
const newId = () => String(Math.floor(Math.random() * 2 ** 32));

/** How a rule controls a device: by switching it, or by a command that the user writes. */
export function ruleKindOf(device: ObjectRecord | undefined): 'switch' | 'modbus' | undefined {
  if (!device) return undefined;
  if (isKind(device, 'modbusChannel')) return 'modbus';
  return isKind(device, 'actuator') ? 'switch' : undefined;
}

/** The scripts of a controller: what their rules do, and which of them is active. */
export class Scripts {
  /** The devices that the rules control, by their local ids. Undefined for one that the cloud refuses, since it is gone. */
  private readonly devices = new Map<number, ObjectRecord | undefined>();
  private readonly requestedDevices = new Set<number>();
  private stop: (() => void) | undefined = undefined;
  /** The last command that is still in flight. */
  private lastCommand: Promise<unknown> | undefined = undefined;

  constructor(
    readonly holder: ObjectHolder,
    private readonly commands: Pick<Commands, 'sendLegacyCommand'>,
    private readonly oldCabinet: Pick<OldCabinetClient, 'getObjectByLocalId'>,
  ) {
    makeObservable<Scripts, 'devices'>(this, { devices: observableShallow });
  }

  get all(): readonly Script[] {
    const { record } = this.holder;
    return record instanceof ScriptsProgrammeRecord ? record.scripts : [];
  }

  get active(): Script | undefined {
    const { record } = this.holder;
    return record instanceof ScriptsProgrammeRecord ? record.scripts[record.activeScriptIndex] : undefined;
  }

  get isEnabled(): Bound<boolean> {
    return bind(
      () => readJsonPath(['config', 'flags', 'enabled'], this.holder.record.json, 'boolean') ?? true,
      (isOn) => void this.alter({ 'config.flags.enabled': isOn }, 'flags.enabled', isOn),
    );
  }

  find(script: string): Script | undefined {
    return this.all.find(({ id }) => id === script);
  }

  findRule(script: string, rule: string): Rule | undefined {
    return this.find(script)?.rules.find(({ id }) => id === rule);
  }

  deviceOf({ device }: Rule): ObjectRecord | undefined {
    return device === undefined ? undefined : this.devices.get(device);
  }

  /** Whether the device of a rule is still unknown. */
  isDeviceAwaited({ device }: Rule): boolean {
    return device !== undefined && !this.devices.has(device);
  }

  /** Begins to load the devices that the rules control. A request that got lost is repeated with the next snapshot. */
  open(): void {
    this.stop = reaction(
      () => [this.all, this.holder.askedAt] as const,
      ([scripts]) => {
        for (const { rules } of scripts)
          for (const { device } of rules) if (device !== undefined) void this.load(device);
      },
      { fireImmediately: true },
    );
  }

  /** Stops loading devices. Commands that wait for earlier ones are still sent. */
  close(): void {
    this.stop?.();
  }

  /** Adds a script without rules, and returns its id. */
  add(title: string): string {
    const id = newId();
    this.write([id], { title, rules: {} });
    return id;
  }

  rename(script: string, title: string): void {
    this.write([script, 'title'], title);
  }

  remove(script: string): Promise<boolean> {
    return this.write([script], undefined);
  }

  activate(script: string): void {
    if (script === this.active?.id) return;
    void this.holder.changeAtOnce({ 'state.active': script }, () => this.run({ script }));
  }

  /** Adds a rule that does nothing yet, and returns its id. */
  addRule(script: string): string {
    const id = newId();
    this.write([script, 'rules', id], { device: null, action: '' });
    return id;
  }

  /** Sets the device that a rule controls, and the usual action for such a device. */
  setDevice(script: string, rule: string, device: ObjectRecord): void {
    const { localId } = device;
    // The cloud may have refused the rule while the user was choosing.
    if (localId === undefined || !this.findRule(script, rule)) return;
    this.requestedDevices.add(localId);
    runInAction(() => this.devices.set(localId, device));
    this.write([script, 'rules', rule, 'device'], localId);
    const kind = ruleKindOf(device);
    if (kind) this.setAction(script, rule, kind === 'switch' ? 'enable' : '');
  }

  setAction(script: string, rule: string, action: string): void {
    this.write([script, 'rules', rule, 'action'], action);
  }

  removeRule(script: string, rule: string): Promise<boolean> {
    return this.write([script, 'rules', rule], undefined);
  }

  /** Runs a rule now, or activates a script. Resolves once the cloud has accepted the command. */
  run(argument: { script: string; rule?: string }): Promise<unknown> {
    const { localId = -1 } = this.holder.record;
    const change = { command: 'activate', argument: JSON.stringify(argument) };
    return this.send(legacyCommandCode.programme, localId, change);
  }

  private async load(localId: number) {
    if (this.requestedDevices.has(localId)) return;
    this.requestedDevices.add(localId);
    try {
      const json = await this.oldCabinet.getObjectByLocalId(this.holder.record.systemId, localId, { quiet: true });
      runInAction(() => this.devices.set(localId, parseObjectRecord(json)));
    } catch (failure) {
      if (failure instanceof ServerFailure) runInAction(() => this.devices.set(localId, undefined));
      else this.requestedDevices.delete(localId);
      logLine(`Device of a rule not loaded: ${failure}`);
    }
  }

  /**
   * Changes a value within the scripts, or removes it if the new one is undefined.
   * @param keys the value's path: ids and names by turns, beginning with the id of a script
   */
  private write(keys: string[], value: Json | undefined): Promise<boolean> {
    const scripts: JsonMap = deepCopyJson(readJsonPath(scriptsPath.split('.'), this.holder.record.json, 'map') ?? {});
    const parent = readJsonPath(keys.slice(0, -1), scripts, 'map');
    if (value !== undefined) setJsonAtPath(scripts, keys, value);
    else if (parent) removeMember(parent, keys.at(-1)!);
    const path = keys.map((key, at) => (at % 2 ? key : `"${key}"`));
    // Sets the map of all scripts, so that a failure also undoes later changes that build on the failed one.
    return this.alter({ [scriptsPath]: scripts }, ['scripts', ...path].join('.'), value);
  }

  private alter(values: Readonly<Record<string, Json>>, path: string, value: Json | undefined): Promise<boolean> {
    const change = { remove: value === undefined, path, value: JSON.stringify(value ?? null) };
    return this.holder.changeAtOnce(values, () =>
      this.send(legacyCommandCode.alterObject, configurationTarget, change),
    );
  }

  /**
   * Sends commands one by one, since no rule may overtake its script. Those that wait for a failed one aren't sent. When
   * the app goes to the background, all are sent at once.
   */
  private async send(code: number, target: number, change: LegacyChange): Promise<void> {
    const { record } = this.holder;
    const frame = buildLegacyCommand(record, code, target, change);
    const request = () => this.commands.sendLegacyCommand(record, frame).accepted;
    const sent = this.lastCommand ? this.holder.sendAfter(this.lastCommand, request) : request();
    this.lastCommand = sent;
    try {
      await sent;
    } finally {
      if (this.lastCommand === sent) this.lastCommand = undefined;
    }
  }
}
