import { Fragment, useCallback, useRef, useState } from 'react';
import { ButtonContext } from 'react-aria-components/Button';
import { Menu, MenuItem, MenuSection, MenuTrigger } from 'react-aria-components/Menu';
import { Separator } from 'react-aria-components/Separator';
import { GlassPanel } from '../basics/GlassPanel';
import { Icon } from '../icons/Icon';
import { Popup } from './Popup';
import type { MenuEntry, OpenMenuProps } from './PopupMenu';
import styles from './PopupMenu.module.css';

/** The menu with its button, which replaces that of `PopupMenu` on the first press. */
export default function OpenMenu(props: OpenMenuProps) {
  const { button, label, groups, look, above, below, mayOpen = () => true } = props;
  const [isOpen, setOpen] = useState(false);
  const hasOpened = useRef(false);
  // This button replaces the pressed one. It takes the focus, so that the closing menu returns it here.
  const openOnMount = useCallback((trigger: HTMLButtonElement | null) => {
    if (!trigger || hasOpened.current) return;
    hasOpened.current = true;
    trigger.focus({ preventScroll: true });
    setOpen(true);
  }, []);
  const filledGroups = groups.filter((entries) => entries.length > 0);
  return (
    <MenuTrigger isOpen={isOpen} onOpenChange={(open) => setOpen(open && mayOpen())}>
      <ButtonContext value={{ ref: openOnMount }}>{button}</ButtonContext>
      <Popup>
        <GlassPanel radius={look === 'tinted' ? 14 : 26} padding={6} hasShadow>
          {above}
          <Menu className={styles.menu!} aria-label={label} data-look={look}>
            {filledGroups.map((entries, at) => (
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
      {entries.map(
        ({ id, label, subtitle, value, icon, isSelected, isDisabled, isDestructive, staysOpen, onPress }) => (
          <MenuItem
            key={id}
            id={id}
            className={styles.entry!}
            textValue={label}
            isDisabled={isDisabled ?? false}
            onAction={onPress}
            shouldCloseOnSelect={!staysOpen}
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
        ),
      )}
    </MenuSection>
  );
}
