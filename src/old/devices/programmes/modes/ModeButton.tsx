import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { type HeatingMode, heatingModeText } from '../../../../core/model/old/heatingProgramme';
import { useScrollToChosen } from '../../../../ui/lists/useScrollToChosen';
import { useLock } from '../../../../ui/rows/ConnectionScope';
import styles from './modes.module.css';

interface ModeButtonProps {
  mode: HeatingMode;
  /** The text after the mode's name, such as its temperature. */
  valueText?: string;
  isSelected: boolean;
  isDisabled?: boolean;
  onChoose: (mode: HeatingMode) => void;
}

/** Chooses a mode of a programme, unless its controller is offline. */
export const ModeButton = observer(function ModeButton(props: ModeButtonProps) {
  const { mode, valueText, isSelected, isDisabled, onChoose } = props;
  const lock = useLock({ needsConnection: true });
  return (
    <Button
      ref={useScrollToChosen(isSelected)}
      className={styles.mode!}
      aria-pressed={isSelected}
      isDisabled={isDisabled}
      onPress={() => (lock ? lock.explain?.() : onChoose(mode))}
      data-locked={!!lock || undefined}
      data-testid={`mode.${mode}`}
    >
      {[heatingModeText(mode), valueText].filter(Boolean).join(' ')}
    </Button>
  );
});
