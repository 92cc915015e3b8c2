/*
 * Supplies catalog documents for tests: smallType makes one type and smallDocument sorts types
 * into families and adds the remaining members. Both spread their last argument over the result,
 * so a member given there replaces the default as a whole.
 */
import type { JsonMap } from '../json/json';
import { requiredTexts } from './requiredTexts';

const textOf = (key: string) => ({ ru: `${key} по-русски`, en: `${key} in English` });

/** For tests: the smallest valid document, with the given types and members. */
export function smallDocument(types: JsonMap[] = [], changes: JsonMap = {}): JsonMap {
  const families: JsonMap = {};
  for (const type of types) {
    // The family is the code without its last three characters: "0x2009001" belongs to "0x2009".
    const family = String(type.code).slice(0, -3);
    const known = families[family] as { types: JsonMap[] } | undefined;
    // Later types of a family join the entry that the first one created, which keeps their order.
    if (known) known.types.push(type);
    else families[family] = { class: family, name: { singular: 'one', plural: 'many' }, types: [type] };
  }
  return {
    format: 1,
    revision: { channel: 'stable', ref: 'main', commit: '0123456789ab', contentHash: 'small', builtAt: '2026-01-01' },
    states: {
      states: { 0: { name: 'noConnection', key: 'states.0' }, 7: { name: 'norm', tone: 'success', key: 'states.7' } },
    },
    i18n: {
      keys: Object.fromEntries(
        [...requiredTexts, 'states.0', 'states.7', 'one', 'many'].map((key) => [key, textOf(key)]),
      ),
    },
    icons: { objectIcons: { leak: { glyph: 'leak-sensor' }, old: { glyph: 'leak-sensor', fallback: true } } },
    objects: { devices: families },
    app: {
      minVersion: null,
      menu: { tabs: [{ key: 'main', screen: 'widgets-board', icon: 'qci-widgets', label: 'one' }] },
    },
    ...changes,
  };
}

/**
 * Members of config override the default name and icon, while those of more sit beside config.
 */
export const smallType = (code: string, config: JsonMap = {}, more: JsonMap = {}): JsonMap => ({
  code,
  config: { name: 'one', icon: 'leak', ...config },
  ...more,
});
