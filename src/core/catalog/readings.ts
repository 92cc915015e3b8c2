import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { logLine } from '../log/logLine';
import { labelText } from '../texts/catalogTexts';
import type { TypeView } from './catalog';
import { type Condition, parseConditions, parseRule, type Rule } from './conditions';
import type { TextOf } from './controls';
import { integerIn, mapIn, mapsIn, numberIn, textForm, textsIn, textFormIn } from './members';

/** The properties that all readings have. */
interface Reading {
  paths: readonly string[];
  caption: string;
  /** Path of the object's own caption. */
  captionPath?: string;
  unitPath?: string;
  conditions: readonly Condition[];
  rule?: Rule;
  /** Path of a setting that must refer to a sensor. */
  sensor?: string;
  hideOnNull: boolean;
  /** Path of the id of another object, from which the value is read. */
  object?: string;
  /** Counts the children whose state has this tone. */
  childrenTone?: string;
  /** Shown only with (true), or only without (false), a cascade. */
  cascadeConfigured?: boolean;
  setpointHint?: { target: string; source: string };
  hint?: { path: string; equals: string; caption: string };
  isOnTile: boolean;
}

export interface ValueMetric extends Reading {
  kind: 'value' | 'text';
  unit?: string;
  precision?: number;
  /** The text shown while there is no value. */
  missing?: string;
  /** Path of a number to add. */
  addPath?: string;
  targetPath?: string;
  targetCaption: string;
}

export interface RangeMetric extends Reading {
  kind: 'range';
  unit?: string;
  precision?: number;
}

export interface LabelMetric extends Reading {
  kind: 'labels';
  labels: ReadonlyMap<string, string>;
}

/** A row of icons. Each is lit while one of its paths has the right value. */
export interface IconMetric extends Reading {
  kind: 'icons';
  icons: readonly ModeIcon[];
}

export interface ModeIcon {
  icon: string;
  caption: string;
  paths: readonly string[];
  /** The value that lights the icon. The default is true. */
  equals?: number;
  conditions: readonly Condition[];
  isPageOnly: boolean;
}

/** A reading that the tiles and the page of a type show. */
export type Metric = ValueMetric | RangeMetric | LabelMetric | IconMetric;

/** The readings of a type as its config lists them. */
export const tileMetrics: TypeView<readonly Metric[]> = {
  empty: [],
  build: (config, { text }) => {
    const onTile = tilePaths(config);
    const metrics = mapsIn(config, 'metrics').map((metric) => parseMetric(metric, text, onTile));
    const icons = mapsIn(config, 'modes').map((mode) => parseIcon(mode, text));
    return icons.length ? [...metrics, iconRow(icons)] : metrics;
  },
};

/** The readings of a type's page, from the page's own list if it has a valid one. */
export const pageMetrics: TypeView<readonly Metric[]> = {
  empty: [],
  build: (config, source) => {
    try {
      const page = mapIn(source.entry, 'dashboard');
      if (page) return parsePage(page, config, source.text);
    } catch (error) {
      logLine(`Catalog readings of type ${source.code}: ${error}`);
    }
    return tileMetrics.build(config, source);
  },
};

const tilePaths = (config: JsonMap) => new Set(textsIn(mapIn(config, 'widget') ?? {}, 'metrics'));

