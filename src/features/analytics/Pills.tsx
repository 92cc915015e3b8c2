import { Button } from '../../ui/basics/Button';
import styles from './analytics.module.css';

interface PillsProps {
  /** For screen readers. */
  label: string;
  options: readonly { value: number; label: string }[];
  selected: readonly (number | undefined)[];
  isDisabled?: boolean;
  onPress: (value: number) => void;
  /** Each button's test id is this, a dot and its value. */
  id: string;
}

/** Small buttons, one or several of them selected, on several lines if need be. */
export const Pills = ({ label, options, selected, isDisabled, onPress, id }: PillsProps) => (
  <div className={styles.pills} role="group" aria-label={label}>
    {options.map((option) => (
      <Button
        key={option.value}
        kind="pill"
        label={option.label}
        isSelected={selected.includes(option.value)}
        isDisabled={isDisabled}
        onPress={() => onPress(option.value)}
        id={`${id}.${option.value}`}
      />
    ))}
  </div>
);
