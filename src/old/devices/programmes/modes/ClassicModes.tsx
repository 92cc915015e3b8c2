import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import type { HolderProps } from '../../../../controls/old/showRecord';
import { SetpointStepper } from '../../../../controls/stepping/SetpointStepper';
import { useStepping } from '../../../../controls/stepping/useStepping';
import { bind } from '../../../../core/bound';
import {
  heatingModeText,
  isPresetMode,
  type PresetMode,
  presetValue,
} from '../../../../core/model/old/heatingProgramme';
import { selectMode, setPreset } from '../../../../core/objects/old/programme';
import { translate } from '../../../../core/texts/translate';
import { writeDecimal } from '../../../../ui/fields/number';
import { dragSideways } from '../../../../ui/lists/dragSideways';
import { useScrollToChosen } from '../../../../ui/lists/useScrollToChosen';
import { useLock } from '../../../../ui/rows/ConnectionScope';
import { Section } from '../../../../ui/rows/Section';
import styles from './ClassicModes.module.css';
import { WeekRow } from './PresetSettings';

const modes = ['Economy', 'Standart', 'Comfort', 'OwnValue', 'Schedule'] as const;

/** The modes of an older heating programme, with the temperature of the current one. */
export const ClassicModes = observer(function ClassicModes({ holder }: HolderProps) {
  const { presetMode: mode } = holder;
  return (
    <Section title={translate('State')} look="card">
      <div className={styles.strip} data-sideways onPointerDownCapture={dragSideways}>
        {modes.map((mode) => (
          <ModeButton key={mode} holder={holder} mode={mode} />
        ))}
      </div>
      {mode === 'Schedule' && <WeekRow holder={holder} />}
      {isPresetMode(mode) && <PresetStepper key={mode} holder={holder} mode={mode} />}
    </Section>
  );
});

const ModeButton = observer(function ModeButton({ holder, mode }: HolderProps & { mode: (typeof modes)[number] }) {
  const lock = useLock({ needsConnection: true });
  const isSelected = mode === holder.presetMode;
  const hasPreset = isPresetMode(mode);
  const preset = hasPreset ? presetValue(holder.record, mode) : undefined;
  const presetText = preset === undefined ? '-' : writeDecimal(preset);
  return (
    <Button
      ref={useScrollToChosen(isSelected)}
      className={styles.mode!}
      aria-pressed={isSelected}
      isDisabled={hasPreset && mode !== 'OwnValue' && preset === undefined}
      onPress={() => (lock ? lock.explain?.() : selectMode(holder, mode))}
      data-locked={!!lock || undefined}
      data-testid={`mode.${mode}`}
    >
      {hasPreset ? `${heatingModeText(mode)} ${presetText}` : heatingModeText(mode)}
    </Button>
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
