import { type ComponentType, isValidElement, type ReactElement, type ReactNode, useState } from 'react';
import { ButtonContext } from 'react-aria-components/Button';
import { Button, type ButtonProps } from '../basics/Button';

export interface MenuEntry {
  id: string;
  label: string;
  subtitle?: string;
  value?: string;
  icon?: string;
  /** Shows a check mark; the other entries of the group leave room for it. */
  isSelected?: boolean;
  isDisabled?: boolean;
  isDestructive?: boolean;
  /** Keeps the menu open, for an entry that loads more entries. */
  staysOpen?: boolean;
  onPress: () => void;
}

interface PopupMenuProps {
  /** The button that opens the menu: properties for the kit's `Button`, or any element that can be pressed. */
  button: Omit<ButtonProps, 'onPress' | 'isSubmit'> | ReactElement;
  /** For screen readers. */
  label: string;
  /** Groups are separated by lines. */
  groups: readonly (readonly MenuEntry[])[];
  /** "tinted" puts the icons first and tints the selected entry with the accent colour. */
  look?: 'tinted';
  /** A note above the entries. */
  above?: ReactNode;
  /** Content below the entries, such as a slider or a progress line. */
  below?: ReactNode;
  /** Called on every press. If it returns false, it has told the user why. */
  mayOpen?: () => boolean;
}

export interface OpenMenuProps extends PopupMenuProps {
  button: ReactElement;
}

/**
 * A menu that opens beside its button. A tap outside, Escape and "Back" close it. Most menus of a page are never
 * opened, so their code is loaded on the first press.
 */
export function PopupMenu(props: PopupMenuProps) {
  const { button, mayOpen = () => true } = props;
  const [View, setView] = useState<ComponentType<OpenMenuProps>>();
  const trigger = isValidElement(button) ? button : <Button {...button} onPress={() => undefined} />;
  if (View) return <View {...props} button={trigger} />;
  const onPress = () => {
    if (mayOpen()) void import('./OpenMenu').then(({ default: OpenMenu }) => setView(() => OpenMenu));
  };
  return <ButtonContext value={{ onPress, 'aria-haspopup': true }}>{trigger}</ButtonContext>;
}
