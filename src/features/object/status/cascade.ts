import { objectStatus } from '../../../core/catalog/binding/status';
import { isJsonMap, type Json } from '../../../core/json/json';
import type { CloudObject } from '../../../core/objects/cloudObject';

const hasNumbers = (value: Json | undefined) =>
  Array.isArray(value) && value.some((item) => typeof item === 'number' && item > 0);

/** Whether several boilers of a heating programme take turns. */
export function hasCascade(object: CloudObject): boolean {
  const circuits = object.valueAt('settings.cascade.circuits');
  return (
    // The state comes before the settings.
    (!object.areSettingsLoaded && objectStatus(object).name === 'cascadeOperation') ||
    [true, 1, 'true', '1'].includes(object.valueAt('settings.cascade.enabled') as string) ||
    (isJsonMap(circuits) && Object.entries(circuits).some(([number, one]) => Number(number) >= 1 && isJsonMap(one))) ||
    hasNumbers(circuits) ||
    hasNumbers(object.valueAt('settings.cascade.order')) ||
    hasNumbers(object.valueAt('dashboard.cascade.order'))
  );
}
