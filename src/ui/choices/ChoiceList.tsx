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
  /** Shown where the chosen option has its check mark. */
  icon?: string;
}

interface ChoiceListProps<T> {
  /** For screen readers. */
  label: string;
  options: readonly Option<T>[];
  value?: T;
  /** Also called for the option already chosen. */
  onChoose: (value: T) => void;
  isDisabled?: boolean;
  /** Focuses the chosen option. */
  autoFocus?: boolean;
  /** Each option's test id is this, a dot and its value. */
  id?: string;
}

/** A longer list scrolls by itself and is virtualised. */
const maxPlainOptions = 50;

/** Options with a check mark on the chosen one, for use in a `Section`. */
export function ChoiceList<T>(props: ChoiceListProps<T>) {
  const { label, options, value, onChoose, isDisabled = false, autoFocus = false, id = 'option' } = props;
  const isLong = options.length > maxPlainOptions;
  const chosenIndex = options.findIndex((option) => option.value === value);
  const list = (
    <ListBox
      className={`${styles.list} ${isLong ? styles.long : ''}`}
      aria-label={label}
      selectionMode="single"
      selectedKeys={chosenIndex < 0 ? [] : [chosenIndex]}
      disabledKeys={isDisabled ? options.keys() : []}
      autoFocus={autoFocus}
      escapeKeyBehavior="none"
      // A tap on the chosen option deselects it, which here means that it is chosen again.
      onSelectionChange={(keys) => onChoose(options[Number([...keys][0] ?? chosenIndex)]!.value)}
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
            leading={<div className={styles.mark}>{markOf(option, at === chosenIndex)}</div>}
          />
        </ListBoxItem>
      ))}
    </ListBox>
  );
  // Wrapped in one element, since `Section` would draw a line between the list box and the hidden element beside it.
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
