import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../../controls/old/showRecord';
import { SetpointStepper } from '../../../../controls/stepping/SetpointStepper';
import { useStepping } from '../../../../controls/stepping/useStepping';
import { bind } from '../../../../core/bound';
import {
  type HeatingMode,
  isPresetMode,
  type PresetMode,
  presetValue,
} from '../../../../core/model/old/heatingProgramme';
import { selectMode, setPreset } from '../../../../core/objects/old/programme';
import { translate } from '../../../../core/texts/translate';
import { writeDecimal } from '../../../../ui/fields/number';
import { dragSideways } from '../../../../ui/lists/dragSideways';
import { useLock } from '../../../../ui/rows/ConnectionScope';
import { Section } from '../../../../ui/rows/Section';
import styles from './ClassicModes.module.css';
import { ModeButton } from './ModeButton';
import { WeekRow } from './PresetSettings';

const presetModes = ['Economy', 'Standart', 'Comfort', 'OwnValue'] as const;

/** The modes of an older heating programme, with the temperature of the current one. */
export const ClassicModes = observer(function ClassicModes({ holder }: HolderProps) {
  const { record, presetMode: selectedMode } = holder;
  const select = (mode: HeatingMode) => selectMode(holder, mode);
  return (
    <Section title={translate('State')} look="card">
      <div className={styles.strip} data-sideways onPointerDownCapture={dragSideways}>
        {presetModes.map((mode) => {
          const preset = presetValue(record, mode);
          return (
            <ModeButton
              key={mode}
              mode={mode}
              valueText={preset === undefined ? '-' : writeDecimal(preset)}
              isSelected={mode === selectedMode}
              isDisabled={preset === undefined && mode !== 'OwnValue'}
              onChoose={select}
            />
          );
        })}
        <ModeButton mode="Schedule" isSelected={selectedMode === 'Schedule'} onChoose={select} />
      </div>
      {selectedMode === 'Schedule' && <WeekRow holder={holder} />}
      {isPresetMode(selectedMode) && <PresetStepper key={selectedMode} holder={holder} mode={selectedMode} />}
    </Section>
  );
});

const range = { min: -40, max: Infinity, step: 0.1 };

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
  const precision = mode === 'OwnValue' ? 1 : 2;
  const stepping = useStepping(preset, { range: { ...range, precision }, step: 0.5, pause: 0, mayStep });
  return (
    <div className={styles.stepper}>
      <SetpointStepper stepping={stepping} write={writeDecimal} id="programme.preset" />
    </div>
  );
});
