import type { MapOptions } from 'maplibre-gl';
import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import type { Language } from '../../core/texts/language';
import { buildSettings } from '../../platform/buildSettings';
import type { Http } from '../../platform/http';

type MapStyle = NonNullable<MapOptions['style']>;

export interface MapLook {
  isDark: boolean;
  /** From 1, the default, to 3. */
  contrast: number;
  language: Language;
}

/** Whether this build has maps; without them, places are typed. */
export const hasMaps = buildSettings.map !== undefined;

const styleTimeout = 25_000;

export async function loadMapStyle(http: Http, look: MapLook): Promise<MapStyle> {
  const url = buildSettings.map!.replace('{style}', styleName(look));
  const { status, body } = await http({ url, method: 'GET', signal: AbortSignal.timeout(styleTimeout) });
  if (status !== 200) throw new Error(`Status ${status}`);
  const style: unknown = await new Response(body).json();
  if (!isJsonMap(style)) throw new Error('No style');
  return readStyle(style, url, look.language) as unknown as MapStyle;
}

export function styleName({ isDark, contrast }: Pick<MapLook, 'isDark' | 'contrast'>): string {
  if (isDark) return contrast === 3 ? 'dark' : 'fiord';
  return contrast === 2 ? 'bright' : contrast === 3 ? 'positron' : 'liberty';
}

/** Resolves the URLs of a style, and puts its labels into the language if the map has it. */
export function readStyle(style: JsonMap, url: string, language: Language): JsonMap {
  const absolute = (address: Json) => (typeof address === 'string' ? absoluteUrl(address, url) : address);
  const { sources, layers, glyphs, sprite } = style;
  const sourceOf = (source: Json): Json => {
    if (!isJsonMap(source)) return source;
    const resolved = { ...source };
    if (source.url !== undefined) resolved.url = absolute(source.url);
    if (source.data !== undefined) resolved.data = absolute(source.data);
    if (Array.isArray(source.tiles)) resolved.tiles = source.tiles.map(absolute);
    return resolved;
  };
  const layerOf = (layer: Json): Json => {
    if (!isJsonMap(layer) || !isJsonMap(layer.layout) || layer.layout['text-field'] === undefined) return layer;
    return { ...layer, layout: { ...layer.layout, 'text-field': inLanguage(layer.layout['text-field'], language) } };
  };
  const spriteOf = (item: Json): Json => (isJsonMap(item) ? { ...item, url: absolute(item.url ?? null) } : item);
  const resolved = { ...style };
  if (isJsonMap(sources))
    resolved.sources = Object.fromEntries(Object.entries(sources).map(([name, source]) => [name, sourceOf(source)]));
  if (Array.isArray(layers)) resolved.layers = layers.map(layerOf);
  if (glyphs !== undefined) resolved.glyphs = absolute(glyphs);
  if (sprite !== undefined) resolved.sprite = Array.isArray(sprite) ? sprite.map(spriteOf) : absolute(sprite);
  return resolved;
}

/** Resolves a URL and keeps its placeholders, such as "{z}". */
const absoluteUrl = (address: string, base: string) =>
  new URL(address, base).href.replaceAll('%7B', '{').replaceAll('%7D', '}');

function inLanguage(field: Json, language: Language): Json {
  // An expression that depends on the zoom must stay outermost.
  if (Array.isArray(field) && field[0] === 'step')
    return field.map((part, at) => (at >= 2 && at % 2 === 0 ? inLanguage(part, language) : part));
  if (!/["{]name/.test(JSON.stringify(field))) return field;
  return ['coalesce', ['get', `name:${language}`], Array.isArray(field) ? field : ['get', 'name']];
}
