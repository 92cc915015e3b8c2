import { setpointCommand, shiftSetpointCommand } from '../../model/commandCodes';
import { isSingleHeating } from '../../model/typeCode';
import type { CloudObject } from '../../objects/cloudObject';
import type { NumberControl } from '../controls';
import { Binding, finiteNumber, nearestAllowed, rounded } from './controlBinding';
import { modeControlOf, setsGlobalMode } from './modes';
import { controlsOf } from './values';
import { notifyUnsent } from './write';

const presetNames: Readonly<Record<number, string>> = { 1: 'economy', 2: 'standard', 3: 'comfort' };

/** The setting that holds the temperature of a working mode. */
export function presetControl(object: CloudObject, mode: number): NumberControl | undefined {
  const path = `settings.${presetNames[mode]}.setpoint`;
  const isPreset = (known: { path: string }) => known.path === path || known.path === `${path}.value`;
  return controlsOf(object).find((known) => known.kind === 'number' && isPreset(known)) as NumberControl | undefined;
}

/** Binds the temporary target temperature of a circuit. Undefined if its mode has no temperature. */
export function bindSetpoint(object: CloudObject): SetpointBinding | undefined {
  const modes = modeControlOf(object);
  const mode = modes && setsGlobalMode(modes) ? finiteNumber(object.storedValueAt(modes.path)) : undefined;
  if (mode === undefined) return undefined;
  const isAbsolute = isSingleHeating(object.type);
  const preset = [mode, ...(isAbsolute ? [3, 2, 1] : [])].map((one) => presetControl(object, one)).find(Boolean);
  if (!preset) return undefined;
  const binding = new SetpointBinding(object, preset, mode, isAbsolute);
  return isAbsolute || binding.value !== undefined ? binding : undefined;
}

/** A circuit is sent the shift from its mode's temperature, a single heating programme the temperature itself. */
export class SetpointBinding extends Binding<NumberControl> {
  constructor(
    object: CloudObject,
    readonly preset: NumberControl,
    readonly mode: number,
    readonly isAbsolute: boolean,
  ) {
    super(object, {
      ...preset,
      id: 'temporary-setpoint',
      path: isAbsolute ? 'dashboard.setpoint.temporary.value' : preset.path,
      payloadKey: isAbsolute ? 'value' : 'delta',
      command: isAbsolute ? setpointCommand : shiftSetpointCommand,
    });
  }

  override get value(): number | undefined {
    if (this.isAbsolute) return this.numberAt(this.control.path);
    const { base } = this;
    const shift = this.numberAt('dashboard.setpoint.temporary.delta') ?? 0;
    return this.numberAt('dashboard.setpoint.value') ?? (base === undefined ? undefined : base + shift);
  }

  /** Disabled once the mode has changed since the binding was created. */
  override get isEnabled(): boolean {
    const { object } = this;
    const isOfMode = object.storedValueAt('dashboard.mode.global') === this.mode && !object.isPathPending('mode');
    const isKnown = this.isAbsolute || this.base !== undefined;
    return super.isEnabled && !object.isBlocked && isOfMode && isKnown;
  }

  /** The difference between a temperature and that of the mode. Undefined if they are equal. */
  shiftOf(value: number | undefined): number | undefined {
    if (this.isAbsolute || value === undefined || this.base === undefined) return undefined;
    return rounded(value - this.base, this.control.precision) || undefined;
  }

  override async send(temperature: number): Promise<string> {
    const value = nearestAllowed(this.control, temperature);
    const shown = { 'dashboard.setpoint.value': value };
    if (this.isAbsolute) return this.write({ value }, { ...shown, [this.control.path]: value });
    const delta = rounded(value - (this.base ?? 0), this.control.precision);
    return this.write({ delta }, { ...shown, 'dashboard.setpoint.temporary.delta': delta });
  }

  override set(temperature: number): void {
    notifyUnsent(this.object, this.send(temperature));
  }

  /** The temperature of the mode. */
  private get base(): number | undefined {
    return this.numberAt(`dashboard.setpoint.${presetNames[this.mode]}.value`) ?? this.numberAt(this.preset.path);
  }

  private numberAt(path: string): number | undefined {
    return finiteNumber(this.object.valueAt(path));
  }
}
