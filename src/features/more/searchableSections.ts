import { menuSections } from '../../controls/settingsForm/menuSections';
import { menuCondition } from '../../core/menuCondition';
import type { Services } from '../../ui/services';
import { contactAction } from './contacts';
import { HiddenMenu } from './hiddenMenu';
import { itemHandlers } from './itemHandlers';
import { sectionsOf } from './sectionsOf';

export interface SearchableSection {
  /** The key in the catalog, by which `SettingsPage` can show this section only. */
  key: string;
  title: string;
  items: { key: string; title: string }[];
}

/** The sections and items that "More" has at present, for the search. */
export function searchableSections(services: Services): SearchableSection[] {
  const { app } = services;
  const tab = app.catalogs.current.menu.tabs.find(({ key }) => key === 'more');
  const handlers = itemHandlers(services, new HiddenMenu(Infinity));
  const isMet = (word: string) => menuCondition(app, word);
  const contact = (action: string, target: string | undefined) => contactAction(app, action, target);
  const searchable: SearchableSection[] = [];
  for (const section of sectionsOf(tab))
    for (const { caption, fields } of menuSections([section], handlers, isMet, { contact })) {
      const items = fields.map(({ id, title }) => ({ key: id ?? title, title }));
      if (caption) searchable.push({ key: section.key, title: caption, items });
    }
  return searchable;
}
