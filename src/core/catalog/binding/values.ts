import { readJsonPath, valueIn } from '../../json/read';
import type { CloudObject } from '../../objects/cloudObject';
import { runningCatalog } from '../catalog';
import { type Condition, conditionHolds } from '../conditions';
import type { Control } from '../controls';
import { type CatalogEntry, settingsSections, tileControls } from '../settings';

/** Whether the object has a value at a path, be it null, or will have one once a change has gone through. */
export function hasValue(object: CloudObject, path: string): boolean {
  const { circuits } = object;
  if (circuits?.holds(path)) return circuits.first !== undefined && hasValue(circuits.first, path);
  return object.control?.pendingAt(path) !== undefined || valueIn(object.ownJson, path) !== undefined;
}

/** An object that a setting names by its id. */
export function relatedObject(object: CloudObject, id: number): CloudObject | undefined {
  const find = (objects: readonly CloudObject[] = []) => objects.find((other) => other.id === id);
  const inCircuit = object.circuits?.isDelegating ? find(object.circuits.first?.relatedObjects) : undefined;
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

/** Whether the object has any of the values that decide which of the options are offered. */
export function canDecide(object: CloudObject, options: readonly { conditions: readonly Condition[] }[]): boolean {
  const paths = options.flatMap(({ conditions }) => conditions.flatMap(pathsOf));
  return !paths.length || paths.some((path) => hasValue(object, path));
}

function pathsOf(condition: Condition): string[] {
  return 'conditions' in condition ? condition.conditions.flatMap(pathsOf) : [condition.path];
}

/** Whether a setting names a sensor or another source, and the object's settings offer it at present. */
export function isSourceConfigured(object: CloudObject, path: string): boolean {
  const value = object.valueAt(path) ?? null;
  const named = [value, readJsonPath(['main'], value, 'number'), readJsonPath(['reserve'], value, 'number')];
  if (!named.some((id) => typeof id === 'number' && id > 0)) return false;
  const offers = entriesOf(object).filter(
    ({ control }) => control.kind === 'object' && `${control.path}.`.startsWith(`${path}.`),
  );
  return offers.length === 0 || offers.some(({ conditions }) => conditionsHold(object, conditions));
}

/** Every control that the catalog gives an object: those of its tile, then its settings. */
export function controlsOf(object: CloudObject): Control[] {
  const onTile = runningCatalog()?.view(object.type, tileControls) ?? [];
  return [...onTile, ...entriesOf(object).map(({ control }) => control)];
}

function entriesOf(object: CloudObject): CatalogEntry[] {
  const sections = runningCatalog()?.view(object.type, settingsSections) ?? [];
  return sections.flatMap((section) => section.groups.flat());
}
