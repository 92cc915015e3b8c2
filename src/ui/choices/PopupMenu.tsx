import { Fragment, isValidElement, type ReactElement, type ReactNode } from 'react';
import { Menu, MenuItem, MenuSection, MenuTrigger } from 'react-aria-components/Menu';
import { Separator } from 'react-aria-components/Separator';
import { Button, type ButtonProps } from '../basics/Button';
import { GlassPanel } from '../basics/GlassPanel';
import { Icon } from '../icons/Icon';
import { Popup } from './Popup';
import styles from './PopupMenu.module.css';

export interface MenuEntry {
  id: string;
  label: string;
  subtitle?: string;
  value?: string;
  icon?: string;
  /** Marks the entry; the others of its group keep the room for the mark. */
  isSelected?: boolean;
  isDisabled?: boolean;
  isDestructive?: boolean;
  onPress: () => void;
}

interface PopupMenuProps {
  /** The button that opens the menu: that of the kit, or any other element that can be pressed. */
  button: Omit<ButtonProps, 'onPress' | 'isSubmit'> | ReactElement;
  /** What the menu holds, for screen readers. */
  label: string;
  /** Lines part the groups. */
  groups: readonly (readonly MenuEntry[])[];
  /** What is no entry, such as a slider or a progress line. */
  below?: ReactNode;
}

/** A menu that hangs from its button. A tap outside, Escape and "Back" close it. */
export function PopupMenu({ button, label, groups, below }: PopupMenuProps) {
  const shown = groups.filter((entries) => entries.length > 0);
  return (
    <MenuTrigger>
      {isValidElement(button) ? button : <Button {...button} onPress={() => undefined} />}
      <Popup>
        <GlassPanel radius={26} padding={6} hasShadow>
          <Menu className={styles.menu!} aria-label={label}>
            {shown.map((entries, at) => (
              <Fragment key={at}>
                {at > 0 && <Separator className={styles.divider!} />}
                <Entries entries={entries} />
              </Fragment>
            ))}
          </Menu>
          {below}
        </GlassPanel>
      </Popup>
    </MenuTrigger>
  );
}

function Entries({ entries }: { entries: readonly MenuEntry[] }) {
  const hasMarks = entries.some((entry) => entry.isSelected !== undefined);
  return (
    <MenuSection
      selectionMode={hasMarks ? 'single' : 'none'}
      selectedKeys={entries.filter((entry) => entry.isSelected).map((entry) => entry.id)}
    >
      {entries.map(({ id, label, subtitle, value, icon, isSelected, isDisabled = false, isDestructive, onPress }) => (
        <MenuItem
          key={id}
          id={id}
          className={styles.entry!}
          textValue={label}
          isDisabled={isDisabled}
          onAction={onPress}
          data-testid={id}
          data-destructive={isDestructive || undefined}
        >
          {hasMarks && <span className={styles.mark}>{isSelected && <Icon name="check" size={17} />}</span>}
          <span className={styles.text}>
            {label}
            {subtitle && <small>{subtitle}</small>}
          </span>
          {value && <span className={styles.value}>{value}</span>}
          {icon && <Icon name={icon} size={21} />}
        </MenuItem>
      ))}
    </MenuSection>
  );
}
