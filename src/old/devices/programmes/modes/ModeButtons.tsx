import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { type HeatingMode, heatingModeText } from '../../../../core/model/old/heatingProgramme';
import { translate } from '../../../../core/texts/translate';
import { Icon } from '../../../../ui/icons/Icon';
import { useLock } from '../../../../ui/rows/ConnectionScope';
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

/** The modes of a programme, side by side. They can't be chosen while its controller is offline. */
export const ModeButtons = observer(function ModeButtons(props: ModeButtonsProps) {
  const { modes, selectedMode, valueTextOf, onChoose, settings } = props;
  const lock = useLock({ needsConnection: true });
  return (
    <div className={styles.modes} data-locked={!!lock || undefined}>
      {modes.map((mode) => {
        const name = heatingModeText(mode);
        return (
          <div key={mode} className={styles.place}>
            <Button
              className={styles.mode!}
              aria-pressed={mode === selectedMode}
              onPress={() => (lock ? lock.explain?.() : onChoose(mode))}
              data-testid={`mode.${mode}`}
            >
              {[name, valueTextOf(mode)].filter(Boolean).join(' ')}
            </Button>
            {settings?.has(mode) ? (
              <Button
                className={styles.settings!}
                aria-label={`${name}: ${translate('Settings')}`}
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
        );
      })}
    </div>
  );
});
