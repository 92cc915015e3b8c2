import { isJsonMap, type JsonMap } from '../json/json';
import { glyphs } from './glyphs';
import { baseOf } from './typeFacts';

const universal = 'qci-universal-block';

/**
 * The icon of a type. Falls back to the icon of its base type, its family and its class. A family without an entry uses
 * that of its first type. Undefined if none of these is in the catalog.
 */
export function resolveIcon(
  types: ReadonlyMap<number, JsonMap>,
  objectIcons: JsonMap,
  type: number,
): string | undefined {
  const firstOf = (family: number) => [...types].find(([code]) => code - (code % 0x1000) === family)?.[1];
  const visited = new Set<number>();
  let isKnown = false;
  const resolve = (code: number): string | undefined => {
    if (visited.has(code)) return undefined;
    visited.add(code);
    const entry = types.get(code) ?? firstOf(code);
    if (entry) {
      isKnown = true;
      const base = baseOf(entry);
      const icon = ownGlyph(entry, objectIcons) ?? (base === undefined ? undefined : resolve(base));
      if (icon) return icon;
    }
    return resolve(code - (code % 0x1000)) ?? resolve(code - (code % 0x1000000));
  };
  return resolve(type) ?? (isKnown ? universal : undefined);
}

function ownGlyph(entry: JsonMap, objectIcons: JsonMap): string | undefined {
  const name = isJsonMap(entry.config) ? entry.config.icon : undefined;
  const icon = typeof name === 'string' && Object.hasOwn(objectIcons, name) ? objectIcons[name] : undefined;
  if (!isJsonMap(icon) || icon.fallback === true || typeof icon.glyph !== 'string') return undefined;
  return glyphs.has(icon.glyph) ? `qci-${icon.glyph}` : undefined;
}