function parseMetric(source: JsonMap, text: TextOf, onTile: ReadonlySet<string>, rule?: Rule): Metric {
  const label = (value: Json | undefined) => labelText(value, text);
  const path = textFormIn(source, 'path') ?? '';
  const maxPath = textFormIn(source, 'maxPath');
  const setpointHint = mapIn(source, 'setpointHint');
  const hint = mapIn(source, 'hint');
  const reading = {
    paths: [path],
    caption: label(source.caption),
    captionPath: textFormIn(source, 'captionPath'),
    unitPath: textFormIn(source, 'unitPath'),
    conditions: parseConditions(source),
    rule,
    sensor: textFormIn(source, 'sensor') ?? sensorOf(rule),
    hideOnNull: source.hideOnNull === true,
    object: textFormIn(source, 'object'),
    childrenTone: textFormIn(source, 'childrenTone'),
    cascadeConfigured: typeof source.cascadeConfigured === 'boolean' ? source.cascadeConfigured : undefined,
    setpointHint: setpointHint && { target: textForm(setpointHint.target), source: textForm(setpointHint.source) },
    hint: hint && { path: textForm(hint.path), equals: textForm(hint.equals), caption: label(hint.caption) },
    isOnTile: onTile.has(path),
  };
  if (Array.isArray(source.labels)) {
    const labels = mapsIn(source, 'labels').map((item) => [textForm(item.value), label(item.label ?? item)] as const);
    return { ...reading, kind: 'labels', labels: new Map(labels), isOnTile: false };
  }
  const unit = label(source.unit) || undefined;
  const precision = integerIn(source, 'precision');
  if (maxPath !== undefined)
    return { ...reading, kind: 'range', paths: [path, maxPath], unit, precision, isOnTile: false };
  const isText = source.text === true;
  return {
    ...reading,
    kind: isText ? 'text' : 'value',
    unit,
    precision: isText ? undefined : precision,
    missing: source.missing == null ? undefined : label(source.missing),
    addPath: textFormIn(source, 'addPath'),
    targetPath: textFormIn(source, 'targetPath'),
    targetCaption: label(source.targetCaption ?? 'app.metricTarget'),
  };
}

function sensorOf(rule: Rule | undefined): string | undefined {
  if (!rule || rule.sensor !== undefined) return rule?.sensor;
  for (const inner of rule.innerRules) {
    const sensor = sensorOf(inner);
    if (sensor !== undefined) return sensor;
  }
  return undefined;
}

const iconNames: Readonly<Record<string, string>> = {
  burner: 'flame',
  heating: 'radiator',
  dhw: 'faucet',
  circulation: 'pump',
};

function parseIcon(source: JsonMap, text: TextOf): ModeIcon {
  const icon = textForm(source.icon);
  return {
    icon: Object.hasOwn(iconNames, icon) ? iconNames[icon]! : icon,
    caption: labelText(source.caption, text),
    paths: Array.isArray(source.path) ? textsIn(source, 'path') : [textForm(source.path)],
    equals: numberIn(source, 'equals'),
    conditions: parseConditions(source),
    isPageOnly: source.pageOnly === true,
  };
}

const iconRow = (icons: readonly ModeIcon[], rule?: Rule): IconMetric => ({
  kind: 'icons',
  icons,
  paths: icons.flatMap((icon) => icon.paths),
  caption: '',
  conditions: [],
  rule,
  hideOnNull: false,
  isOnTile: false,
});

/** Members that a page's metric inherits from the config's metric with the same path. */
const inheritedMembers = ['maxPath', 'text', 'addPath', 'childrenTone', 'cascadeConfigured', 'object'];

function parsePage(page: JsonMap, config: JsonMap, text: TextOf): Metric[] {
  const onTile = tilePaths(config);
  const bases = new Map(mapsIn(config, 'metrics').map((metric) => [metric.path, metric]));
  const modes = mapsIn(config, 'modes');
  const metrics = mapsIn(page, 'metrics').map((source) => {
    const base = bases.get(source.path) ?? {};
    const metric: JsonMap = { ...source, hideOnNull: source.whenEmpty === 'не показывается' };
    for (const name of inheritedMembers) if (!(name in source) && name in base) metric[name] = base[name]!;
    if (isJsonMap(source.whenEmpty)) metric.missing = source.whenEmpty.text ?? null;
    if (isJsonMap(source.target)) {
      metric.targetPath = source.target.path ?? null;
      metric.targetCaption = source.target.caption ?? '';
    }
    return parseMetric(metric, text, onTile, shownWhen(source));
  });
  const icons = mapsIn(page, 'icons').map((source) => {
    const equals = modes.find((mode) => mode.icon === source.icon)?.equals;
    return iconRow(
      [parseIcon({ ...source, path: source.paths ?? [], equals: equals ?? null }, text)],
      shownWhen(source),
    );
  });
  return [...metrics, ...icons];
}

function shownWhen(source: JsonMap): Rule | undefined {
  return isJsonMap(source.shownWhen) ? parseRule(source.shownWhen) : undefined;
}
