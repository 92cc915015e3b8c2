/*
 * Parses the settings pages of a type from its catalog config into sections, groups and entries.
 * settingsSections walks the sections, parseGroups checks the nesting, and parseEntry builds each
 * entry from its texts, control and conditions. nameEntry reuses parseEntry for a single entry
 * outside the pages, and other code can share parseDescription.
 */
import { isJsonMap, type JsonMap } from '../json/json';
import type { TypeView } from './catalog';
import { type Condition, parseConditions } from './conditions';
import { type Control, parseControl, type TextOf, translated } from './controls';
import { CatalogFormatError, mapIn, mapsIn, textForm, textsIn, textFormIn } from './members';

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
  // The hint is translated only if present, so its absence stays visible as undefined.
  const hint = textFormIn(source, 'requiresHint');
  return {
    caption: translated(source, 'caption', text),
    description: parseDescription(source, text),
    control: parseControl(source, text),
    conditions: parseConditions(source),
    requires: textsIn(source, 'requires'),
    requiresHint: hint === undefined ? undefined : text(hint),
  };
}

/** Undefined for a placeholder, such as "Description 2". */
export function parseDescription(source: JsonMap, text: TextOf): string | undefined {
  const description = translated(source, 'description', text);
  // Tests the translated text, so the Russian and the English forms are both covered. In English
  // only the bare word with an optional number counts: "Description 2" is dropped, "Description of
  // the pump" is kept.
  const isPlaceholder = description.startsWith('Описание') || /^Description(?:\s+\d+)?$/.test(description.trim());
  // Empty text also becomes undefined, so callers have one case to check.
  return isPlaceholder ? undefined : description || undefined;
}

export const settingsSections: TypeView<readonly CatalogSection[]> = {
  empty: [],
  build: (config, { text }) =>
    mapsIn(config, 'settings').map((section) => ({
      id: textForm(section.id),
      caption: translated(section, 'caption', text),
      isHidden: section.hidden === true,
      groups: parseGroups(section, text),
    })),
};

function parseGroups(section: JsonMap, text: TextOf): CatalogEntry[][] {
  // Missing or null groups mean an empty page; anything else that isn't a list is a format error.
  const groups = section.groups ?? [];
  if (!Array.isArray(groups)) throw new CatalogFormatError('Catalog member "groups" is not a list');
  return groups.map((group) => {
    // Checks the whole group before parsing, since parseEntry needs maps.
    if (!Array.isArray(group) || !group.every(isJsonMap))
      throw new CatalogFormatError('Catalog member "groups" is not a list of lists of maps');
    return group.map((entry) => parseEntry(entry, text));
  });
}

/** The entry that renames an object of the type. */
export const nameEntry: TypeView<CatalogEntry | undefined> = {
  empty: undefined,
  build: (config, { text }) => {
    const source = mapIn(config, 'nameControl');
    // Without "nameControl" the result is undefined, the same as the empty view.
    return source && parseEntry(source, text);
  },
};
