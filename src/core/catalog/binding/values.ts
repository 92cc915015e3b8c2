import { readJsonPath, valueIn } from '../../json/read';
import type { CloudObject } from '../../objects/cloudObject';
import { catalogIfLoaded } from '../catalog';
import { type Condition, conditionHolds } from '../conditions';
import { type Control, tileControls } from '../controls';
import { type CatalogEntry, settingsSections } from '../settings';

/** Whether the object has a value at a path, even null, or a pending change to it. */
export function hasValue(object: CloudObject, path: string): boolean {
  const { circuits } = object;
  if (circuits?.holds(path)) return circuits.firstCircuit !== undefined && hasValue(circuits.firstCircuit, path);
  return object.control?.pendingAt(path) !== undefined || valueIn(object.ownJson, path) !== undefined;
}

/** Finds an object to which a setting refers by id. */
export function relatedObject(object: CloudObject, id: number): CloudObject | undefined {
  const find = (objects: readonly CloudObject[] = []) => objects.find((other) => other.id === id);
  const inCircuit = object.circuits?.isDelegating ? find(object.circuits.firstCircuit?.relatedObjects) : undefined;
  return inCircuit ?? find(object.relatedObjects);
}

export function conditionsHold(object: CloudObject, conditions: readonly Condition[]): boolean {
  const source = {
    valueAt: (path: string) => object.valueAt(path),
    hasValue: (path: string) => hasValue(object, path),
    typeOf: (id: number) => relatedObject(object, id)?.type,
  };
  return conditions.every((condition) => conditionHolds(condition, source));
}

/** Whether the object has any of the values on which the options depend, if they do. */
export function canDecide(object: CloudObject, options: readonly { conditions: readonly Condition[] }[]): boolean {
  const paths = options.flatMap(({ conditions }) => conditions.flatMap(pathsOf));
  return !paths.length || paths.some((path) => hasValue(object, path));
}

function pathsOf(condition: Condition): string[] {
  return 'conditions' in condition ? condition.conditions.flatMap(pathsOf) : [condition.path];
}

/** Whether a setting refers to a sensor or another source, and the object's settings currently offer it. */
export function isSourceConfigured(object: CloudObject, path: string): boolean {
  const value = object.valueAt(path) ?? null;
  const ids = [value, readJsonPath(['main'], value, 'number'), readJsonPath(['reserve'], value, 'number')];
  if (!ids.some((id) => typeof id === 'number' && id > 0)) return false;
  const sourceSettings = entriesOf(object).filter(
    ({ control }) => control.kind === 'object' && `${control.path}.`.startsWith(`${path}.`),
  );
  return sourceSettings.length === 0 || sourceSettings.some(({ conditions }) => conditionsHold(object, conditions));
}

/** All controls that the catalog defines for an object: those of its tile, then its settings. */
export function controlsOf(object: CloudObject): Control[] {
  const onTile = catalogIfLoaded()?.view(object.type, tileControls) ?? [];
  return [...onTile, ...entriesOf(object).map(({ control }) => control)];
}

function entriesOf(object: CloudObject): CatalogEntry[] {
  const sections = catalogIfLoaded()?.view(object.type, settingsSections) ?? [];
  return sections.flatMap((section) => section.groups.flat());
}
