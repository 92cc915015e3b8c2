import { visibleGroups } from '../../../controls/visibleGroups';
import { buderusKind } from '../../../core/catalog/binding/buderus/modules';
import { settingsGroups } from '../../../core/catalog/binding/buderus/settings';
import { stateGroups } from '../../../core/catalog/binding/buderus/state';
import { informationOf } from '../../../core/catalog/binding/information';
import { settingsLayoutOf } from '../../../core/catalog/binding/layout';
import { availableModes, modeControlOf } from '../../../core/catalog/binding/modes';
import type { RowGroup } from '../../../core/catalog/binding/rowGroup';
import { serviceActionsOf } from '../../../core/catalog/binding/service';
import { objectStatusText } from '../../../core/catalog/binding/status';
import { conditionsHold, relatedObject } from '../../../core/catalog/binding/values';
import { currentCatalog } from '../../../core/catalog/catalog';
import { type Control, tileControls, type ToggleControl } from '../../../core/catalog/controls';
import { textForm } from '../../../core/catalog/members';
import type { ServiceAction } from '../../../core/catalog/serviceActions';
import { type CatalogEntry, type CatalogSection, settingsSections } from '../../../core/catalog/settings';
import { availableSections } from '../../../core/catalog/typeFacts';
import type { Json } from '../../../core/json/json';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { compileSearch, matchText, type SearchQuery } from '../../../core/texts/searchText';
import { translate } from '../../../core/texts/translate';
import { attentionSettings } from '../attention';
import { nameControlOf, type NameEntry } from '../renameObject';
import { type ObjectTab, objectTabs } from '../tabs';

/** A search result, which can be used in place. */
export type Entry = { key: string; title: string } & (
  | { kind: 'setting'; setting: CatalogEntry }
  | { kind: 'name'; name: NameEntry }
  | { kind: 'service'; action: ServiceAction }
  | { kind: 'tab'; tab: ObjectTab }
  | { kind: 'modes' | 'attention' }
);

interface Candidate {
  entry: Entry;
  /** Matches here rank higher than in `otherTexts`. */
  mainTexts: readonly Text[];
  /** Other texts to search. */
  otherTexts?: readonly Text[];
}

type Text = string | undefined;

const joinTexts = (texts: readonly Text[]) => texts.filter(Boolean).join(' ');

/** Normalises numbers, so that "1 234,5" matches "1234.5". */
const withPoints = (text: string) => text.replace(/(?<=\d)\u{a0}(?=\d)/gu, '').replace(/(?<=\d),/g, '.');

/** Searches an object. The best matches come first. */
export function searchObject(object: CloudObject, text: string, isDebugging = false): Entry[] {
  const query = compileSearch(withPoints(text));
  if (!query.words.length) return [];
  return candidatesOf(object, isDebugging)
    .flatMap((candidate) => rank(candidate, query) ?? [])
    .toSorted((one, other) => one.rank - other.rank || other.mainTerms - one.mainTerms || one.mainRank - other.mainRank)
    .map(({ entry }) => entry);
}

function rank({ entry, mainTexts, otherTexts = [] }: Candidate, query: SearchQuery) {
  const fullMatch = matchText(query, withPoints(joinTexts([...otherTexts, ...mainTexts])));
  const mainMatch = matchText(query, withPoints(joinTexts(mainTexts)));
  return fullMatch.isFull
    ? { entry, rank: fullMatch.rank, mainTerms: mainMatch.terms, mainRank: mainMatch.rank }
    : undefined;
}

function candidatesOf(object: CloudObject, isDebugging: boolean): Candidate[] {
  const tabs = objectTabs(object, isDebugging);
  return [
    ...(object.areSettingsLoaded ? tabs.flatMap((tab) => settingsIn(object, tab)) : []),
    ...nameOf(object),
    ...switchesOf(object),
    ...modesOf(object),
    ...tabs.filter((tab) => appTabId(tab) === 'service').flatMap(({ title }) => servicesOf(object, title, isDebugging)),
    ...tabs.filter((tab) => appTabId(tab) === 'settings').flatMap(({ title }) => attentionOf(object, title)),
    ...tabs
      .filter((tab) => !hasResultsInside(object, tab))
      .flatMap((tab) => feedsIn(object, tab))
      .map((tab) => pageOf(object, tab)),
  ];
}

