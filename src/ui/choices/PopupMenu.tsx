import { type ComponentType, isValidElement, type ReactElement, type ReactNode, useState } from 'react';
import { ButtonContext } from 'react-aria-components/Button';
import { Button, type ButtonProps } from '../basics/Button';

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
  /** Leaves the menu open, for an entry that brings more of them. */
  staysOpen?: boolean;
  onPress: () => void;
}

export interface PopupMenuProps {
  /** The button that opens the menu: that of the kit, or any other element that can be pressed. */
  button: Omit<ButtonProps, 'onPress' | 'isSubmit'> | ReactElement;
  /** What the menu holds, for screen readers. */
  label: string;
  /** Lines part the groups. */
  groups: readonly (readonly MenuEntry[])[];
  /** With "tinted" the icons stand in front, and the selected entry on the accent colour. */
  look?: 'tinted';
  /** What is no entry, such as a slider or a progress line. */
  below?: ReactNode;
  /** Asked at every press; whoever says no has told the user why. */
  mayOpen?: () => boolean;
}

export interface OpenMenuProps extends PopupMenuProps {
  button: ReactElement;
}

/**
 * A menu that hangs from its button. A tap outside, Escape and "Back" close it. Most menus of a page are never opened,
 * so the code comes with the first one that is.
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
