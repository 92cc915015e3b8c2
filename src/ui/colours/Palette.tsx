import type { ReactNode } from 'react';
import { ToggleButton } from 'react-aria-components/ToggleButton';
import { ToggleButtonGroup } from 'react-aria-components/ToggleButtonGroup';
import styles from './Palette.module.css';

export interface PaletteEntry {
  value: string;
  /** For screen readers, if the entry shows no text. */
  label?: string;
  look: (isChosen: boolean) => ReactNode;
}

interface PaletteProps {
  /** For screen readers. */
  label: string;
  entries: readonly PaletteEntry[];
  value?: string;
  /** Also called for the entry already chosen. */
  onChoose: (value: string) => void;
  isDisabled?: boolean;
  columns?: number;
  /** Each entry's test id is this, a dot and its value. */
  id: string;
}

/** A set of colours or pictures, one of them chosen. */
export function Palette({ label, entries, value, onChoose, isDisabled = false, columns, id }: PaletteProps) {
  const hasChosen = entries.some((entry) => entry.value === value);
  return (
    <ToggleButtonGroup
      className={styles.palette!}
      style={columns ? { display: 'grid', gridTemplateColumns: `repeat(${columns}, 1fr)` } : {}}
      aria-label={label}
      selectionMode="single"
      isDisabled={isDisabled}
      selectedKeys={value === undefined ? [] : [value]}
      // A tap on the chosen entry deselects it, which here means that it is chosen again.
      onSelectionChange={([chosen]) => onChoose(String(chosen ?? value))}
    >
      {entries.map((entry) => (
        <ToggleButton
          key={entry.value}
          id={entry.value}
          className={styles.entry!}
          excludeFromTabOrder={hasChosen && entry.value !== value}
          aria-label={entry.label}
          data-testid={`${id}.${entry.value}`}
        >
          {({ isSelected }) => entry.look(isSelected)}
        </ToggleButton>
      ))}
    </ToggleButtonGroup>
  );
}
