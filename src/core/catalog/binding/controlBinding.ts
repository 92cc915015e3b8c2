import { StateFailure } from '../../api/errors';
import type { Bound } from '../../bound';
import type { Json } from '../../json/json';
import { settingsCommand } from '../../model/commandCodes';
import type { CloudObject } from '../../objects/cloudObject';
import { textByteLimit } from '../../objects/settingRules';
import { decodeCharacters } from '../../texts/characters';
import { translate } from '../../texts/translate';
import type { Control, NumberControl, SelectControl, TextControl, ToggleControl } from '../controls';
import { textForm } from '../members';
import { meansOn, switchedValue } from '../switches';
import { whyLocked } from './locks';
import { availableModes } from './modes';
import { sendSettings, notifyUnsent, type Values } from './write';

/** A control whose value is stored at one path. */
export type ValueControl = Extract<Control, { payloadKey: string }>;

/**
 * Value types by kind of control. The compiler doesn't notice if a new kind lacks its case in `Binding.value` or, for
 * limited values, in `Binding.allow`. The value of a select is its option's value as text.
 */
interface Readings {
  toggle: boolean;
  select: string;
  text: string;
  password: string;
  color: string;
  number: number;
  modes: number;
  time: number;
  clock: number;
  datetime: number;
}

type ValueOf<C extends ValueControl> = C['kind'] extends keyof Readings ? Readings[C['kind']] : Json;

/** Binds a control to an open object. Cheap enough to create on each render. */
export interface ControlBinding<T extends Json = Json> extends Bound<T> {
  /** The value, if it is a number. */
  readonly number: number | undefined;
  readonly hasFailed: boolean;
  /** Whether `send` would send now. */
  readonly canSend: boolean;
  /** Sends a value and returns the id of the command. Rejects if the value isn't allowed or can't be sent now. */
  send(value: T): Promise<string>;
  /** Sends a value once the pending command has finished, and tells the user if it fails. */
  set(value: T): void;
}

export function bindControl<C extends ValueControl>(object: CloudObject, control: C): ControlBinding<ValueOf<C>>;
export function bindControl(object: CloudObject, control: ValueControl): unknown {
  if (control.kind === 'toggle') {
    if (control.replacesObject) return new ReplacingToggleBinding(object, control, control.replacesObject);
    return control.onStatuses.length ? new PowerBinding(object, control) : new ToggleBinding(object, control);
  }
  if (control.kind === 'select') return new SelectBinding(object, control);
  return control.id === touchSetpoint.id ? new TouchSumBinding(object, control) : new Binding(object, control);
}

/** The binding of most kinds of controls, and the base class of the others. */
export class Binding<C extends ValueControl> implements ControlBinding {
  constructor(
    protected readonly object: CloudObject,
    readonly control: C,
  ) {}

  get value(): Json | undefined {
    const { storedValue } = this;
    switch (this.control.kind) {
      case 'text':
        return storedValue === undefined ? undefined : decodeCharacters(textForm(storedValue));
      case 'password':
      case 'select':
      case 'color':
        return storedValue === undefined ? undefined : textForm(storedValue);
      case 'number':
      case 'modes':
      case 'time':
      case 'clock':
      case 'datetime':
        return finiteNumber(storedValue);
      default:
        return storedValue;
    }
  }

  get number(): number | undefined {
    return finiteNumber(this.value);
  }

  get isBusy(): boolean {
    return this.object.isPathPending(this.control.payloadKey);
  }

  get hasFailed(): boolean {
    return this.object.hasPathFailed(this.control.payloadKey);
  }

  get isEnabled(): boolean {
    const { object, control } = this;
    return (
      object.isControllable && !object.isPathLocked(control.path) && !(control.kind === 'modes' && object.isBlocked)
    );
  }

  get whyNot(): string | undefined {
    return whyLocked(this.object, this.control.path);
  }

  get canSend(): boolean {
    return this.isEnabled && !this.isBusy;
  }

  async send(value: Json): Promise<string> {
    const allowed = this.allow(value);
    return this.write({ [this.control.payloadKey]: allowed }, { [this.control.path]: allowed });
  }

