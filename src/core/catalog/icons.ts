import { isJsonMap, type JsonMap } from '../json/json';
import { glyphs } from './glyphs';
import { baseOf } from './typeFacts';

const universal = 'qci-universal-block';

/**
 * The icon of a type, else of the type it was made from, else of its family, else of its class. A family that has no
 * entry of its own looks like its first type.
 * Undefined when nothing on that way is known.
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
