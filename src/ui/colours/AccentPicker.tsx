import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { Bound } from '../../core/bound';
import { translate } from '../../core/texts/translate';
import { useApp } from '../appContext';
import { RowFrame } from '../rows/RowFrame';
import { accentColour, accents } from '../theme/colours';
import styles from './AccentPicker.module.css';
import { Palette } from './Palette';
import { Swatch } from './Swatch';

interface AccentPickerProps {
  title: string;
  description?: ReactNode;
  /** The accent's name; a missing or unknown one counts as "brand". */
  bound: Bound<string>;
  options?: readonly string[];
}

const allAccents = ['brand', ...Object.keys(accents)];

/** A row for choosing the accent colour. */
export const AccentPicker = observer(function AccentPicker(props: AccentPickerProps) {
  const { title, description, bound, options = allAccents } = props;
  const { isDark, brand } = useApp().theme;
  return (
    <RowFrame
      title={title}
      description={description}
      below={
        <div className={styles.accents}>
          <Palette
            label={title}
            entries={options.map((name) => ({
              value: name,
              label: translate(`accent.${name}`),
              look: (isChosen) => <Swatch colour={accentColour(name, isDark, brand)} size={30} isChosen={isChosen} />,
            }))}
            value={allAccents.includes(bound.value ?? '') ? bound.value : 'brand'}
            onChoose={(name) => bound.set(name)}
            isDisabled={!bound.isEnabled}
            id="settings.accent"
          />
        </div>
      }
    />
  );
});