  set(value: Json): void {
    const { object, control } = this;
    try {
      const allowed = this.allow(value);
      object.queueEdit(control.command, control.payloadKey, control.path, () => allowed);
    } catch (failure) {
      object.control?.notifyUnsaved(failure);
    }
  }

  /** The object's value, or the catalog's fallback. */
  protected get storedValue(): Json | undefined {
    const fallback = 'fallback' in this.control ? this.control.fallback : undefined;
    return this.object.valueAt(this.control.path) ?? fallback;
  }

  /** Converts a value to the form that is sent. Throws if it isn't allowed. */
  protected allow(value: Json): Json {
    const control: ValueControl = this.control;
    switch (control.kind) {
      case 'text':
      case 'password':
        if (typeof value === 'string' && isTextAllowed(control, value, this.object.type)) return value;
        throw new RangeError('Text violates catalog constraints');
      case 'clock':
        if (Number.isInteger(value) && Number(value) >= 1 && Number(value) <= 0xffffffff) return value;
        throw new RangeError('Clock value must be an integer in 1..4294967295');
      case 'number':
        return nearestAllowed(control, value);
      case 'modes':
        if (availableModes(this.object, control).some((option) => option.value === value)) return value;
        throw invalid(value);
      default:
        return value;
    }
  }

  /** @param waits whether the change may wait for a pending command */
  protected async write(values: Values, shown: Values, waits = false): Promise<string> {
    const isPossible = waits ? this.isEnabled : this.canSend;
    if (!isPossible) throw new StateFailure(translate('Object control is unavailable'));
    return sendSettings(this.object, this.control.command, values, shown);
  }
}

/** The sum of a setpoint's base and the shift made on the device itself. Only the shift is written. */
export const touchSetpoint = {
  kind: 'number',
  id: 'touch-sum',
  path: 'settings.touchDelta',
  payloadKey: 'settings.touchDelta',
  command: settingsCommand,
} as const;

class TouchSumBinding extends Binding<ValueControl> {
  override get value(): number | undefined {
    const { base } = this;
    const shift = toNumber(this.storedValue);
    return base === undefined && shift === undefined ? undefined : rounded((base ?? 0) + (shift ?? 0), 2);
  }

  protected override allow(value: Json): number {
    if (!Number.isFinite(value)) throw invalid(value);
    return rounded(Number(value) - (this.base ?? 0), 2);
  }

  private get base(): number | undefined {
    return toNumber(this.object.valueAt('settings.touchBase'));
  }
}

class ToggleBinding extends Binding<ToggleControl> {
  override get value(): boolean {
    return meansOn(this.control, this.storedValue);
  }

  override get isEnabled(): boolean {
    return super.isEnabled && !this.control.lockedStatuses.includes(Number(this.object.valueAt('state.status')));
  }
}

/** When each object was last switched on or off. */
const switchedAt = new WeakMap<CloudObject, number>();

/** The power switch of an object, whose states tell whether it is on. */
class PowerBinding extends ToggleBinding {
  /** A second command from the object's page, while that of its tile is on its way, would move a gate twice. */
  override get isBusy(): boolean {
    return super.isBusy || (this.object.control?.isDelayed(this.control.payloadKey) ?? false);
  }

  override get isEnabled(): boolean {
    return super.isEnabled && !this.object.isBlocked;
  }

  override async send(turnsOn: boolean): Promise<string> {
    const { object, control } = this;
    const { path, payloadKey } = control;
    const now = performance.now();
    // Many users double-tap. A fast controller may have armed the house already, and the second tap would disarm it.
    // A retry after a refusal is allowed.
    const isDoubleTap = now - (switchedAt.get(object) ?? -Infinity) < 500;
    if (isDoubleTap && !this.hasFailed) return '';
    const shown = switchedValue(control, turnsOn, object.storedValueAt(path));
    const id = await this.write({ [payloadKey]: turnsOn }, shown === undefined ? {} : { [path]: shown });
    switchedAt.set(object, now);
    return id;
  }

  override set(turnsOn: boolean): void {
    if (!this.isBusy) notifyUnsent(this.object, this.send(turnsOn));
  }
}

