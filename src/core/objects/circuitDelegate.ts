import { compareStructural, observable, reaction, runInAction } from 'mobx';
import { StateFailure } from '../api/errors';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { setJsonAtPath } from '../json/write';
import { settingsCommand } from '../model/commandCodes';
import { hasFullAccess } from '../model/fullAccess';
import type { Notice } from '../notices';
import { translate } from '../texts/translate';
import type { CloudObject } from './cloudObject';
import { commandFailureText } from './commandResults';
import type { TypeRules } from './storedObject';

const outsideSensor = 'settings.temperature_sensors.outside';

/** Opens and closes single circuits. `notify` gets a circuit's notices. */
export interface CircuitOpener {
  open(id: number, notify: (notice: Notice) => void): CloudObject;
  close(circuit: CloudObject): void;
}

/**
 * Some heating programmes keep the settings of their outside sensor in each of their circuits. Pages show them as the
 * programme's own: they are read from the first circuit and written to all.
 */
export class CircuitDelegate {
  private readonly circuits = observable.map<number, CloudObject>([], { deep: false });
  private readonly isWriting = observable.box(false);
  /** Whether the user has been told that the last write failed: one notice is enough for several refusals. */
  private hasNotified = false;
  private readonly unwatch: () => void;

  constructor(
    private readonly programme: CloudObject,
    private readonly rules: TypeRules,
    private readonly opener: CircuitOpener,
    private readonly notify: (notice: Notice) => void,
  ) {
    this.unwatch = reaction(
      () => ({ first: this.firstId, isPending: this.isPending }),
      ({ first, isPending }) => this.closeOtherCircuits(first, isPending),
      { fireImmediately: true, equals: compareStructural },
    );
  }

  /** Whether the circuits have the settings, not the programme itself. */
  get isDelegating(): boolean {
    const sensors = this.programme.storedValueAt('settings.temperature_sensors');
    return this.sensorPaths.length > 0 && !(isJsonMap(sensors) && Object.hasOwn(sensors, 'outside'));
  }

  /** The circuit whose settings are shown; undefined until it is known. */
  get firstCircuit(): CloudObject | undefined {
    return this.circuits.get(this.firstId ?? -1);
  }

  /** Whether a change of any circuit is in flight. */
  get isPending(): boolean {
    const isChanging = (circuit: CloudObject) => this.sensorPaths.some((path) => circuit.isPathPending(path));
    return this.isWriting.get() || [...this.circuits.values()].some(isChanging);
  }

  /** Whether the value at a path comes from the circuits. */
  holds(path: string): boolean {
    return isOutsideSensorPath(path) && this.isDelegating;
  }

  /**
   * Writes the settings to every circuit. Returns the cloud's id of the first circuit's command.
   * @param mayWait whether the write may follow a change that is still in flight; otherwise it fails
   */
  async write(values: JsonMap, payload: JsonMap = {}, mayWait = false): Promise<string> {
    const { programme, circuitIds } = this;
    programme.requireSystemAvailable();
    const isReady = isJsonMap(this.firstCircuit?.storedValueAt(outsideSensor));
    if (!programme.isControllable || !hasFullAccess(programme.ownJson) || !isReady || (this.isPending && !mayWait))
      throw new StateFailure(translate('Outside sensor control is unavailable'));
    const paths = Object.keys(values);
    if (!paths.every(isOutsideSensorPath)) throw new RangeError('Not an outside sensor path');

    this.hasNotified = false;
    runInAction(() => this.isWriting.set(true));
    try {
      const commands = circuitIds.map((id) => this.writeTo(id, values, payload));
      return (await Promise.all(commands))[0] ?? '';
    } finally {
      runInAction(() => this.isWriting.set(false));
    }
  }

  /** Closes the circuits, which still send their pending changes. */
  close(): void {
    this.unwatch();
    for (const circuit of this.circuits.values()) this.opener.close(circuit);
    runInAction(() => this.circuits.clear());
  }

  private get sensorPaths(): readonly string[] {
    return this.rules.outsideSensorPaths(this.programme.type);
  }

  private get circuitIds(): number[] {
    const children = this.programme.storedValueAt('dashboard.children');
    const isId = (id: Json): id is number => Number.isInteger(id) && Number(id) > 0;
    return [...new Set(Array.isArray(children) ? children.filter(isId) : [])];
  }

  private get firstId(): number | undefined {
    return this.isDelegating && isJsonMap(this.programme.storedValueAt('settings')) ? this.circuitIds[0] : undefined;
  }

  private async writeTo(id: number, values: JsonMap, payload: JsonMap): Promise<string> {
    const data: JsonMap = {};
    for (const [path, value] of Object.entries(values)) setJsonAtPath(data, path.split('.'), value);
    try {
      return await this.openCircuit(id).sendObjectCommand(settingsCommand, data, new Set(Object.keys(values)), payload);
    } catch (failure) {
      this.notifyOnce({ title: commandFailureText(failure), tone: 'error' });
      return '';
    }
  }

  private openCircuit(id: number): CloudObject {
    const circuit = this.circuits.get(id) ?? this.opener.open(id, (notice) => this.notifyOnce(notice));
    runInAction(() => this.circuits.set(id, circuit));
    return circuit;
  }

  /** Closes all circuits but the first, once no change is in flight. */
  private closeOtherCircuits(firstId: number | undefined, isPending: boolean) {
    if (firstId !== undefined) this.openCircuit(firstId);
    if (isPending) return;
    for (const [id, circuit] of this.circuits) {
      if (id === firstId) continue;
      this.circuits.delete(id);
      this.opener.close(circuit);
    }
  }

  private notifyOnce(notice: Notice) {
    if (this.hasNotified) return;
    this.hasNotified = true;
    this.notify(notice);
  }
}

function isOutsideSensorPath(path: string): boolean {
  return path === outsideSensor || path.startsWith(`${outsideSensor}.`);
}
