import type { ReactNode } from 'react';
import { type MenuItem, type MenuSection, menuConditionsHold } from '../../core/catalog/menu';
import { catalogText } from '../../core/texts/catalogTexts';
import { hasText, translate } from '../../core/texts/translate';
import type { FormField, FormSection, ItemHandler } from './form';

interface MenuLook {
  /** The banners above sections, by their names in the catalog. */
  banners?: Readonly<Record<string, () => ReactNode>>;
  /** An item can have another icon for the light theme. */
  isLight?: boolean;
  /** Returns a function that calls, writes to or opens a target; undefined for an unknown action. */
  contact?: (action: string, target: string | undefined) => (() => unknown) | undefined;
}

/** The "material:…" icons that the app has. */
const materialIcons = ['material:privacy_tip', 'material:send_time_extension_rounded'];

const iconOf = (name: string | undefined) =>
  name?.startsWith('material:') && !materialIcons.includes(name) ? undefined : name;

/** A menu can use the keys of the app's texts as well as the catalog's own. */
export const menuText = (key: string): string => (hasText(key) ? translate(key) : catalogText(key));

const textOf = (key: string | undefined) => (key === undefined ? undefined : menuText(key));

/** The sections of the catalog's menu whose conditions hold, without items that would do nothing. */
export function menuSections(
  sections: readonly MenuSection[],
  handlers: Readonly<Record<string, ItemHandler>>,
  conditionHolds: (word: string) => boolean,
  look: MenuLook = {},
): FormSection[] {
  const isShown = ({ isHidden, when }: MenuItem | MenuSection) => !isHidden && menuConditionsHold(when, conditionHolds);
  const handlerOf = ({ name }: MenuItem) =>
    name !== undefined && Object.hasOwn(handlers, name) ? handlers[name] : undefined;
  return sections.filter(isShown).map(({ key, caption, description, icon, banner, isCollapsed, items }) => ({
    id: `settings.section.${key}`,
    caption: textOf(caption),
    description: textOf(description),
    icon,
    banner: banner === undefined ? undefined : look.banners?.[banner],
    isCollapsed,
    fields: items.filter(isShown).flatMap((item) => fieldOf(item, handlerOf(item), look) ?? []),
  }));
}

function fieldOf(item: MenuItem, handler: ItemHandler | undefined, look: MenuLook): FormField | undefined {
  const { name, control, action, target, local, trailing } = item;
  const contact = action === undefined ? undefined : look.contact?.(action, target);
  const onPress = handler?.onPress ?? contact;
  const hasNoUse = (control === 'action' || action !== undefined) && !onPress;
  if (hasNoUse || (local !== undefined && !handler?.local)) return undefined;
  const pressTrailing = trailing && look.contact?.(trailing.action, trailing.target);
  return {
    id: name && `settings.${name}`,
    title: menuText(item.caption),
    description: textOf(item.description),
    group: textOf(item.group),
    path: item.path,
    kind: control,
    options: item.options.map((option) => ({ value: option.key, label: menuText(option.label) })),
    connected: textOf(item.connected),
    disconnected: textOf(item.disconnected),
    icon: iconOf((look.isLight && item.iconLight) || item.icon),
    style: item.style,
    hasChevron: item.hasChevron,
    trailing: pressTrailing && { icon: trailing.icon, label: menuText(item.caption), onPress: pressTrailing },
    handler: { ...handler, onPress },
  };
}
