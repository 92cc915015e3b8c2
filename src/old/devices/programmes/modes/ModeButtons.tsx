import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { type HeatingMode, heatingModeText } from '../../../../core/model/old/heatingProgramme';
import { translate } from '../../../../core/texts/translate';
import { Icon } from '../../../../ui/icons/Icon';
import { ModeButton } from './ModeButton';
import styles from './modes.module.css';

interface ModeButtonsProps {
  modes: readonly HeatingMode[];
  selectedMode: HeatingMode | undefined;
  /** The text after a mode's name, such as its temperature. */
  valueTextOf: (mode: HeatingMode) => string | undefined;
  onChoose: (mode: HeatingMode) => void;
  /** The modes that have settings, and the one whose settings are open. */
  settings?: {
    has: (mode: HeatingMode) => boolean;
    open: HeatingMode | undefined;
    toggle: (mode: HeatingMode) => void;
  };
}

/** The modes of a programme, side by side. */
export const ModeButtons = observer(function ModeButtons(props: ModeButtonsProps) {
  const { modes, selectedMode, valueTextOf, onChoose, settings } = props;
  return (
    <div className={styles.modes}>
      {modes.map((mode) => (
        <div key={mode} className={styles.place}>
          <ModeButton
            mode={mode}
            valueText={valueTextOf(mode)}
            isSelected={mode === selectedMode}
            onChoose={onChoose}
          />
          {settings?.has(mode) ? (
            <Button
              className={styles.settings!}
              aria-label={`${heatingModeText(mode)}: ${translate('Settings')}`}
              aria-expanded={mode === settings.open}
              onPress={() => settings.toggle(mode)}
              data-testid={`mode.${mode}.settings`}
            >
              <Icon name="assets/icons/icon_settings.svg" size={30} />
            </Button>
          ) : (
            settings && <i className={styles.settings} />
          )}
        </div>
      ))}
    </div>
  );
});
