import type { ReactNode } from 'react';
import { ToggleButton } from 'react-aria-components/ToggleButton';
import { ToggleButtonGroup } from 'react-aria-components/ToggleButtonGroup';
import styles from './Palette.module.css';

export interface PaletteEntry {
  value: string;
  /** For screen readers, where the look says it all. */
  label?: string;
  look: (isChosen: boolean) => ReactNode;
}

interface PaletteProps {
  /** What is chosen here, for screen readers. */
  label: string;
  entries: readonly PaletteEntry[];
  value?: string;
  /** Also called for the entry already chosen. */
  onChoose: (value: string) => void;
  isDisabled?: boolean;
  columns?: number;
  /** An entry's identifier is this, a point and its value. */
  id: string;
}

/** Colours or pictures to tap, one of them chosen. */
export function Palette({ label, entries, value, onChoose, isDisabled = false, columns, id }: PaletteProps) {
  return (
    <ToggleButtonGroup
      className={styles.palette!}
      style={columns ? { display: 'grid', gridTemplateColumns: `repeat(${columns}, 1fr)` } : {}}
      aria-label={label}
      selectionMode="single"
      isDisabled={isDisabled}
      selectedKeys={value === undefined ? [] : [value]}
      // A tap on the chosen entry takes the choice away, which here means that it is chosen once more.
      onSelectionChange={([chosen]) => onChoose(String(chosen ?? value))}
    >
      {entries.map((entry) => (
        <ToggleButton
          key={entry.value}
          id={entry.value}
          className={styles.entry!}
          aria-label={entry.label}
          data-testid={`${id}.${entry.value}`}
        >
          {({ isSelected }) => entry.look(isSelected)}
        </ToggleButton>
      ))}
    </ToggleButtonGroup>
  );
}
