import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { programmeKind, scheduleProgramme, typeCode } from '../model/typeCode';
import type { TypeView } from './catalog';
import { type Condition, parseConditions } from './conditions';
import { type Control, parseControl, parseTileControls, type ScheduleControl, type TextOf } from './controls';
import { CatalogFormatError, integerIn, mapIn, mapsIn, textForm, textsIn, textFormIn } from './members';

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
  const caption = textFormIn(source, 'caption');
  const hint = textFormIn(source, 'requiresHint');
  return {
    caption: caption === undefined ? '' : text(caption),
    description: parseDescription(textFormIn(source, 'description'), text),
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
      const caption = textFormIn(section, 'caption');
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
  if (!Array.isArray(groups)) throw new CatalogFormatError('Catalog member "groups" is not a list');
  return groups.map((group) => {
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
    return source && parseEntry(source, text);
  },
};

export const tileControls: TypeView<readonly Control[]> = {
  empty: [],
  build: (config, { text }) => parseTileControls(config, text),
};

export interface ServiceAction {
  id: string;
  caption: string;
  description?: string;
  button: string;
  isDangerous: boolean;
  /** Undefined if the app carries out the action itself, by its id. */
  command?: number;
  payload: JsonMap;
  conditions: readonly Condition[];
}

export const serviceActions: TypeView<readonly ServiceAction[]> = {
  empty: [],
  build: (config, { text }) =>
    mapsIn(config, 'service').map((source) => {
      const caption = text(textFormIn(source, 'caption') ?? '');
      const button = textFormIn(source, 'buttonName') ?? textFormIn(source, 'button');
      const command = mapIn(source, 'command') ?? {};
      return {
        id: textFormIn(source, 'id') ?? '',
        caption,
        description: parseDescription(textFormIn(source, 'description'), text),
        button: button === undefined ? caption : text(button),
        isDangerous: source.danger === true,
        command: integerIn(command, 'number'),
        payload: mapIn(command, 'payload') ?? {},
        conditions: parseConditions(source),
      };
    }),
};

/** A tab of the object's page that shows several sections. */
export interface SectionTab {
  id: string;
  caption: string;
  icon?: string;
  sections: readonly CatalogSection[];
  views: readonly { id: string; caption: string; sectionIds: readonly string[] }[];
  isFirst: boolean;
  isAfterSchedule: boolean;
}

/** The layout of a type's sections on the tabs of its page. */
export interface SettingsLayout {
  sectionTabs: readonly SectionTab[];
  /** The sections of the tab "modes". */
  modeSections: readonly CatalogSection[];
  otherSections: readonly CatalogSection[];
  schedule?: ScheduleControl;
  isScheduleProgram: boolean;
}

export const settingsLayout: TypeView<SettingsLayout> = {
  empty: { sectionTabs: [], modeSections: [], otherSections: [], isScheduleProgram: false },
  build: (config, source) => layOutSettings(config, settingsSections.build(config, source), source.code, source.text),
};

const modeSectionIds = [
  'operatingModes',
  'economy',
  'standard',
  'comfort',
  'pid',
  'heatRequest',
  'warmPeriod',
  'automaticMode',
];

/** Lays out sections of a type. An object can have fewer of them than its type. */
export function layOutSettings(
  config: JsonMap,
  sections: readonly CatalogSection[],
  type: number,
  text: TextOf,
): SettingsLayout {
  const visibleSections = sections.filter((section) => !section.isHidden);
  const controls = visibleSections.flatMap(({ groups }) => groups.flat().map(({ control }) => control));
  const sectionsById = new Map<string, CatalogSection>();
  for (const section of visibleSections) {
    const groups = section.groups.map((group) => group.filter(isOnSectionPage)).filter((group) => group.length);
    if (groups.length) sectionsById.set(section.id, { ...section, groups });
  }
  const tabSources = mapsIn(config, 'sectionTabs');
  const idsOnTabs = new Set(tabSources.flatMap((tab) => idsIn(tab)));
  const modeSections = (config.modeSelect == null ? [] : modeSectionIds)
    .filter((id) => !idsOnTabs.has(id))
    .flatMap((id) => sectionsById.get(id) ?? []);
  const { kind, subtype } = typeCode(type);
  return {
    sectionTabs: tabSources.flatMap((tab) => parseSectionTab(tab, sectionsById, text) ?? []),
    modeSections,
    otherSections: [...sectionsById.values()].filter(
      (section) => !idsOnTabs.has(section.id) && !modeSections.includes(section),
    ),
    schedule: controls.find((control) => control.kind === 'schedule'),
    isScheduleProgram: kind === programmeKind && subtype === scheduleProgramme,
  };
}

/** False for schedules, which have a tab of their own, and for the name, which the page's header edits. */
const isOnSectionPage = ({ control }: CatalogEntry) =>
  control.kind !== 'schedule' && !('path' in control && control.path === 'name');

const idsIn = (source: JsonMap) => {
  if (!Array.isArray(source.sections)) throw new CatalogFormatError('Catalog member "sections" is not a list');
  return source.sections.map(textForm);
};

function parseSectionTab(
  source: JsonMap,
  sectionsById: ReadonlyMap<string, CatalogSection>,
  text: TextOf,
): SectionTab | undefined {
  const ids = idsIn(source).filter((id) => sectionsById.has(id));
  if (!ids.length) return undefined;
  const views = mapsIn(source, 'views').map((view) => ({
    id: textForm(view.id),
    caption: text(textForm(view.caption)),
    sectionIds: idsIn(view).filter((id) => ids.includes(id)),
  }));
  return {
    id: textForm(source.id),
    caption: text(textForm(source.caption)),
    icon: textFormIn(source, 'icon'),
    sections: ids.map((id) => sectionsById.get(id)!),
    views: views.filter((view) => view.sectionIds.length),
    isFirst: source.first === true,
    isAfterSchedule: source.afterSchedule === true,
  };
}

/** A tab of the object's page that shows the data at a path. */
export interface ObjectTab {
  id: string;
  /** A text key. */
  caption: string;
  path: string;
  /** Key of the text that is shown if there is no data. */
  empty?: string;
  icon?: string;
}

export const objectTabs: TypeView<readonly ObjectTab[]> = {
  empty: [],
  build: (config) => {
    const sources: readonly Json[] = Array.isArray(config.objectTabs) ? config.objectTabs : [];
    return sources.filter(isJsonMap).flatMap((source) => {
      const { id, path } = source;
      if (id == null || typeof path !== 'string' || !path) return [];
      const worded = (name: string) => (textFormIn(source, name)?.trim() ? textFormIn(source, name) : undefined);
      const caption = worded('caption') ?? textForm(id);
      return { id: textForm(id), caption, path, empty: worded('empty'), icon: textFormIn(source, 'icon') };
    });
  },
};
