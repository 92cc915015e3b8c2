import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../../controls/old/showRecord';
import { SetpointStepper } from '../../../../controls/stepping/SetpointStepper';
import { useStepping } from '../../../../controls/stepping/useStepping';
import { bind } from '../../../../core/bound';
import { isPresetMode, type PresetMode, presetValue } from '../../../../core/model/old/heatingProgramme';
import { selectMode, setPreset } from '../../../../core/objects/old/programme';
import { translate } from '../../../../core/texts/translate';
import { useLock } from '../../../../ui/rows/ConnectionScope';
import { Section } from '../../../../ui/rows/Section';
import { ModeButtons } from './ModeButtons';
import styles from './modes.module.css';
import { WeekRow } from './PresetSettings';

const modes = ['Economy', 'Standart', 'Comfort', 'OwnValue', 'Schedule'] as const;

/** The modes of an older heating programme, with the temperature of the current one. */
export const ClassicModes = observer(function ClassicModes({ holder }: HolderProps) {
  const { record, presetMode: mode } = holder;
  return (
    <Section title={translate('Heating mode')} look="card">
      <ModeButtons
        modes={modes}
        selectedMode={mode}
        valueTextOf={(mode) => (isPresetMode(mode) ? (presetValue(record, mode)?.toFixed(1) ?? '-') : undefined)}
        mayChoose={(mode) => !isPresetMode(mode) || mode === 'OwnValue' || presetValue(record, mode) !== undefined}
        onChoose={(mode) => selectMode(holder, mode)}
      />
      {mode === 'Schedule' && <WeekRow holder={holder} />}
      {isPresetMode(mode) && <PresetStepper key={mode} holder={holder} mode={mode} />}
    </Section>
  );
});

const range = { min: -40, max: Infinity, step: 0.1, precision: 1 };

const PresetStepper = observer(function PresetStepper({ holder, mode }: HolderProps & { mode: PresetMode }) {
  const lock = useLock({ needsConnection: true });
  const preset = bind(
    () => presetValue(holder.record, mode),
    (degrees) => setPreset(holder, mode, degrees),
  );
  const mayStep = () => {
    lock?.explain?.();
    return !lock;
  };
  const stepping = useStepping(preset, { range, step: 0.5, pause: 0, mayStep });
  return (
    <div className={styles.stepper}>
      <SetpointStepper stepping={stepping} hasPoint id="programme.preset" />
    </div>
  );
});
