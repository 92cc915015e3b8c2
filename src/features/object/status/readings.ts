import { isMetricShown, linkedObject, numberAt } from '../../../core/catalog/binding/metrics';
import { objectStatus } from '../../../core/catalog/binding/status';
import { hasValue, relatedObject } from '../../../core/catalog/binding/values';
import { currentCatalog } from '../../../core/catalog/catalog';
import {
  type LabelMetric,
  type Metric,
  pageMetrics,
  type RangeMetric,
  type ValueMetric,
} from '../../../core/catalog/readings';
import { isJsonMap, type Json } from '../../../core/json/json';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText, hasCatalogText } from '../../../core/texts/catalogTexts';
import { decodeCharacters } from '../../../core/texts/characters';
import { readableNumber } from '../../../core/texts/readableNumber';
import { isGlued, withUnit } from '../../../ui/fields/number';
import { plainMembers, plainText } from '../plainText';
import { hasCascade } from './cascade';

/** One value that an object reports, as text. */
export interface Reading {
  /** The path of the value. */
  id: string;
  caption: string;
  /** Details for the caption, shown on a tap. */
  hint?: string;
  /** The target of the value. */
  target?: string;
  value: Amount | readonly [min: Amount, max: Amount];
}

export interface Amount {
  text: string;
  unit?: string;
  /** Whether the text is a placeholder. */
  isMissing?: boolean;
}

/** Several values under one caption. */
export interface ReadingList {
  id: string;
  caption: string;
  entries: readonly { label?: string; text?: string; details?: string }[];
}

type ShownMetric = ValueMetric | LabelMetric | RangeMetric;

export const lastMessage = 'network.gsm.last_message';
const onlyDashes = /^[-–—]+$/;

/** The readings of an object's page in the order of the catalog: single ones, and lists of them. */
export function readingsOf(object: CloudObject): { single: Reading[]; lists: ReadingList[] } {
  const metrics = currentCatalog().view(object.type, pageMetrics);
  const shownMetrics = metrics.filter(
    (metric): metric is ShownMetric => metric.kind !== 'icons' && isShown(object, metric),
  );
  const single: Reading[] = [];
  const lists: ReadingList[] = [];
  for (const metric of shownMetrics) {
    const heading = { id: metric.paths[0]!, caption: captionOf(object, metric) };
    const entries = entriesOf(object, metric);
    if (entries) lists.push({ ...heading, entries });
    else
      single.push({
        ...heading,
        hint: hintOf(object, metric),
        target: targetOf(object, metric),
        value: valueOf(object, metric),
      });
  }
  return { single, lists };
}

/** Whether the GSM module reports a fault. */
export const isGsmDown = (object: CloudObject) => (numberAt(object, 'network.gsm.state') ?? 0) !== 0;

function isShown(object: CloudObject, metric: ShownMetric): boolean {
  const { cascadeConfigured, paths, hideOnNull } = metric;
  if (cascadeConfigured !== undefined && cascadeConfigured !== hasCascade(object)) return false;
  if (!isMetricShown(object, metric)) return false;
  const isLastMessage = paths[0] === lastMessage && paths.length === 1;
  if (isLastMessage && !hasMessage(object) && (hideOnNull || isGsmDown(object))) return false;
  return !hideOnNull || hasAllValues(object, metric);
}

function hasMessage(object: CloudObject): boolean {
  const message = object.valueAt(lastMessage);
  return typeof message === 'string' && message !== '' && !onlyDashes.test(message);
}

function hasAllValues(object: CloudObject, metric: ShownMetric): boolean {
  const { paths, childrenTone } = metric;
  if (childrenTone !== undefined) return readValue(object, metric, paths[0]!) !== undefined;
  return paths.every((path, at) => {
    const source = at === 0 ? linkedObject(object, metric.object) : object;
    return source !== undefined && hasValue(source, path) && source.valueAt(path) !== null;
  });
}

/** The value at a metric's path, in the object or a linked one. */
function readValue(
  object: CloudObject,
  { paths, childrenTone, object: link }: ShownMetric,
  path: string,
): Json | undefined {
  if (path === paths[0] && childrenTone !== undefined) return countChildren(object, object.valueAt(path), childrenTone);
  if (path === paths[0] && link) return linkedObject(object, link)?.valueAt(path);
  // An offline controller's last signal is no longer valid.
  if (/^network\.(wifi|gsm)\./.test(path) && objectStatus(object).name === 'noConnection') {
    if (path.endsWith('.level.bars')) return 0;
    if (path.endsWith('.state')) return 1;
  }
  return object.valueAt(path);
}

function countChildren(object: CloudObject, ids: Json | undefined, tone: string): number | undefined {
  if (!Array.isArray(ids)) return undefined;
  const children = ids.flatMap((id) => (Number.isInteger(id) ? (relatedObject(object, Number(id)) ?? []) : []));
  if (ids.length && !children.length) return undefined;
  return children.filter((child) => objectStatus(child).tone === tone).length;
}

