import { useId } from 'react';
import { CheckBox } from '../basics/CheckBox';
import { Icon } from '../icons/Icon';
import styles from './CheckRow.module.css';
import { type Lockable, useLock } from './ConnectionScope';
import { type RowContent, RowFrame } from './RowFrame';

interface CheckRowProps extends Omit<RowContent, 'leading'>, Lockable {
  isChecked: boolean;
  onChange: (isChecked: boolean) => void;
  /** Stands beside the checkbox. */
  icon?: string;
  id?: string;
}

/** A checkbox that a tap anywhere on the row toggles. */
export function CheckRow(props: CheckRowProps) {
  const { isChecked, onChange, icon, needsConnection, isDisabled, whyNot, id, ...content } = props;
  const lock = useLock({ needsConnection, isDisabled, whyNot });
  const titleId = useId();
  return (
    <RowFrame
      {...content}
      titleId={titleId}
      isDimmed={!!lock}
      leading={
        <div className={styles.check}>
          <CheckBox
            labelledBy={titleId}
            isChecked={isChecked}
            onChange={(isNow) => (lock ? lock.explain?.() : onChange(isNow))}
            id={id}
          />
          {icon && <Icon name={icon} />}
        </div>
      }
    />
  );
}
