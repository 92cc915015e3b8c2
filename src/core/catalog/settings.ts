import { isJsonMap, type JsonMap } from '../json/json';
import type { TypeView } from './catalog';
import { type Condition, parseConditions } from './conditions';
import { type Control, parseControl, type TextOf } from './controls';
import { mapsIn, textForm, textsIn, wordingIn } from './members';

/** One setting with caption, description, conditions and its control. */
export interface CatalogEntry {
  caption: string;
  description?: string;
  control: Control;
  conditions: readonly Condition[];
  /** Paths that must hold a value before the setting can be changed. */
  requires: readonly string[];
  requiresHint?: string;
}

/** One page of a type's settings: groups of entries. */
export interface CatalogSection {
  id: string;
  caption: string;
  isHidden: boolean;
  groups: readonly (readonly CatalogEntry[])[];
}

export function parseEntry(source: JsonMap, text: TextOf): CatalogEntry {
  const caption = wordingIn(source, 'caption');
  const hint = wordingIn(source, 'requiresHint');
  return {
    caption: caption === undefined ? '' : text(caption),
    description: parseDescription(wordingIn(source, 'description'), text),
    control: parseControl(source, text),
    conditions: parseConditions(source),
    requires: textsIn(source, 'requires'),
    requiresHint: hint === undefined ? undefined : text(hint),
  };
}

function parseDescription(key: string | undefined, text: TextOf): string | undefined {
  const description = key === undefined ? '' : text(key);
  const isPlaceholder = description.startsWith('Описание') || /^Description(?:\s+\d+)?$/.test(description.trim());
  return isPlaceholder ? undefined : description || undefined;
}

export const settingsSections: TypeView<readonly CatalogSection[]> = {
  empty: [],
  build: (config, { text }) =>
    mapsIn(config, 'settings').map((section) => {
      const caption = wordingIn(section, 'caption');
      return {
        id: textForm(section.id),
        caption: caption === undefined ? '' : text(caption),
        isHidden: section.hidden === true,
        groups: parseGroups(section, text),
      };
    }),
};

function parseGroups(section: JsonMap, text: TextOf): CatalogEntry[][] {
  const groups = section.groups ?? [];
  if (!Array.isArray(groups)) throw new TypeError('Catalog member "groups" is not a list');
  return groups.map((group) => {
    if (!Array.isArray(group) || !group.every(isJsonMap))
      throw new TypeError('Catalog member "groups" is not a list of lists of maps');
    return group.map((entry) => parseEntry(entry, text));
  });
}
