// Joins the sources of the built-in object catalog into one document.
import { buttonActions, confirmations, type Control, parseControl } from '../../src/core/catalog/controls';
import { mapIn, mapsIn, textForm } from '../../src/core/catalog/members';
import { type WidgetKind, widgetKindIn } from '../../src/core/catalog/widgets';
import type { Json, JsonMap } from '../../src/core/json/json';
import { conditionWords } from '../../src/core/menuCondition';
import type { Settings } from '../../src/core/settings/appSettings';
import * as presets from '../../src/features/board/tiles/presets';
import { localSettings } from '../../src/features/more/localSettings';
import attention from './source/attention';
import filters from './source/filters';
import icons from './source/icons';
import tabs from './source/menu/tabs';
import type { FamilySource, TypeSource } from './source/source';
import states from './source/states';
import { SourceCollector } from './sourceCollector';

type Modules<T> = Record<string, { default: T }>;

const familyFiles = import.meta.glob('./source/families/*.ts', { eager: true }) as Modules<FamilySource>;
const textFiles = import.meta.glob('./source/texts/*.ts', { eager: true }) as Modules<unknown>;
const menuFiles = import.meta.glob('./source/menu/more/*.ts', { eager: true }) as Modules<unknown>;
const infoFiles = import.meta.glob('./source/info/*.ts', { eager: true }) as Modules<object>;
// Imported as text so that none is run. Only the file names matter.
const itemFiles = import.meta.glob('../../src/features/more/items/*', { eager: true, query: '?raw' });

/** Joins everything but the revision. Throws for an invalid source, naming its file. */
export function joinCatalog(): JsonMap {
  const collector = new SourceCollector();
  const content = {
    format: 1,
    states: { states: collector.replaceTexts('states.ts', states) },
    objects: joinFamilies(collector, sortedModules(familyFiles)),
    icons: { objectIcons: { ...collector.icons, ...icons } },
    app: {
      minVersion: null,
      listFilters: filters,
      menu: { tabs: joinMenu(collector) },
      info: {
        schemas: Object.assign(
          {},
          ...sortedModules(infoFiles).map(([file, info]) => collector.replaceTexts(file, info)),
        ) as JsonMap,
      },
      attention: collector.replaceTexts('attention.ts', attention),
    },
  };
  for (const [file, texts] of sortedModules(textFiles)) collector.replaceTexts(file, texts);
  return { ...content, i18n: { keys: collector.texts } };
}

