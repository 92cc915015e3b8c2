/*
 * Draws a checkbox that keeps no state of its own: a press only calls `onChange`, and the tick
 * changes once the caller passes a new `isChecked`.
 */
import type { ReactNode } from 'react';
import { Checkbox } from 'react-aria-components/Checkbox';
import { Icon } from '../icons/Icon';
import styles from './CheckBox.module.css';

interface CheckBoxProps {
  /** The label; without one, `labelledBy` names the element that labels the checkbox. */
  children?: ReactNode;
  /**
   * The `id` attribute of that element, needed for screen readers when there are no children.
   */
  labelledBy?: string;
  isChecked: boolean;
  isDisabled?: boolean;
  onChange: (isChecked: boolean) => void;
  /** For a look of its own. */
  boxClass?: string | undefined;
  /**
   * Becomes `data-testid`, not the element's `id`, so `labelledBy` can't refer to it.
   */
  id?: string;
}

export function CheckBox(props: CheckBoxProps) {
  const { children, labelledBy, isChecked, isDisabled, onChange, boxClass = '', id } = props;
  return (
    <Checkbox
      className={styles.checkBox!}
      aria-labelledby={labelledBy}
      isSelected={isChecked}
      isDisabled={isDisabled ?? false}
      onChange={onChange}
      data-testid={id}
    >
      <span className={`${styles.box} ${boxClass}`}>{isChecked && <Icon name="check" />}</span>
      {children}
    </Checkbox>
  );
}
