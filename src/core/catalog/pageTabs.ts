import { isJsonMap, type Json, type JsonMap } from '../json/json';
import type { TypeView } from './catalog';
import type { ScheduleControl, TextOf } from './controls';
import { CatalogFormatError, mapsIn, textForm, textFormIn } from './members';
import { type CatalogEntry, type CatalogSection, settingsSections } from './settings';

/** How the settings of a type are spread over the tabs of an object's page. */
export interface SettingsLayout {
  /** The tabs that the catalog defines. */
  sectionTabs: readonly SectionTab[];
  /** The sections of the tab "modes". */
  modeSections: readonly CatalogSection[];
  /** The sections of the tab "settings". */
  otherSections: readonly CatalogSection[];
  /** The control of the tab "schedule". */
  schedule?: ScheduleControl;
}

/** A tab that shows several sections. */
export interface SectionTab {
  id: string;
  caption: string;
  icon?: string;
  sections: readonly CatalogSection[];
  views: readonly { id: string; caption: string; sectionIds: readonly string[] }[];
  isFirst: boolean;
  isAfterSchedule: boolean;
}

export const settingsLayout: TypeView<SettingsLayout> = {
  empty: { sectionTabs: [], modeSections: [], otherSections: [] },
  build: (config, source) => layOutSettings(config, settingsSections.build(config, source), source.text),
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
export function layOutSettings(config: JsonMap, sections: readonly CatalogSection[], text: TextOf): SettingsLayout {
  const visibleSections = sections.filter(({ isHidden }) => !isHidden);
  const controls = visibleSections.flatMap(({ groups }) => groups.flat().map(({ control }) => control));
  const filledSections = visibleSections.map(withoutScheduleAndName).filter(({ groups }) => groups.length);
  const sectionsById = new Map(filledSections.map((section) => [section.id, section]));

  const sectionTabs = mapsIn(config, 'sectionTabs').flatMap((tab) => parseSectionTab(tab, sectionsById, text) ?? []);
  const sectionsOnTabs = new Set(sectionTabs.flatMap((tab) => tab.sections));
  const remainingSections = [...sectionsById.values()].filter((section) => !sectionsOnTabs.has(section));
  const modeIds = config.modeSelect == null ? [] : modeSectionIds;
  return {
    sectionTabs,
    modeSections: modeIds.flatMap((id) => remainingSections.find((section) => section.id === id) ?? []),
    otherSections: remainingSections.filter(({ id }) => !modeIds.includes(id)),
    schedule: controls.find((control) => control.kind === 'schedule'),
  };
}

/** Schedules have a tab of their own, and the page's header edits the name. */
function withoutScheduleAndName(section: CatalogSection): CatalogSection {
  const isKept = ({ control }: CatalogEntry) =>
    control.kind !== 'schedule' && !('path' in control && control.path === 'name');
  return { ...section, groups: section.groups.map((group) => group.filter(isKept)).filter((group) => group.length) };
}

/** Undefined if none of the tab's sections are there. */
function parseSectionTab(
  source: JsonMap,
  sectionsById: ReadonlyMap<string, CatalogSection>,
  text: TextOf,
): SectionTab | undefined {
  const ids = sectionIdsIn(source).filter((id) => sectionsById.has(id));
  if (!ids.length) return undefined;
  const views = mapsIn(source, 'views').map((view) => ({
    id: textForm(view.id),
    caption: text(textForm(view.caption)),
    sectionIds: sectionIdsIn(view).filter((id) => ids.includes(id)),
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

function sectionIdsIn({ sections }: JsonMap): string[] {
  if (!Array.isArray(sections)) throw new CatalogFormatError('Catalog member "sections" is not a list');
  return sections.map(textForm);
}

/** A tab that shows the data at a path. */
export interface DataTab {
  id: string;
  /** A text key. */
  caption: string;
  path: string;
  /** Key of the text that is shown if there is no data. */
  empty?: string;
  icon?: string;
}

/** Leaves out malformed tabs. */
export const dataTabs: TypeView<readonly DataTab[]> = {
  empty: [],
  build: (config) => {
    const sources: readonly Json[] = Array.isArray(config.objectTabs) ? config.objectTabs : [];
    return sources.filter(isJsonMap).flatMap((source) => {
      const { id, path } = source;
      if (id == null || typeof path !== 'string' || !path) return [];
      const keyIn = (name: string) => (textFormIn(source, name)?.trim() ? textFormIn(source, name) : undefined);
      const caption = keyIn('caption') ?? textForm(id);
      return { id: textForm(id), caption, path, empty: keyIn('empty'), icon: textFormIn(source, 'icon') };
    });
  },
};
