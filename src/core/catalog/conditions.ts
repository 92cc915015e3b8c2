import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { typeCode } from '../model/typeCode';
import { CatalogFormatError, mapsIn, textForm, textIn, textFormIn } from './members';

/** A test on an object's values that shows or hides something. */
export type Condition =
  | { test: 'any' | 'all'; conditions: readonly Condition[] }
  | { test: 'in' | 'notIn'; path: string; texts: readonly string[] }
  | { test: 'set' | 'present' | 'empty'; path: string; expected: boolean }
  | { test: 'objectClass'; path: string; classes: readonly number[] };

/** The data of an object that conditions test. */
export interface ConditionSource {
  valueAt(path: string): Json | undefined;
  hasValue(path: string): boolean;
  /** The type code of a related object. */
  typeOf(id: number): number | undefined;
}

const always: Condition = { test: 'all', conditions: [] };

/** Parses "visibleWhen" and "visibleIf" of any catalog entry. */
export function parseConditions(source: JsonMap): Condition[] {
  const when = source.visibleWhen;
  const conditions: Condition[] = [];
  if (isJsonMap(when))
    conditions.push({ test: 'in', path: textFormIn(when, 'path') ?? '', texts: [textForm(when.equals)] });
  if (typeof when === 'string') conditions.push({ test: 'present', path: when, expected: true });
  return [...conditions, ...parseEach(mapsIn(source, 'visibleIf'))];
}

const parseEach = (sources: Json[]) =>
  sources.flatMap((source) => (isJsonMap(source) ? (parseCondition(source) ?? []) : []));

function parseCondition(source: JsonMap): Condition | undefined {
  if (Array.isArray(source.any)) return { test: 'any', conditions: parseEach(source.any) };
  if (Array.isArray(source.all)) return { test: 'all', conditions: parseEach(source.all) };
  const path = textFormIn(source, 'path') ?? '';
  for (const test of ['in', 'notIn'] as const) {
    const texts = source[test];
    if (texts != null) return Array.isArray(texts) ? { test, path, texts: texts.map(textForm) } : always;
  }
  for (const test of ['set', 'present', 'empty'] as const) {
    const expected = source[test];
    if (typeof expected === 'boolean') return { test, path, expected };
  }
  if (!Array.isArray(source.objectClass)) return undefined;
  const classes = source.objectClass.map((item) => {
    if (typeof item !== 'number') throw new CatalogFormatError('Catalog member "objectClass" is not a list of numbers');
    return Math.trunc(item);
  });
  return { test: 'objectClass', path, classes };
}

export function conditionHolds(condition: Condition, source: ConditionSource): boolean {
  if ('conditions' in condition) {
    const holds = (inner: Condition) => conditionHolds(inner, source);
    return condition.test === 'any' ? condition.conditions.some(holds) : condition.conditions.every(holds);
  }
  const { path } = condition;
  const value = source.valueAt(path);
  switch (condition.test) {
    case 'present':
      return condition.expected === source.hasValue(path);
    case 'empty':
      return condition.expected === (value == null || value === 0);
    case 'set':
      return condition.expected === isPositive(value);
    case 'objectClass': {
      const type = isPositive(value) ? source.typeOf(Math.trunc(value)) : undefined;
      return type !== undefined && condition.classes.includes(typeCode(type).family);
    }
    default: {
      const text = source.hasValue(path) ? textForm(value) : 'undefined';
      return condition.texts.includes(text) === (condition.test === 'in');
    }
  }
}

/** Conditions that can also require a configured sensor, with nested rules. */
export interface Rule {
  conditions: readonly Condition[];
  /** Path of the setting that refers to the sensor. */
  sensor?: string;
  innerRules: readonly Rule[];
}

export function parseRule(source: JsonMap): Rule {
  return {
    conditions: parseEach(mapsIn(source, 'rules')),
    sensor: textIn(source, 'sensor'),
    innerRules: mapsIn(source, 'all').map(parseRule),
  };
}

export function ruleHolds(
  rule: Rule,
  conditionsHold: (conditions: readonly Condition[]) => boolean,
  isConfigured: (path: string) => boolean,
): boolean {
  return (
    conditionsHold(rule.conditions) &&
    (rule.sensor === undefined || isConfigured(rule.sensor)) &&
    rule.innerRules.every((inner) => ruleHolds(inner, conditionsHold, isConfigured))
  );
}

const isPositive = (value: Json | undefined): value is number => typeof value === 'number' && value > 0;
