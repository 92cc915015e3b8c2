import { compareStructural, observable, reaction, runInAction } from 'mobx';
import { StateFailure } from '../api/errors';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { setJsonAtPath } from '../json/write';
import { hasFullAccess } from '../model/fullAccess';
import type { Notice } from '../notices';
import { translate } from '../texts/translate';
import type { CloudObject } from './cloudObject';
import { commandFailureText } from './commandResults';
import type { TypeRules } from './storedObject';

const outside = 'settings.temperature_sensors.outside';

/** Opens and closes one circuit. Its notices go to the given place. */
export interface CircuitOpener {
  open(id: number, notify: (notice: Notice) => void): CloudObject;
  close(circuit: CloudObject): void;
}

/**
 * Some heating systems keep the settings of their outside sensor in each of their circuits. Pages show them as the
 * system's own: they are read from the first circuit and written to all.
 */
export class CircuitDelegate {
  private readonly circuits = observable.map<number, CloudObject>([], { deep: false });
  private readonly writing = observable.box(false);
  /** One notice for a write, however many circuits refuse it. */
  private hasTold = false;
  private readonly unwatch: () => void;

  constructor(
    private readonly system: CloudObject,
    private readonly rules: TypeRules,
    private readonly opener: CircuitOpener,
    private readonly notify: (notice: Notice) => void,
  ) {
    this.unwatch = reaction(
      () => ({ first: this.firstId, isPending: this.isPending }),
      ({ first, isPending }) => this.tidy(first, isPending),
      { fireImmediately: true, equals: compareStructural },
    );
  }

  /** The settings live in the circuits, not in the system itself. */
  get isDelegating(): boolean {
    const own = this.system.storedValueAt('settings.temperature_sensors');
    return this.paths.length > 0 && !(isJsonMap(own) && Object.hasOwn(own, 'outside'));
  }

  /** The circuit whose settings are shown; undefined until it is known. */
  get first(): CloudObject | undefined {
    return this.circuits.get(this.firstId ?? -1);
  }

  /** Whether a change is on its way to any circuit. */
  get isPending(): boolean {
    const isChanging = (circuit: CloudObject) => this.paths.some((path) => circuit.isPathPending(path));
    return this.writing.get() || [...this.circuits.values()].some(isChanging);
  }

  /** Whether a value is found in the circuits. */
  holds(path: string): boolean {
    return isOutside(path) && this.isDelegating;
  }

  /**
   * Writes the settings to every circuit. Gives the cloud's name of the first circuit's command.
   * @param waits whether a change that is on its way is waited for; else it is in the way
   */
  async write(values: JsonMap, payload: JsonMap = {}, waits = false): Promise<string> {
    const { system, ids } = this;
    system.requireSystemAvailable();
    const isReady = isJsonMap(this.first?.storedValueAt(outside));
    if (!system.isControllable || !hasFullAccess(system.ownJson) || !isReady || (this.isPending && !waits))
      throw new StateFailure(translate('Outside sensor control is unavailable'));
    const paths = Object.keys(values);
    if (!paths.every(isOutside)) throw new RangeError('Not an outside sensor path');

    this.hasTold = false;
    runInAction(() => this.writing.set(true));
    try {
      const commands = ids.map((id) => this.writeTo(id, values, payload));
      return (await Promise.all(commands))[0] ?? '';
    } finally {
      runInAction(() => this.writing.set(false));
    }
  }

  /** What the circuits still have to send goes out. */
  close(): void {
    this.unwatch();
    for (const circuit of this.circuits.values()) this.opener.close(circuit);
    runInAction(() => this.circuits.clear());
  }

  private get paths(): readonly string[] {
    return this.rules.outsideSensorPaths(this.system.type);
  }

  private get ids(): number[] {
    const children = this.system.storedValueAt('dashboard.children');
    const isId = (id: Json): id is number => Number.isInteger(id) && Number(id) > 0;
    return [...new Set(Array.isArray(children) ? children.filter(isId) : [])];
  }

  private get firstId(): number | undefined {
    return this.isDelegating && isJsonMap(this.system.storedValueAt('settings')) ? this.ids[0] : undefined;
  }

  private async writeTo(id: number, values: JsonMap, payload: JsonMap): Promise<string> {
    const data: JsonMap = {};
    for (const [path, value] of Object.entries(values)) setJsonAtPath(data, path.split('.'), value);
    try {
      return await this.circuit(id).sendObjectCommand(0, data, new Set(Object.keys(values)), payload);
    } catch (failure) {
      this.tell({ title: commandFailureText(failure), tone: 'error' });
      return '';
    }
  }

  private circuit(id: number): CloudObject {
    const circuit = this.circuits.get(id) ?? this.opener.open(id, (notice) => this.tell(notice));
    runInAction(() => this.circuits.set(id, circuit));
    return circuit;
  }

  /** Only the first circuit stays open, the others until their changes are through. */
  private tidy(first: number | undefined, isPending: boolean) {
    if (first !== undefined) this.circuit(first);
    if (isPending) return;
    for (const [id, circuit] of this.circuits) {
      if (id === first) continue;
      this.circuits.delete(id);
      this.opener.close(circuit);
    }
  }

  private tell(notice: Notice) {
    if (this.hasTold) return;
    this.hasTold = true;
    this.notify(notice);
  }
}

function isOutside(path: string): boolean {
  return path === outside || path.startsWith(`${outside}.`);
}
