import { settingsLayoutOf } from '../../core/catalog/binding/layout';
import { serviceActionsOf } from '../../core/catalog/binding/service';
import { type Catalog, currentCatalog } from '../../core/catalog/catalog';
import { pageGraph, sensorsGraph } from '../../core/catalog/graphs';
import { dataTabs, type SectionTab } from '../../core/catalog/pageTabs';
import { availableSections } from '../../core/catalog/typeFacts';
import { readJsonPath } from '../../core/json/read';
import { updating } from '../../core/model/systemStatus';
import {
  boilerBlock,
  hasCircuits,
  isFirstController,
  isLoraAdapter,
  isScheduleProgramme,
  programmeKind,
  typeCode,
} from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { UserSettings } from '../../core/settings/userSettings';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { attentionSettings } from './attention';

/** One tab of an object's page. */
export interface ObjectTab {
  id: string;
  title: string;
  icon?: string;
  /** Where the contents of a tab from the catalog come from. The app's own tabs have no source. */
  source?: 'settings' | 'data';
  /** The file in "contents" that shows the tab, if its name isn't the id. */
  file?: string;
}

const appTabs = {
  photos: { icon: 'Images', title: () => catalogText('app.photosTab') },
  schedule: { icon: 'CalendarClock', title: () => catalogText('app.scheduleTab') },
  graph: { icon: 'ChartLine', title: () => translate('Graphs') },
  modules: { icon: 'Network', title: () => catalogText('app.buderusModulesTab') },
  state: { icon: 'qelvo-icon-gauge-high', title: () => catalogText('app.buderusStateTab') },
  children: {
    icon: 'Network',
    title: (type: number) => translate(childrenOf(type) === 'circuits' ? 'Circuits' : 'Connected devices'),
  },
  scheme: { icon: 'Waypoints', title: () => catalogText('app.schemeTab') },
  modes: { icon: 'SlidersHorizontal', title: () => catalogText('app.modesTab') },
  settings: {
    icon: 'Settings2',
    title: (type: number) =>
      currentCatalog().config(type)?.circuits == null
        ? translate('Settings')
        : catalogText('controllers.object.cascade'),
  },
  telemetry: { icon: 'ScrollText', title: () => translate('Object measurements') },
  journal: { icon: 'ScrollText', title: () => translate('Object events') },
  information: { icon: 'info', title: () => translate('Information') },
  access: { icon: 'Users', title: () => translate('AccessTitle') },
  backup: { icon: 'DatabaseBackup', title: () => translate('Backup') },
  service: { icon: 'Wrench', title: () => translate('Service') },
};
type AppTab = keyof typeof appTabs;

const buderusTypes = { block: boilerBlock, adapter: 0x1028001, family: 0x1028000 };

/**
 * The tabs that an object has, in order.
 * @param isDebugging offers more service actions
 */
export function objectTabs(object: CloudObject, isDebugging = false): ObjectTab[] {
  const catalog = currentCatalog();
  const { type } = object;
  const { kind, family, isSystem } = typeCode(type);
  const config = catalog.config(type);
  const layout = settingsLayoutOf(object);
  const offeredSections = catalog.view(type, availableSections);

  const isUpdating = isSystem && object.valueAt('state.status') === updating;
  const hasPhotos = config?.photos === true;
  const hasModes = layout.modeSections.length > 0;
  const isModule = type === buderusTypes.block || family === buderusTypes.family;
  const scheduleAt = layout.schedule && (isScheduleProgramme(type) ? 'start' : hasModes ? 'modes' : 'end');
  const hasMeasurements = offeredSections.graph && catalog.view(type, pageGraph) !== undefined;

  const appTab = (id: AppTab, isThere: boolean): ObjectTab[] =>
    isThere ? [{ id, icon: appTabs[id].icon, title: appTabs[id].title(type) }] : [];
  const sectionTabs = (isHere: (tab: SectionTab) => boolean): ObjectTab[] =>
    layout.sectionTabs
      .filter(isHere)
      .map(({ id, caption, icon }) => ({ id, title: caption, icon: iconOf(catalog, icon), source: 'settings' }));

  return [
    ...appTab('photos', hasPhotos),
    ...appTab('schedule', scheduleAt === 'start'),
    ...appTab('graph', hasGraph(type) && !isUpdating && !hasPhotos && !isFirstController(type)),
    ...appTab('modules', config?.buderus === true && type === buderusTypes.block),
    ...appTab('state', config?.buderus === true && family === buderusTypes.family && type !== buderusTypes.adapter),
    ...appTab('children', childrenOf(type) !== undefined),
    ...appTab('scheme', isSystem || config?.circuits != null).map((tab) => ({
      ...tab,
      file: isSystem ? 'connection' : undefined,
    })),
    ...sectionTabs((tab) => tab.isFirst),
    ...appTab('modes', hasModes),
    ...appTab('schedule', scheduleAt === 'modes'),
    ...sectionTabs((tab) => !tab.isFirst && !tab.isAfterSchedule),
    ...appTab(
      'settings',
      !catalog.types.has(type) || layout.otherSections.length > 0 || !!attentionSettings(type) || isModule,
    ),
    ...catalog.view(type, dataTabs).map(({ id, caption, icon }): ObjectTab => ({
      id,
      title: catalogText(caption),
      icon: iconOf(catalog, icon),
      source: 'data',
    })),
    ...appTab('schedule', scheduleAt === 'end'),
    ...sectionTabs((tab) => !tab.isFirst && tab.isAfterSchedule),
    // Measurements and events share a tab.
    ...appTab('telemetry', hasMeasurements).map((tab) =>
      offeredSections.journal ? { ...tab, title: `${tab.title} / ${appTabs.journal.title()}` } : tab,
    ),
    ...appTab('journal', !hasMeasurements && offeredSections.journal),
    ...appTab('information', kind !== programmeKind && !!config),
    ...appTab('access', true),
    ...appTab('backup', offeredSections.backups),
    ...appTab('service', serviceActionsOf(object, isDebugging).length > 0),
  ];
}