/** The id of one of the app's own tabs; undefined for a tab from the catalog, which may have the same id. */
const appTabId = ({ id, source }: ObjectTab) => (source ? undefined : id);

/** The settings of a tab, with their paths. */
function settingsIn(object: CloudObject, tab: ObjectTab): Candidate[] {
  const { otherSections, modeSections, sectionTabs } = settingsLayoutOf(object);
  switch (appTabId(tab)) {
    case 'settings':
      return otherSections.flatMap((section) => settingsOf(object, tab, section));
    case 'modes':
      return modeSections.flatMap((section) => settingsOf(object, tab, section));
    case 'schedule':
      return weekOf(object, tab);
  }
  const sectionTab = tab.source === 'settings' && sectionTabs.find(({ id }) => id === tab.id);
  if (!sectionTab) return [];
  return sectionTab.sections.flatMap((section) => {
    const views = sectionTab.views.filter(({ sectionIds }) => sectionIds.includes(section.id));
    const viewNames = views.map(({ caption }) => caption);
    return settingsOf(object, tab, section, viewNames);
  });
}

function settingsOf(
  object: CloudObject,
  tab: ObjectTab,
  section: CatalogSection,
  views: readonly string[] = [],
): Candidate[] {
  const path = [tab.title, ...views, section.caption];
  return visibleGroups(object, section).flatMap((group, at) =>
    group.map((setting) =>
      candidateOf(object, `${tab.source ?? ''}${tab.id}.${section.id}.${at}.${setting.control.id}`, path, setting),
    ),
  );
}

function weekOf(object: CloudObject, { id, title }: ObjectTab): Candidate[] {
  const sections = currentCatalog().view(object.type, settingsSections);
  const setting = sections
    .flatMap(({ groups, isHidden }) => (isHidden ? [] : groups.flat()))
    .find(({ control }) => control.kind === 'schedule');
  return setting ? [candidateOf(object, `${id}.${setting.control.id}`, [title], setting)] : [];
}

function candidateOf(object: CloudObject, key: string, path: readonly string[], setting: CatalogEntry): Candidate {
  const { caption, description, control } = setting;
  return {
    entry: { kind: 'setting', key, title: [...new Set(path)].filter(Boolean).join(' › '), setting },
    mainTexts: [caption],
    otherTexts: [...path, description, valueText(object, control)],
  };
}

/** The texts beside a setting's caption. */
function valueText(object: CloudObject, control: Control): string {
  const at = (path: string) => textForm(object.valueAt(path) ?? '');
  const nameOf = (id: Json) => (typeof id === 'number' ? relatedObject(object, id)?.name : undefined);
  switch (control.kind) {
    case 'action':
      return control.button;
    case 'range':
      return joinTexts([control.lower, control.upper].flatMap((end) => (end ? [end.caption, at(end.path)] : [])));
    case 'object':
    case 'objects':
      return joinTexts([object.valueAt(control.path) ?? null].flat().map(nameOf));
    case 'select': {
      const valueOptions = control.optionsBy?.options.get(at(control.optionsBy.path));
      const availableOptions = (valueOptions ?? control.options).filter(({ conditions }) =>
        conditionsHold(object, conditions),
      );
      return joinTexts(availableOptions.map(({ label }) => label));
    }
    case 'number':
      return joinTexts([textForm(object.valueAt(control.path) ?? control.fallback ?? ''), control.unit]);
    case 'text':
      return at(control.path);
    default:
      return '';
  }
}

