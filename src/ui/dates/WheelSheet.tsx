import { compareStructural } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { translate } from '../../core/texts/translate';
import { Button, type ButtonProps } from '../basics/Button';
import { SheetFrame } from '../frames/SheetFrame';
import { useBack } from '../navigation/page';
import styles from './WheelSheet.module.css';

interface WheelValue<T> {
  shownValue: T;
  turn: (value: T) => void;
  save: () => void;
}

/**
 * Holds the value that the wheels show. "Back" returns it if the user has changed it, "Save" always, Escape never.
 * @param canSave Whether a value may be returned; otherwise the sheet stays open
 */
export function useWheelValue<T>(value: T, close: (value?: T) => void, canSave = (_value: T) => true): WheelValue<T> {
  const [storedValue, setStoredValue] = useState(value);
  const [shownValue, turn] = useState(value);
  const isTurned = !compareStructural(shownValue, storedValue);
  // A value that changes elsewhere moves the wheels until the user does, and isn't the user's change.
  if (!compareStructural(value, storedValue)) {
    setStoredValue(value);
    if (!isTurned) turn(value);
  }
  const save = () => {
    if (canSave(shownValue)) close(shownValue);
  };
  useBack((isCancelled) => (isTurned && !isCancelled ? save() : close()));
  return { shownValue, turn, save };
}

/** A button above the wheels. */
export type Shortcut = Pick<ButtonProps, 'label' | 'isSelected' | 'onPress'>;

interface WheelSheetProps {
  title: string;
  shortcuts?: readonly Shortcut[];
  /** Why the value can't be saved. */
  warning?: string;
  onSave: () => void;
  onCancel: () => void;
  children: ReactNode;
}

export const WheelSheet = observer(function WheelSheet(props: WheelSheetProps) {
  const { title, shortcuts = [], warning, onSave, onCancel, children } = props;
  return (
    <SheetFrame
      title={title}
      onCancel={onCancel}
      footer={<Button label={translate('Save')} onPress={onSave} id="picker.save" />}
    >
      {shortcuts.length > 0 && (
        <div className={styles.shortcuts}>
          {shortcuts.map((shortcut) => (
            <Button key={shortcut.label} kind="pill" {...shortcut} />
          ))}
        </div>
      )}
      {children}
      {warning && (
        <p className={styles.warning} role="alert">
          {warning}
        </p>
      )}
    </SheetFrame>
  );
});
