import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import { Icon } from '../icons/Icon';
import { dragSideways } from '../lists/dragSideways';
import { useScrollToChosen } from '../lists/useScrollToChosen';
import styles from './Chips.module.css';
import { type MenuEntry, PopupMenu } from './PopupMenu';

export interface Chip {
  id: string;
  label: string;
  icon?: string;
  isSelected?: boolean;
  /** For a chip that opens a page. */
  hasChevron?: boolean;
  onPress?: () => void;
  /** Opens a menu in place of `onPress`. */
  menu?: readonly (readonly MenuEntry[])[];
}

interface ChipsProps {
  chips: readonly Chip[];
  /** Another button after the last chip. */
  children?: ReactNode;
}

/** A row of small buttons that scrolls sideways. */
export function Chips({ chips, children }: ChipsProps) {
  return (
    <div className={styles.strip} data-sideways onPointerDownCapture={dragSideways}>
      {chips.map((chip) => {
        const { id, label, menu } = chip;
        const button = <ChipButton key={id} chip={chip} />;
        return menu ? <PopupMenu key={id} button={button} label={label} groups={menu} /> : button;
      })}
      {children}
    </div>
  );
}

function ChipButton({ chip }: { chip: Chip }) {
  const { id, label, icon, isSelected = false, hasChevron, onPress, menu } = chip;
  return (
    <Button
      ref={useScrollToChosen(isSelected)}
      className={styles.chip!}
      onPress={() => onPress?.()}
      data-selected={isSelected || undefined}
      {...(!menu && { 'aria-pressed': isSelected })}
      data-testid={id}
    >
      {icon && <Icon name={icon} size={16} />}
      <span className={styles.label}>{label}</span>
      {menu && <Icon name="down" size={12} />}
      {hasChevron && <Icon name="forward" size={14} />}
    </Button>
  );
}
