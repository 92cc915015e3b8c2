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

/** Binds the temporary target temperature of a heating programme or circuit, if its mode allows one. */
export function bindSetpoint(object: CloudObject): SetpointBinding | undefined {
  const modes = modeControlOf(object);
  const mode = modes && setsGlobalMode(modes) ? finiteNumber(object.storedValueAt(modes.path)) : undefined;
  if (mode === undefined) return undefined;
  if (isSingleHeating(object.type)) {
    // A mode without a preset, such as the user's own temperature, has the limits of another mode's preset.
    const preset = [mode, 3, 2, 1].map((one) => presetControl(object, one)).find(Boolean);
    return preset && new ProgrammeSetpoint(object, preset, mode);
  }
  const preset = presetControl(object, mode);
  const binding = preset && new CircuitSetpoint(object, preset, mode);
  return binding?.value === undefined ? undefined : binding;
}

/** The temporary target temperature in a working mode. */
export abstract class SetpointBinding extends Binding<NumberControl> {
  /** @param preset the setting of a mode's temperature, whose limits apply */
  constructor(
    object: CloudObject,
    readonly preset: NumberControl,
    readonly mode: number,
    target: Pick<NumberControl, 'path' | 'payloadKey' | 'command'>,
  ) {
    super(object, { ...preset, id: 'temporary-setpoint', ...target });
  }

  abstract override get value(): number | undefined;

  /** Disabled once the mode has changed since the binding was created. */
  override get isEnabled(): boolean {
    const { object } = this;
    const isOfMode = object.storedValueAt('dashboard.mode.global') === this.mode && !object.isPathPending('mode');
    return super.isEnabled && !object.isBlocked && isOfMode;
  }

  override set(temperature: number): void {
    notifyUnsent(this.object, this.send(temperature));
  }

  /** The difference between a temperature and that of the mode. Undefined if there is none. */
  abstract shiftOf(temperature: number | undefined): number | undefined;

  protected numberAt(path: string): number | undefined {
    return finiteNumber(this.object.valueAt(path));
  }
}

/** A heating programme without circuits is sent the temperature itself. */
class ProgrammeSetpoint extends SetpointBinding {
  constructor(object: CloudObject, preset: NumberControl, mode: number) {
    const path = 'dashboard.setpoint.temporary.value';
    super(object, preset, mode, { path, payloadKey: 'value', command: setpointCommand });
  }

  override get value(): number | undefined {
    return this.numberAt(this.control.path);
  }

  override async send(temperature: number): Promise<string> {
    const value = nearestAllowed(this.control, temperature);
    return this.write({ value }, { 'dashboard.setpoint.value': value, [this.control.path]: value });
  }

  override shiftOf(): undefined {
    return undefined;
  }
}

/** A circuit is sent the shift from the temperature of its mode. */
class CircuitSetpoint extends SetpointBinding {
  constructor(object: CloudObject, preset: NumberControl, mode: number) {
    super(object, preset, mode, { path: preset.path, payloadKey: 'delta', command: shiftSetpointCommand });
  }

  /** The reported target, or the sum if the circuit reports none. */
  override get value(): number | undefined {
    const { modeTemperature } = this;
    const shift = this.numberAt('dashboard.setpoint.temporary.delta') ?? 0;
    const sum = modeTemperature === undefined ? undefined : modeTemperature + shift;
    return this.numberAt('dashboard.setpoint.value') ?? sum;
  }

  override get isEnabled(): boolean {
    return super.isEnabled && this.modeTemperature !== undefined;
  }

  override async send(temperature: number): Promise<string> {
    const value = nearestAllowed(this.control, temperature);
    const delta = this.shiftOf(value) ?? 0;
    return this.write({ delta }, { 'dashboard.setpoint.value': value, 'dashboard.setpoint.temporary.delta': delta });
  }

  override shiftOf(temperature: number | undefined): number | undefined {
    const { modeTemperature } = this;
    if (temperature === undefined || modeTemperature === undefined) return undefined;
    return rounded(temperature - modeTemperature, this.control.precision) || undefined;
  }

  /** As the circuit reports it, or as the user has set it. */
  private get modeTemperature(): number | undefined {
    return this.numberAt(`dashboard.setpoint.${presetNames[this.mode]}.value`) ?? this.numberAt(this.preset.path);
  }
}
