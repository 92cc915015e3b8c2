import type { ReactNode } from 'react';
import { ListBox, ListBoxItem } from 'react-aria-components/ListBox';
import { ListLayout, Virtualizer } from 'react-aria-components/Virtualizer';
import { Icon } from '../icons/Icon';
import { RowFrame } from '../rows/RowFrame';
import styles from './ChoiceList.module.css';

export interface Option<T> {
  value: T;
  label: string;
  description?: ReactNode;
  /** Stands where the chosen option has its mark. */
  icon?: string;
}

interface ChoiceListProps<T> {
  /** What is chosen here, for screen readers. */
  label: string;
  options: readonly Option<T>[];
  value?: T;
  /** Also called for the option already chosen. */
  onChoose: (value: T) => void;
  isDisabled?: boolean;
  /** Takes the focus, at the chosen option. */
  autoFocus?: boolean;
  /** An option's identifier is this, a point and its value. */
  id?: string;
}

/** A longer list scrolls by itself and draws only the rows in sight. */
const many = 50;

/** Options with a mark on the chosen one; stands in a `Section`. */
export function ChoiceList<T>(props: ChoiceListProps<T>) {
  const { label, options, value, onChoose, isDisabled = false, autoFocus = false, id = 'option' } = props;
  const isLong = options.length > many;
  const chosen = options.findIndex((option) => option.value === value);
  const list = (
    <ListBox
      className={`${styles.list} ${isLong ? styles.long : ''}`}
      aria-label={label}
      selectionMode="single"
      selectedKeys={chosen < 0 ? [] : [chosen]}
      disabledKeys={isDisabled ? options.keys() : []}
      autoFocus={autoFocus}
      escapeKeyBehavior="none"
      // A tap on the chosen option takes the choice away, which here means that it is chosen once more.
      onSelectionChange={(keys) => onChoose(options[Number([...keys][0] ?? chosen)]!.value)}
    >
      {options.map((option, at) => (
        <ListBoxItem
          key={at}
          id={at}
          className={styles.option!}
          textValue={option.label}
          data-testid={`${id}.${String(option.value)}`}
        >
          <RowFrame
            title={option.label}
            description={option.description}
            leading={<div className={styles.mark}>{markOf(option, at === chosen)}</div>}
          />
        </ListBoxItem>
      ))}
    </ListBox>
  );
  // One element, though the list box brings a hidden one with it: the section draws lines between its own.
  return (
    <div>
      {isLong ? (
        <Virtualizer layout={ListLayout} layoutOptions={{ estimatedRowSize: 45 }}>
          {list}
        </Virtualizer>
      ) : (
        list
      )}
    </div>
  );
}

function markOf({ icon }: Option<unknown>, isChosen: boolean) {
  const name = isChosen ? 'check' : icon;
  return name && <Icon name={name} size={20} />;
}
