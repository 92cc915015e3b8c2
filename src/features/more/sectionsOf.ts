import type { MenuSection, MenuTab } from '../../core/catalog/menu';

/** All sections of a tab, its header first. */
export const sectionsOf = (tab: MenuTab | undefined): readonly MenuSection[] =>
  tab ? [tab.header, ...tab.sections].filter((section) => section !== undefined) : [];