/** The tab that a page opens with, unless the user has chosen another for the type. */
export function defaultTab(object: CloudObject): ObjectTab {
  const tabs = objectTabs(object);
  const defaultId = defaultTabId(object);
  // There is always a tab: every object has "access".
  return tabs.find((tab) => isSameTab(tab, defaultId)) ?? tabs[0]!;
}

function defaultTabId(object: CloudObject): Pick<ObjectTab, 'id' | 'source'> {
  const { type } = object;
  const catalog = currentCatalog();
  const config = catalog.config(type);
  const { schedule, sectionTabs, otherSections } = settingsLayoutOf(object);
  if (schedule && isScheduleProgramme(type)) return { id: 'schedule' };
  if (config?.photos === true) return { id: 'photos' };
  if (config?.circuits != null) return { id: 'children' };
  if (hasGraph(type)) return { id: 'graph' };
  if (childrenOf(type)) return { id: 'children' };
  const firstSection = sectionTabs.find((tab) => tab.isFirst);
  return firstSection
    ? { id: firstSection.id, source: 'settings' }
    : { id: otherSections.length ? 'settings' : 'information' };
}

/** The tab that the user has chosen for the type, or else the default. */
export function firstTab(
  object: CloudObject,
  settings: Pick<UserSettings, 'firstTab'>,
  isDebugging = false,
): ObjectTab {
  const chosenKey = settings.firstTab(object.type);
  return objectTabs(object, isDebugging).find((tab) => tabKey(object, tab) === chosenKey) ?? defaultTab(object);
}

/** The tab with this id or name in links, or else the default. */
export function tabNamed(object: CloudObject, name: string, isDebugging = false): ObjectTab {
  const tabs = objectTabs(object, isDebugging);
  // Both names mean the charts, whichever kind the type has.
  const id = ['overview', 'timeline'].includes(name) ? 'graph' : name;
  return tabs.find((tab) => tab.id === id) ?? tabs.find((tab) => tabKey(object, tab) === id) ?? defaultTab(object);
}

/** The name of a tab in links and settings. */
export function tabKey({ type }: CloudObject, { id, source }: ObjectTab): string {
  if (id === 'graph') return hasGraph(type) && !currentCatalog().view(type, pageGraph) ? 'timeline' : 'overview';
  if (id === 'telemetry' && !source) return 'journal';
  return Object.hasOwn(linkKeys, id) ? linkKeys[id]! : id;
}

const linkKeys: Readonly<Record<string, string>> = { information: 'info', backup: 'backups' };

export const isSameTab = (one: Pick<ObjectTab, 'id' | 'source'>, other: Pick<ObjectTab, 'id' | 'source'>) =>
  one.id === other.id && one.source === other.source;

/** The contents of the "children" tab. */
export function childrenOf(type: number): 'circuits' | 'devices' | undefined {
  const config = currentCatalog().config(type);
  if (config?.circuits != null) return 'circuits';
  if (config?.children === true) return 'devices';
  return hasCircuits(type) ? 'circuits' : isLoraAdapter(type) ? 'devices' : undefined;
}

function hasGraph(type: number): boolean {
  const catalog = currentCatalog();
  return (catalog.view(type, pageGraph) ?? catalog.view(type, sensorsGraph)) !== undefined;
}

function iconOf({ objectIcons }: Catalog, name: string | undefined): string | undefined {
  if (name === undefined) return undefined;
  const glyph = readJsonPath([name, 'glyph'], objectIcons, 'text');
  return readJsonPath([name, 'icon'], objectIcons, 'text') ?? (glyph && `qci-${glyph}`);
}
