import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { SelectionIndicator } from 'react-aria-components/SelectionIndicator';
import { ToggleButton } from 'react-aria-components/ToggleButton';
import { ToggleButtonGroup } from 'react-aria-components/ToggleButtonGroup';
import { wordWidth } from '../theme/textWidth';
import type { Option } from './ChoiceList';
import styles from './Segments.module.css';

interface SegmentsProps<T> {
  /** For screen readers. */
  label: string;
  options: readonly (Option<T> & {
    /** Shown beside the label. */
    badge?: ReactNode;
  })[];
  value: T;
  onChange: (value: T) => void;
  isDisabled?: boolean;
  /** Each segment's test id is this, a dot and its value. */
  id?: string;
}

/** A few values side by side, one of them chosen. */
export const Segments = observer(function Segments<T>(props: SegmentsProps<T>) {
  const { label, options, value, onChange, isDisabled = false, id } = props;
  const longestWordWidth = wordWidth(options.map((option) => option.label).join(' '));
  const chosenIndex = options.findIndex((option) => option.value === value);
  return (
    <ToggleButtonGroup
      className={styles.segments!}
      style={{ '--em': longestWordWidth }}
      aria-label={label}
      selectionMode="single"
      disallowEmptySelection
      isDisabled={isDisabled}
      selectedKeys={[chosenIndex]}
      onSelectionChange={([index]) => onChange(options[Number(index)]!.value)}
    >
      {options.map((option, at) => (
        <ToggleButton
          key={at}
          id={at}
          className={styles.segment!}
          excludeFromTabOrder={chosenIndex >= 0 && at !== chosenIndex}
          data-testid={id && `${id}.${String(option.value)}`}
        >
          <SelectionIndicator className={styles.chosen!} />
          <span className={styles.label}>
            {option.label}
            {option.badge}
          </span>
        </ToggleButton>
      ))}
    </ToggleButtonGroup>
  );
});
