import { isJsonMap, type Json } from '../../json/json';
import type { TypeRules } from '../../objects/storedObject';
import { catalogIfLoaded, type TypeView } from '../catalog';
import { mapsIn, settingsIn } from '../members';
import { serviceActions } from '../serviceActions';
import { settingsSections } from '../settings';
import { mirrors } from '../typeFacts';
import { serviceKeys } from './service';

type Reference = ReturnType<TypeRules['references']>[number];

const settingMembers: TypeView<readonly string[]> = {
  empty: [],
  build: (config) => [...new Set(pathsIn(config.settings ?? null).map((path) => path.split('.')[0]!))],
};

/** All paths in a part of the catalog, including those in conditions. */
function pathsIn(part: Json): string[] {
  if (Array.isArray(part)) return part.flatMap(pathsIn);
  const members = Object.entries(isJsonMap(part) ? part : {});
  return members.flatMap(([name, value]) =>
    typeof value === 'string' && /path$/i.test(name) && value ? value : pathsIn(value),
  );
}

const references: TypeView<readonly Reference[]> = {
  empty: [],
  build: (config) =>
    settingsIn(config).flatMap((entry): Reference[] => {
      const isReference = entry.kind === 'object' || entry.kind === 'objects';
      if (!isReference || typeof entry.path !== 'string') return [];
      return [{ path: entry.path, special: mapsIn(entry, 'special').map((item): Json => item.value ?? null) }];
    }),
};

const measuredObjects: TypeView<readonly string[]> = {
  empty: [],
  build: (config) => mapsIn(config, 'metrics').flatMap(({ object }) => (typeof object === 'string' ? object : [])),
};

/** The rules for object types, as defined in the running catalog. */
export const typeRules: TypeRules = {
  mirrorOf: (type, path) => catalogIfLoaded()?.view(type, mirrors).get(path),
  hasCircuits: (type) => catalogIfLoaded()?.config(type)?.circuits != null,
  outsideSensorPaths(type) {
    if (!typeRules.hasCircuits(type)) return [];
    const sections = catalogIfLoaded()?.view(type, settingsSections) ?? [];
    const section = sections.find(({ id, isHidden }) => id === 'outsideSensors' && !isHidden);
    return section?.groups.flat().flatMap(({ control }) => ('path' in control ? control.path : [])) ?? [];
  },
  readsChildren: (type) => catalogIfLoaded()?.config(type)?.buderus != null,
  settingMembers: (type) => catalogIfLoaded()?.view(type, settingMembers) ?? [],
  references: (type) => catalogIfLoaded()?.view(type, references) ?? [],
  measuredObjects: (type) => catalogIfLoaded()?.view(type, measuredObjects) ?? [],
  serviceKeys(type, code) {
    const actions = catalogIfLoaded()?.view(type, serviceActions) ?? [];
    return actions.filter(({ command }) => command === code).flatMap(serviceKeys);
  },
};
