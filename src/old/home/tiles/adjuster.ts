import type { SteppingRule } from '../../../controls/stepping/stepping';
import { adapted, bind, type Bound } from '../../../core/bound';
import {
  heatingModeOf,
  isCoolantCurve,
  isPresetMode,
  presetValue,
  programmeVariant,
} from '../../../core/model/old/heatingProgramme';
import { settingOf } from '../../../core/model/old/programmeSettings';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { selectMode, setOffset, setPreset } from '../../../core/objects/old/programme';
import { modeInForce } from './circuitState';

/** The value that minus and plus change on the tile of a heating programme. */
export interface Adjuster {
  bound: Bound<number>;
  rule: SteppingRule;
  /** Whether the value affects the current temperature. */
  isActive: boolean;
  /** Called before a change, unless the value applies to any mode. */
  selectOwnValue?: () => void;
  format: (value: number) => string;
}

const ruleFor = (min: number, max: number, pause = 700): SteppingRule => ({
  range: { min, max, step: 0.1, precision: 1 },
  step: 0.5,
  pause,
});

const plain = (value: number) => value.toFixed(1);
const signed = (value: number) => `${value > 0 ? '+' : ''}${plain(value)}`;

/** For a circuit, an offset to its mode's temperature; for other programmes, the temperature of mode "OwnValue". */
export function adjusterOf(holder: ObjectHolder): Adjuster {
  const { record } = holder;
  const variant = programmeVariant(record);
  if (variant === 'circuit') return offsetAdjuster(holder);
  const isClassic = variant === 'classic';
  const isSelected = () => (isClassic ? holder.presetMode : heatingModeOf(holder.record)) === 'OwnValue';
  return {
    bound: bind(
      () => presetValue(holder.record, 'OwnValue'),
      (degrees) => setPreset(holder, 'OwnValue', degrees),
    ),
    rule: isClassic ? ruleFor(-40, Infinity, 0) : ruleFor(-55, 100),
    isActive: isSelected(),
    selectOwnValue: () => isSelected() || selectMode(holder, 'OwnValue'),
    format: plain,
  };
}

function offsetAdjuster(holder: ObjectHolder): Adjuster {
  const { record } = holder;
  const mode = modeInForce(record);
  const offset = () => settingOf(holder.record, 'set_relative');
  const followsWeather = isCoolantCurve(record, mode);
  /** The temperature that the offset changes. A curve has many, so its offset is shown alone. */
  const baseValue = followsWeather ? 0 : isPresetMode(mode) ? presetValue(record, mode) : undefined;
  const bound = bind(
    () => (baseValue === undefined ? undefined : baseValue + offset()),
    (degrees) => setOffset(holder, degrees - (baseValue ?? 0)),
  );
  return {
    bound: adapted(bound, {
      // A pending change was meant for this mode only.
      get isEnabled() {
        return modeInForce(holder.record) === mode;
      },
    }),
    rule: followsWeather ? ruleFor(-20, 20) : ruleFor(0, 100),
    isActive: offset() !== 0,
    format: followsWeather ? signed : plain,
  };
}
