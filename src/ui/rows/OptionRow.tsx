import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { Option } from '../choices/ChoiceList';
import { pickOption } from '../choices/pickOption';
import { Icon } from '../icons/Icon';
import { useNavigator } from '../navigation/page';
import styles from './OptionRow.module.css';
import { type BoundRow, PickerRow } from './PickerRow';

interface OptionRowProps<T> extends BoundRow<T> {
  options: readonly Option<T>[];
  /** Shown instead of the chosen option's name. */
  chosen?: ReactNode;
  /** Returns the description below an option in the list. */
  describe?: (value: T) => ReactNode;
  /** The prefix of the options' test ids. */
  optionId?: string;
  /** Shows the chosen option in a frame below the title. */
  isFramed?: boolean;
}

/** A row that shows the chosen option and opens the list. A value that isn't an option is shown as it is. */
export const OptionRow = observer(function OptionRow<T>(props: OptionRowProps<T>) {
  const { options, chosen, describe, optionId: id = 'settings.option', isFramed, ...row } = props;
  const { title, bound } = row;
  const navigator = useNavigator();
  const { value } = bound;
  const question = {
    title,
    options,
    // A getter, so that the open sheet follows the value.
    get value() {
      return bound.value;
    },
    describe,
    id,
  };
  const shownValue = chosen ?? options.find((option) => option.value === value)?.label ?? String(value ?? '');
  const frame = (
    <span className={styles.frame}>
      <span>{shownValue}</span>
      <Icon name="down" size={14} />
    </span>
  );
  return (
    <PickerRow
      {...row}
      {...(isFramed ? { below: frame, hidesChevron: true } : { value: shownValue })}
      pick={() => pickOption(navigator, question)}
    />
  );
});