/** A choice such as "any boiler" in place of a certain one: switching it on clears the reference to that object. */
class ReplacingToggleBinding extends ToggleBinding {
  constructor(
    object: CloudObject,
    control: ToggleControl,
    private readonly referencePath: string,
  ) {
    super(object, control);
  }

  override get value(): boolean {
    return !this.object.valueAt(this.referencePath) && this.storedValue === true;
  }

  override get isBusy(): boolean {
    return super.isBusy || this.object.isPathPending(this.referencePath);
  }

  override get isEnabled(): boolean {
    return super.isEnabled && !this.object.isPathLocked(this.referencePath);
  }

  override async send(turnsOn: boolean, waits = false): Promise<string> {
    const { path, payloadKey } = this.control;
    const { referencePath } = this;
    const clearedReference = turnsOn && this.object.valueAt(referencePath) ? { [referencePath]: null } : {};
    return this.write({ [payloadKey]: turnsOn, ...clearedReference }, { [path]: turnsOn, ...clearedReference }, waits);
  }

  override set(turnsOn: boolean): void {
    notifyUnsent(this.object, this.send(turnsOn, true));
  }
}

class SelectBinding extends Binding<SelectControl> {
  override get isBusy(): boolean {
    const { writeWith } = this.control;
    return super.isBusy || (!!writeWith && this.object.isPathPending(writeWith.path));
  }

  override get isEnabled(): boolean {
    const { writeWith } = this.control;
    return super.isEnabled && !(writeWith && this.object.isPathLocked(writeWith.path));
  }

  override async send(option: string, waits = false): Promise<string> {
    if (option === this.value) return '';
    const { path, payloadKey } = this.control;
    const value = this.allow(option);
    const secondChange = this.secondChange(option);
    return this.write({ [payloadKey]: value, ...secondChange }, { [path]: value, ...secondChange }, waits);
  }

  override set(option: string): void {
    if (option === this.value) return;
    if (!this.control.writeWith?.values.has(option)) super.set(option);
    else notifyUnsent(this.object, this.send(option, true));
  }

  protected override allow(option: string): Json {
    return inFormOf(option, this.storedValue);
  }

  /** The second value that is written along with an option. */
  private secondChange(option: string): Values {
    const { writeWith } = this.control;
    const value = writeWith?.values.get(option);
    if (!writeWith || value === undefined) return {};
    return { [writeWith.path]: inFormOf(value, this.object.valueAt(writeWith.path)) };
  }
}

const invalid = (next: Json) => new RangeError(`Invalid value: ${next}`);
export const finiteNumber = (value: Json | undefined) => (Number.isFinite(value) ? (value as number) : undefined);
export const rounded = (value: number, decimals: number) => Number(value.toFixed(Math.max(decimals, 0))) + 0;

/** Converts a number or numeric text to a number. */
function toNumber(value: Json | undefined): number | undefined {
  return finiteNumber(typeof value === 'string' && value.trim() ? Number(value) : value);
}

/** Converts a value to a number if the present value is one, where possible. */
function inFormOf(value: Json, present: Json | undefined): Json {
  return typeof present === 'number' ? (toNumber(value) ?? value) : value;
}

/** The nearest number that a control allows. */
export function nearestAllowed({ min, max, precision }: Pick<NumberControl, 'min' | 'max' | 'precision'>, next: Json) {
  const value = finiteNumber(next);
  if (value === undefined) throw invalid(next);
  const clamp = (number: number) => Math.min(Math.max(number, min), max);
  return clamp(rounded(clamp(value), precision));
}

/** Whether a text satisfies its control's rules and fits the controller's storage. */
export function isTextAllowed(control: TextControl, text: string, type: number): boolean {
  const { kind, path, minLength = 0, maxLength = Infinity, allowed } = control;
  return (
    text.length <= maxLength &&
    text.length >= minLength &&
    new TextEncoder().encode(text).length <= (textByteLimit(path, type) ?? Infinity) &&
    (!allowed || [...text].every((character) => allowed.test(character))) &&
    !(kind === 'password' && !text)
  );
}
