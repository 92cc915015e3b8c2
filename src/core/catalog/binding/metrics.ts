import type { Json } from '../../json/json';
import type { CloudObject } from '../../objects/cloudObject';
import { catalogIfLoaded } from '../catalog';
import { ruleHolds } from '../conditions';
import { type Metric, type ModeIcon, pageMetrics, tileMetrics, type ValueMetric } from '../readings';
import { objectStatus } from './status';
import { conditionsHold, isSourceConfigured, relatedObject } from './values';

/** Whether a metric applies to the object, judging by its settings. */
export function isMetricShown(object: CloudObject, { rule, conditions, sensor }: Metric): boolean {
  const hold = (tests: Metric['conditions']) => conditionsHold(object, tests);
  const isConfigured = (path: string) => isSourceConfigured(object, path);
  return (
    (!rule || ruleHolds(rule, hold, isConfigured)) && hold(conditions) && (sensor === undefined || isConfigured(sensor))
  );
}

/** The readings that all tiles of the object show, whatever their preset. */
export function tileMetricsOf(object: CloudObject): ValueMetric[] {
  const metrics = catalogIfLoaded()?.view(object.type, tileMetrics) ?? [];
  return metrics.filter(
    (metric): metric is ValueMetric =>
      (metric.kind === 'value' || metric.kind === 'text') &&
      metric.isOnTile &&
      isMetricShown(object, metric) &&
      !(metric.hideOnNull && object.valueAt(metric.paths[0]!) == null),
  );
}

/** The number at a path. Undefined while the device is offline. */
export function liveNumber(object: CloudObject, path: string): number | undefined {
  return objectStatus(object).name === 'noConnection' ? undefined : numberAt(object, path);
}

export function numberAt(object: CloudObject, path: string): number | undefined {
  const value = object.valueAt(path);
  return Number.isFinite(value) ? (value as number) : undefined;
}

/** The object whose id is stored at a path. Without a path, the object itself. */
export function linkedObject(object: CloudObject, path: string | undefined): CloudObject | undefined {
  if (!path) return object;
  const id = object.valueAt(path);
  if (!Number.isInteger(id) || Number(id) <= 0) return undefined;
  return id === object.id ? object : relatedObject(object, Number(id));
}

/** The coolant temperature behind the mixer of a circuit. */
export function mixedCoolant(object: CloudObject): number | undefined {
  const metric = catalogIfLoaded()
    ?.view(object.type, pageMetrics)
    .find(
      (known) =>
        (known.kind === 'value' || known.kind === 'text') &&
        (known.object === 'settings.mixer_device.id' || known.paths[0] === 'dashboard.sensors.coolant_mixer'),
    );
  if (!metric || objectStatus(object).name === 'noConnection') return undefined;
  const source = linkedObject(object, metric.object);
  return source && numberAt(source, metric.paths[0]!);
}

export function isModeOn(object: CloudObject, { paths, equals }: ModeIcon): boolean {
  const isLit = (value: Json | undefined) => (equals === undefined ? value === true || value === 1 : value === equals);
  return paths.some((path) => isLit(object.valueAt(path)));
}

/** The modes that apply to the object. All of the type's modes if the object's settings aren't loaded, as in lists. */
export function modesOf(object: CloudObject, place: 'tile' | 'page'): ModeIcon[] {
  const metrics = catalogIfLoaded()?.view(object.type, place === 'tile' ? tileMetrics : pageMetrics) ?? [];
  const icons = metrics.flatMap((metric) =>
    metric.kind === 'icons' && isMetricShown(object, metric) ? metric.icons : [],
  );
  const iconsHere = place === 'tile' ? icons.filter(({ isPageOnly }) => !isPageOnly) : icons;
  const hasSettings = object.ownJson.settings != null;
  return hasSettings ? iconsHere.filter(({ conditions }) => conditionsHold(object, conditions)) : iconsHere;
}