function nameOf(object: CloudObject): Candidate[] {
  const name = nameControlOf(object);
  const title = translate('Name');
  if (!name) return [];
  return [
    {
      entry: { kind: 'name', key: 'object.name', title, name },
      mainTexts: [title, translate('Rename'), object.name],
      otherTexts: [name.caption, name.description],
    },
  ];
}

function switchesOf(object: CloudObject): Candidate[] {
  const caption = translate('objectSearch.power');
  const toggles = currentCatalog()
    .view(object.type, tileControls)
    .filter((control): control is ToggleControl => control.kind === 'toggle');
  return toggles.map((control) => {
    const setting = { caption, control, conditions: [], requires: [] };
    return {
      entry: { kind: 'setting', key: `control.${control.id}`, title: '', setting },
      mainTexts: [caption],
      otherTexts: [translate('State'), objectStatusText(object)],
    };
  });
}

function modesOf(object: CloudObject): Candidate[] {
  const control = modeControlOf(object);
  const title = translate('objectSearch.workingMode');
  if (!control) return [];
  const modes = availableModes(object, control).map(({ label }) => label);
  return [{ entry: { kind: 'modes', key: 'workingMode', title }, mainTexts: [title, ...modes] }];
}

const servicesOf = (object: CloudObject, title: string, isDebugging: boolean): Candidate[] =>
  serviceActionsOf(object, isDebugging, true).map((action) => ({
    entry: { kind: 'service', key: `service.${action.id}`, title, action },
    mainTexts: [action.caption],
    otherTexts: [title, action.description, action.button],
  }));

function attentionOf(object: CloudObject, title: string): Candidate[] {
  const settings = attentionSettings(object.type);
  if (!settings) return [];
  return [
    {
      entry: { kind: 'attention', key: 'object.attention', title },
      mainTexts: [catalogText(settings.title), catalogText(settings.caption)],
      otherTexts: [title, catalogText(settings.description)],
    },
  ];
}

/** Whether the contents of a tab are results of their own. If not, the tab itself is a result. */
function hasResultsInside({ type }: CloudObject, { id, source }: ObjectTab): boolean {
  if (source) return source === 'settings';
  // The settings of unknown types and of Buderus modules can only be read.
  if (id === 'settings') return currentCatalog().types.has(type) && !buderusKind(type);
  return ['modes', 'schedule', 'service'].includes(id);
}

function pageOf(object: CloudObject, tab: ObjectTab): Candidate {
  return {
    entry: { kind: 'tab', key: `page.${tab.source ?? ''}${tab.id}`, title: tab.title, tab },
    mainTexts: [tab.title, otherName(tab)],
    otherTexts: contentOf(object, tab),
  };
}

/** Splits a tab with measurements and events into two results. */
function feedsIn({ type }: CloudObject, tab: ObjectTab): ObjectTab[] {
  if (appTabId(tab) !== 'telemetry' || !currentCatalog().view(type, availableSections).journal) return [tab];
  return [
    { ...tab, title: translate('Object measurements') },
    { ...tab, id: 'journal', title: translate('Object events') },
  ];
}

/** Another common search term. */
function otherName(tab: ObjectTab): Text {
  if (appTabId(tab) === 'telemetry') return translate('Telemetry');
  return appTabId(tab) === 'journal' ? translate('Journal') : undefined;
}

function contentOf(object: CloudObject, tab: ObjectTab): Text[] {
  switch (appTabId(tab)) {
    case 'state':
      return textsIn(stateGroups(object));
    case 'information':
      return textsIn(informationOf(object, new Date()));
    case 'settings':
      return buderusKind(object.type)
        ? textsIn(settingsGroups(object))
        : [JSON.stringify(object.storedValueAt('settings') ?? '')];
    default:
      return [];
  }
}

const textsIn = (groups: readonly RowGroup[]): Text[] =>
  groups.flatMap(({ title, rows }) => [title, ...rows.flatMap((row) => [row.title, row.value, row.detail])]);