const sortedModules = <T>(modules: Modules<T>) =>
  Object.keys(modules)
    .sort()
    .map((path) => [path.replace(/^.*\/source\//, ''), modules[path]!.default] as const);

function joinMenu(collector: SourceCollector): Json {
  const sections = sortedModules(menuFiles).map(([file, section]) => {
    const source = collector.replaceTexts(file, section) as JsonMap;
    checkSection(file, source);
    return source;
  });
  return tabs.map((tab) => {
    const source = collector.replaceTexts('menu/tabs.ts', tab) as JsonMap;
    checkConditions('menu/tabs.ts', source);
    const header = mapIn(source, 'header');
    if (header) checkSection('menu/profile.ts', header);
    return tab.key === 'more' ? { ...source, sections } : source;
  });
}

function checkSection(file: string, section: JsonMap): void {
  checkConditions(file, section);
  for (const item of mapsIn(section, 'items')) {
    checkConditions(file, item);
    checkItemName(file, item);
  }
}

export function checkConditions(file: string, { when = [] }: JsonMap): void {
  const unknownWord = (when as string[]).find((word) => !conditionWords.includes(word.replace('!', '')));
  if (unknownWord) throw new Error(`${file}: unknown condition "${unknownWord}"`);
}

/** Items stored on the phone, and items with a file. "tariff" has no file yet, since "premium" never holds. */
const localNames = Object.keys(localSettings({} as Settings, { language: 'en' }));
const itemNames = [...Object.keys(itemFiles).map((path) => path.replace(/^.*\/|\.tsx?$/g, '')), 'tariff'];

/** Refuses an unsupported item, which the page "More" would silently leave out. */
export function checkItemName(file: string, { name: nameSource, control, action, local }: JsonMap): void {
  const name = textForm(nameSource);
  const isLocal = local !== undefined;
  const needsFile = !isLocal && (control === 'action' || control === 'info') && action === undefined;
  if ((isLocal && !localNames.includes(name)) || (needsFile && !itemNames.includes(name)))
    throw new Error(`${file}: unknown item "${name}"`);
}

/** Converts the families, and adds the types that their sources list only by model. */
export function joinFamilies(collector: SourceCollector, files: readonly (readonly [string, FamilySource])[]): JsonMap {
  const devices: JsonMap = {};
  const programs: JsonMap = {};
  for (const [file, family] of files) {
    const types = family.types.flatMap((type) => [joinType(collector, file, family, type), ...joinLines(family, type)]);
    for (const { code } of types) collector.define(file, `Type ${code as string}`);
    const group = family.code >> 12 === 2 ? programs : devices;
    group[family.class] = { class: family.class, name: collector.replaceTexts(file, family.name), types };
  }
  return { devices, programs };
}

const codeOf = (family: FamilySource, model: string) => `0x0${family.code.toString(16).toUpperCase()}${model}`;

const entriesIn = ({ groups }: JsonMap) => (groups as JsonMap[][]).flat();

function joinType(collector: SourceCollector, file: string, family: FamilySource, type: TypeSource): JsonMap {
  const icon = type.icon ?? family.icon;
  collector.useIcon(file, icon);
  const names = { name: family.name.singular, variant: type.variant, icon };
  const config = collector.replaceTexts(file, { ...names, ...family.config, ...type.config }) as JsonMap;
  const entry = collector.replaceTexts(file, {
    code: codeOf(family, type.model),
    config,
    widgetPresets: type.presets ?? family.presets,
    dashboard: type.dashboard,
    graphView: type.graphView,
  }) as JsonMap;
  checkType(file, config, entry);
  return entry;
}

/** Refuses parts of a type that the app doesn't know, and settings that write the same value. */
function checkType(file: string, config: JsonMap, entry: JsonMap): void {
  const settings = mapsIn(config, 'settings').flatMap(entriesIn);
  const controls = settings.map((setting) => parseControl(setting, (key) => key));
  const unknownPart = unknownInTile(config, entry) ?? controls.map(unknownInControl).find(Boolean);
  if (unknownPart) throw new Error(`${file}: unknown ${unknownPart}`);
  const paths = controls.flatMap(writtenPaths);
  const duplicate = paths.find((path, index) => paths.indexOf(path) < index);
  if (duplicate) throw new Error(`${file}: two settings write "${duplicate}"`);
}

/** The known presets of a kind of tile, by prefix: "boilerGauge" belongs to "boiler". */
const presetsOf = (kind: WidgetKind): unknown[] =>
  Object.entries(presets).flatMap(([name, preset]) => (name.startsWith(kind) ? preset : []));

function unknownInTile(config: JsonMap, entry: JsonMap): string | undefined {
  const widget = mapIn(config, 'widget');
  if (!widget) return undefined;
  const kind = widgetKindIn(widget);
  if (!kind) return `kind of tile "${textForm(widget.kind)}"`;
  const knownPresets = presetsOf(kind);
  const unknownPreset = mapsIn(entry, 'widgetPresets').find(
    ({ preset }) => knownPresets.length && !knownPresets.includes(preset),
  );
  return unknownPreset && `preset ${textForm(unknownPreset.preset)} of the tile "${kind}"`;
}

function unknownInControl(control: Control): string | undefined {
  if (control.kind === 'unknown') return `kind of setting "${control.name}"`;
  if (control.kind === 'select' && control.confirm && !confirmations.includes(control.confirm))
    return `question "${control.confirm}"`;
  if (control.kind === 'action' && !buttonActions.includes(control.action)) return `action "${control.action}"`;
  return undefined;
}

function writtenPaths(control: Control): string[] {
  if (control.kind === 'range') return [control.lower, control.upper].flatMap((handle) => handle?.path ?? []);
  if (control.kind === 'geolocation') return [control.latitudePath, control.longitudePath];
  return 'path' in control && control.kind !== 'readout' ? [control.path] : [];
}

/** The same equipment on other controller lines, which shares the description of its base type. */
function joinLines(family: FamilySource, type: TypeSource): JsonMap[] {
  const base = codeOf(family, type.model);
  const older = Object.entries(type.generations ?? {});
  return [
    ...modelsIn(type.lines).map((model) => ({ code: codeOf(family, model), config: base, legacy: { base } })),
    ...older.map(([generation, model]) => ({
      code: codeOf(family, model),
      config: base,
      legacy: { base, generation },
    })),
  ];
}

/** Expands "006-00B 01B" to 006, 007 … 00B, 01B. */
function modelsIn(lines = ''): string[] {
  return lines.split(' ').flatMap((range) => {
    const [first = 0, last = first] = range.split('-').map((model) => Number.parseInt(model, 16));
    const models = range ? Array.from({ length: last - first + 1 }, (_, index) => first + index) : [];
    return models.map((model) => model.toString(16).toUpperCase().padStart(3, '0'));
  });
}
