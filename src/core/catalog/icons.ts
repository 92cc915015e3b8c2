import { isJsonMap, type JsonMap } from '../json/json';
import { glyphs } from './glyphs';
import { baseOf } from './typeFacts';

const universal = 'qci-universal-block';

/** The icon of a type or, if it has none, of a relative. Undefined if none of them is in the catalog. */
export function resolveIcon(
  types: ReadonlyMap<number, JsonMap>,
  objectIcons: JsonMap,
  type: number,
): string | undefined {
  let isKnown = false;
  for (const entry of withRelatives(types, type)) {
    const icon = ownGlyph(entry, objectIcons);
    if (icon) return icon;
    isKnown = true;
  }
  return isKnown ? universal : undefined;
}

/** The entry of a type, then those of its base type, its family and its class, each followed by its own relatives. */
function* withRelatives(
  types: ReadonlyMap<number, JsonMap>,
  code: number,
  visited = new Set<number>(),
): Generator<JsonMap> {
  if (visited.has(code)) return;
  visited.add(code);
  // A family without an entry is represented by its first type.
  const entry = types.get(code) ?? [...types].find(([other]) => familyOf(other) === code)?.[1];
  if (entry) yield entry;
  for (const relative of [baseOf(entry), familyOf(code), code - (code % 0x1000000)])
    if (relative !== undefined) yield* withRelatives(types, relative, visited);
}

const familyOf = (code: number) => code - (code % 0x1000);

function ownGlyph(entry: JsonMap, objectIcons: JsonMap): string | undefined {
  const name = isJsonMap(entry.config) ? entry.config.icon : undefined;
  const icon = typeof name === 'string' && Object.hasOwn(objectIcons, name) ? objectIcons[name] : undefined;
  if (!isJsonMap(icon) || icon.fallback === true || typeof icon.glyph !== 'string') return undefined;
  return glyphs.has(icon.glyph) ? `qci-${icon.glyph}` : undefined;
}
