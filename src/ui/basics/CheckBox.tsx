import type { ReactNode } from 'react';
import { Checkbox } from 'react-aria-components/Checkbox';
import { Icon } from '../icons/Icon';
import styles from './CheckBox.module.css';

interface CheckBoxProps {
  /** The label; without one, `labelledBy` names the element that labels the checkbox. */
  children?: ReactNode;
  labelledBy?: string;
  isChecked: boolean;
  isDisabled?: boolean;
  onChange: (isChecked: boolean) => void;
  id?: string;
}

export function CheckBox({ children, labelledBy, isChecked, isDisabled, onChange, id }: CheckBoxProps) {
  return (
    <Checkbox
      className={styles.checkBox!}
      aria-labelledby={labelledBy}
      isSelected={isChecked}
      isDisabled={isDisabled ?? false}
      onChange={onChange}
      data-testid={id}
    >
      <span className={styles.box}>{isChecked && <Icon name="check" />}</span>
      {children}
    </Checkbox>
  );
}