function captionOf(object: CloudObject, { caption, captionPath }: Metric): string {
  return textAt(object, captionPath) ?? caption;
}

function unitOf(object: CloudObject, metric: ShownMetric): string | undefined {
  return textAt(object, metric.unitPath) ?? ('unit' in metric ? metric.unit : undefined);
}

function textAt(object: CloudObject, path: string | undefined): string | undefined {
  const text = path && object.valueAt(path);
  return typeof text === 'string' && text ? decodeCharacters(text) : undefined;
}

function valueOf(object: CloudObject, metric: ShownMetric): Reading['value'] {
  const [first, last] = metric.paths.map((path) => readValue(object, metric, path));
  if (metric.kind === 'range') return [endOf(object, metric, first), endOf(object, metric, last)];
  const addend =
    metric.kind !== 'labels' && metric.addPath ? Number(readValue(object, metric, metric.addPath)) || 0 : 0;
  return amountOf(object, metric, typeof first === 'number' ? first + addend : first);
}

function amountOf(object: CloudObject, metric: ShownMetric, value: Json | undefined): Amount {
  if (metric.kind === 'labels') return { text: labelOf(metric, value) };
  if (value == null && 'missing' in metric && metric.missing) return { text: metric.missing, isMissing: true };
  const text = formatValue(metric, value);
  return text === '—' ? { text } : { text, unit: unitOf(object, metric) };
}

/** An end of a range. Degrees and percents are as large as the number. */
function endOf(object: CloudObject, metric: RangeMetric, value: Json | undefined): Amount {
  const { text, unit = '' } = amountOf(object, metric, value);
  return isGlued(unit) ? { text: text + unit } : { text, unit };
}

function formatValue({ kind, precision }: ValueMetric | RangeMetric, value: Json | undefined): string {
  if (kind === 'text') return typeof value === 'string' && !onlyDashes.test(value) ? plainText(value) : '—';
  return typeof value === 'number' && precision !== undefined
    ? readableNumber(value.toFixed(precision))
    : plainText(value);
}

const labelOf = ({ labels }: LabelMetric, value: Json | undefined) =>
  (value == null ? undefined : labels.get(keyOf(value))) ?? '';
const keyOf = (value: Json) => (typeof value === 'boolean' ? String(Number(value)) : String(value));

/** The entries of a metric with a list or map. */
function entriesOf(object: CloudObject, metric: ShownMetric): ReadingList['entries'] | undefined {
  const value = metric.paths.length === 1 ? readValue(object, metric, metric.paths[0]!) : undefined;
  if (typeof value !== 'object' || value === null) return undefined;
  const entry = (item: Json) => {
    if (isJsonMap(item)) return { details: plainMembers(item) };
    if (Array.isArray(item)) return { text: plainText(item) };
    const { text, unit } = amountOf(object, metric, item);
    return { text: withUnit(text || '—', unit) };
  };
  if (Array.isArray(value)) return value.map(entry);
  return Object.entries(value).map(([key, item]) => ({ label: decodeCharacters(key), ...entry(item) }));
}

function targetOf(object: CloudObject, metric: ShownMetric): string | undefined {
  if (!('targetPath' in metric) || !metric.targetPath) return undefined;
  const target = object.valueAt(metric.targetPath);
  // While the target loads, its line is reserved.
  if (typeof target !== 'number') return object.areSettingsLoaded ? undefined : '\u00a0';
  const text = readableNumber(target.toFixed(Number.isInteger(target) ? 0 : (metric.precision ?? 1)));
  const unit = unitOf(object, metric);
  return metric.targetCaption.replaceAll('{value}', () => (unit ? `${text} ${unit}` : text));
}

function hintOf(object: CloudObject, metric: ShownMetric): string | undefined {
  const { setpointHint, hint } = metric;
  if (setpointHint) return setpointHintText(object, setpointHint);
  if (!hint || metric.kind !== 'labels') return undefined;
  const value = object.valueAt(hint.path);
  const label = value != null && keyOf(value) === hint.equals ? metric.labels.get(hint.equals) : undefined;
  return label && `${hint.caption}: ${label}`;
}

/** What the setpoint regulates, and where it comes from. The object has a code for each. */
function setpointHintText(object: CloudObject, paths: { target: string; source: string }): string | undefined {
  const textOf = (keyPrefix: string, path: string) => {
    const code = Number(object.valueAt(path));
    const key = keyPrefix + Math.trunc(code);
    return code > 0 && hasCatalogText(key) ? catalogText(key) : undefined;
  };
  const target = textOf('app.setpointTarget', paths.target);
  const source = textOf('app.setpointDescription', paths.source);
  const lines = [target && catalogText('app.setpointTargetLine', { target }), source];
  return lines.filter(Boolean).join('\n') || undefined;
}
