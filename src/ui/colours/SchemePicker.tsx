import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { Bound } from '../../core/bound';
import type { Option } from '../choices/ChoiceList';
import { RowFrame } from '../rows/RowFrame';
import { Palette } from './Palette';
import styles from './SchemePicker.module.css';

interface SchemePickerProps {
  title: string;
  description?: ReactNode;
  /** 0 is light, 1 dark, 2 follows the phone. */
  bound: Bound<number>;
  options: readonly Option<number>[];
}

/** A row for choosing the colour scheme, with a small picture of each. */
export const SchemePicker = observer(function SchemePicker(props: SchemePickerProps) {
  const { title, description, bound, options } = props;
  return (
    <RowFrame
      title={title}
      description={description}
      below={
        <Palette
          label={title}
          entries={options.map(({ value, label }) => ({
            value: String(value),
            look: (isChosen) => (
              <span className={styles.scheme} data-chosen={isChosen || undefined}>
                <span className={styles.picture} data-scheme={value} />
                {label}
              </span>
            ),
          }))}
          value={String(bound.value)}
          onChoose={(value) => bound.set(Number(value))}
          isDisabled={!bound.isEnabled}
          columns={options.length}
          id="settings.scheme"
        />
      }
    />
  );
});
