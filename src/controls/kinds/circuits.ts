import { whyLocked } from '../../core/catalog/binding/locks';
import { relatedObject } from '../../core/catalog/binding/values';
import { sendSetting } from '../../core/catalog/binding/write';
import type { CircuitsControl } from '../../core/catalog/controls';
import { isJsonMap, type Json } from '../../core/json/json';
import { entriesInOrder } from '../../core/json/order';
import { typeCode } from '../../core/model/typeCode';
import type { Notices } from '../../core/notices';
import type { CloudObject } from '../../core/objects/cloudObject';
import { showFailure } from '../showFailure';

/** The circuits in one of a heating programme's lists, each with a flag, in the user's order. */
export class CircuitList {
  constructor(
    private readonly programme: CloudObject,
    private readonly control: CircuitsControl,
    private readonly notices: Notices,
  ) {}

  get ids(): number[] {
    const entries = this.programme.valueAt(this.control.path);
    const keys = isJsonMap(entries) ? entriesInOrder(entries).map(([key]) => key) : [];
    const entryIds = keys.filter((key) => /^\d+$/.test(key)).map(Number);
    // Circuits without a place in the order come last.
    const allIds = new Set([...this.order, ...entryIds, ...this.childIds]);
    return [...allIds].filter((id) => this.includes(id));
  }

  /** The programme's circuits that can be added. */
  get candidates(): CloudObject[] {
    const freeIds = this.childIds.filter(
      (id) => !this.includes(id) && !this.programme.isPathPending(this.entryPath(id)),
    );
    return freeIds
      .map((id) => relatedObject(this.programme, id))
      .filter((circuit) => circuit !== undefined)
      .filter(({ type }) => typeCode(type).subtype === this.control.circuitClass);
  }

  get isArranging(): boolean {
    const { orderPath } = this.control;
    return orderPath !== undefined && this.programme.isPathPending(orderPath);
  }

  /** Whether the last change of the order was refused. */
  get hasArrangingFailed(): boolean {
    const { orderPath } = this.control;
    return orderPath !== undefined && this.programme.hasPathFailed(orderPath);
  }

  hasFlag(id: number): boolean {
    return this.programme.valueAt(this.flagPath(id)) === true;
  }

  /** Whether the circuit is being added or removed. */
  isBusy(id: number): boolean {
    return this.programme.isPathPending(this.entryPath(id), false);
  }

  isFlagBusy(id: number): boolean {
    return this.programme.isPathPending(this.flagPath(id));
  }

  setFlag(id: number, isOn: boolean): void {
    this.write(this.flagPath(id), isOn);
  }

  add(id: number): void {
    if (this.candidates.some((circuit) => circuit.id === id))
      this.write(this.entryPath(id), { [this.control.field]: false });
  }

  remove(id: number): void {
    if (this.includes(id)) this.write(this.entryPath(id), null);
  }

  /** Sends a new order. Ids that aren't shown go to the end. */
  arrange(ids: readonly number[]): void {
    const { orderPath } = this.control;
    if (orderPath === undefined) return;
    const hiddenIds = integersIn(this.programme.valueAt(orderPath)).filter((id) => !ids.includes(id));
    this.write(orderPath, [...ids, ...hiddenIds]);
  }

  private get childIds(): number[] {
    return integersIn(this.programme.valueAt('dashboard.children'));
  }

  private get order(): number[] {
    const { orderPath, actualOrderPath } = this.control;
    const orderAt = (path: string | undefined) => (path ? integersIn(this.programme.valueAt(path)) : []);
    const chosenOrder = orderAt(orderPath);
    return chosenOrder.length ? chosenOrder : orderAt(actualOrderPath);
  }

  private includes(id: number): boolean {
    return isJsonMap(this.programme.valueAt(this.entryPath(id)));
  }

  private entryPath(id: number): string {
    return `${this.control.path}.${id}`;
  }

  private flagPath(id: number): string {
    return `${this.entryPath(id)}.${this.control.field}`;
  }

  private write(path: string, value: Json): void {
    const { programme, control, notices } = this;
    const lockReason = whyLocked(programme, path);
    if (lockReason) return notices.show({ title: lockReason, tone: 'neutral' });
    if (!programme.isControllable || programme.isPathPending(path)) return;
    sendSetting(programme, control.command, path, value, { [path]: value }).catch((failure: unknown) =>
      showFailure(notices, failure),
    );
  }
}

const integersIn = (value: Json | undefined): number[] =>
  Array.isArray(value) ? value.filter((item): item is number => Number.isInteger(item)) : [];
