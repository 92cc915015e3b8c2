import type { Brand } from '../../core/look';

/** A colour by its lightness (0 to 1), chroma and hue in degrees. */
type Oklch = readonly [lightness: number, chroma: number, hue: number];

export const accents: Readonly<Record<string, Oklch>> = {
  red: [0.826, 0.1698, 28.81],
  pink: [0.826, 0.1698, 9.63],
  purple: [0.826, 0.1698, 321.24],
  'deep-purple': [0.826, 0.1698, 294.78],
  indigo: [0.826, 0.1698, 271.4],
  blue: [0.826, 0.1698, 248.81],
  teal: [0.826, 0.1698, 183.38],
  malachite: [0.56, 0.12, 162],
  green: [0.826, 0.1698, 144.21],
  'light-green': [0.826, 0.1698, 130.5],
  lime: [0.826, 0.1698, 114.85],
  brown: [0.826, 0.1698, 40.69],
};

const darkAccents: Readonly<Record<string, Oklch>> = { malachite: [0.74, 0.15, 162] };

const namedColours: Readonly<Record<string, string>> = {
  aqua: '#00BCD4',
  black: '#000000',
  blue: '#2196F3',
  deeppink: '#FF1493',
  gray: '#9E9E9E',
  green: '#4CAF50',
  orange: '#FF9800',
  red: '#F44336',
};

function lookUp<T>(table: Readonly<Record<string, T>>, name: string | undefined): T | undefined {
  return name !== undefined && Object.hasOwn(table, name) ? table[name] : undefined;
}

/** Returns the colour of the user's accent, or the brand's if there is none. */
export function accentColour(accent: string | undefined, isDark: boolean, brand: Brand): string {
  const colour = (isDark ? lookUp(darkAccents, accent) : undefined) ?? lookUp(accents, accent);
  if (colour) return fromOklch(colour);
  return (isDark ? brand.darkColour : undefined) ?? brand.colour;
}

/** Gives a neutral "#RRGGBB" or "#RRGGBBAA" a touch of the accent's hue, but keeps its lightness and alpha. */
export function tint(colour: string, accent?: string): string {
  const hue = lookUp(accents, accent)?.[2];
  if (hue === undefined) return colour;
  return fromOklch([lightness(colour), 0.01, hue]) + colour.slice(7);
}

/** Parses a colour name or hex text from the cloud into a valid CSS colour. Eight digits begin with the alpha. */
export function parseColour(text: string): string | undefined {
  const named = lookUp(namedColours, text);
  if (named) return named;
  const [, alpha = '', colour] = /^#?([\da-f]{2})?([\da-f]{6})$/i.exec(text) ?? [];
  return colour && `#${colour}${alpha}`.toUpperCase();
}

/** Returns black or white, whichever can be read on the colour. */
export function textOn(colour: string): string {
  const contrastWithWhite = 1.05 / (luminance(colour) + 0.05);
  return contrastWithWhite >= 4 ? '#FFFFFF' : '#111114';
}

/** The share of the accent in the background of selected elements. */
const tintStrength = 0.16;
/** The darkest background of a light page with any accent. */
const darkestPage = '#ECECEC';

/** Darkens a colour until it can be read as text on a light page, and on white tinted with the same colour. */
export function readableOnWhite(colour: string): string {
  const [l, a, b] = toOklab(colour);
  const hue = (Math.atan2(b, a) * 180) / Math.PI;
  const chroma = Math.min(Math.hypot(a, b), 0.13);
  const groundLuminance = Math.min(luminance(mixed(colour, '#FFFFFF', tintStrength)), luminance(darkestPage)) + 0.05;
  for (let lightness = Math.min(l, 0.56); ; lightness -= 0.005) {
    const text = fromOklch([lightness, chroma, hue]);
    if (groundLuminance / (luminance(text) + 0.05) >= 4.5) return text;
  }
}

/** Lightens a colour if it is too dark for text on a dark page. */
export function readableOnDark(colour: string): string {
  return luminance(colour) < 0.24 ? mixed(colour, '#FFFFFF', 0.5) : colour;
}

/** Mixes two colours like `color-mix(in srgb, …)`. */
export function mixed(colour: string, other: string, part: number): string {
  const byte = (of: string, at: number) => Number.parseInt(of.slice(at, at + 2), 16);
  const bytes = [1, 3, 5].map((at) => Math.round(part * byte(colour, at) + (1 - part) * byte(other, at)));
  return `#${bytes.map((value) => value.toString(16).padStart(2, '0')).join('')}`;
}

function channels(colour: string): [number, number, number] {
  const value = Number.parseInt(colour.slice(1, 7), 16);
  const linear = (byte: number) => {
    const x = byte / 255;
    return x <= 0.04045 ? x / 12.92 : ((x + 0.055) / 1.055) ** 2.4;
  };
  return [linear((value >> 16) & 255), linear((value >> 8) & 255), linear(value & 255)];
}

export function luminance(colour: string): number {
  const [r, g, b] = channels(colour);
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}

function lightness(colour: string): number {
  return toOklab(colour)[0];
}

function toOklab(colour: string): [number, number, number] {
  const [r, g, b] = channels(colour);
  const l = Math.cbrt(0.4122214708 * r + 0.5363325363 * g + 0.0514459929 * b);
  const m = Math.cbrt(0.2119034982 * r + 0.6806995451 * g + 0.1073969566 * b);
  const s = Math.cbrt(0.0883024619 * r + 0.2817188376 * g + 0.6299787005 * b);
  return [
    0.2104542553 * l + 0.793617785 * m - 0.0040720468 * s,
    1.9779984951 * l - 2.428592205 * m + 0.4505937099 * s,
    0.0259040371 * l + 0.7827717662 * m - 0.808675766 * s,
  ];
}

function fromOklch([lightness, chroma, hue]: Oklch): string {
  const angle = (hue * Math.PI) / 180;
  const a = chroma * Math.cos(angle);
  const b = chroma * Math.sin(angle);
  const l = (lightness + 0.3963377774 * a + 0.2158037573 * b) ** 3;
  const m = (lightness - 0.1055613458 * a - 0.0638541728 * b) ** 3;
  const s = (lightness - 0.0894841775 * a - 1.291485548 * b) ** 3;
  const linear = [
    4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s,
    -1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s,
    -0.0041960863 * l - 0.7034186147 * m + 1.707614701 * s,
  ];
  const bytes = linear.map((x) => {
    const encoded = x <= 0.0031308 ? 12.92 * x : 1.055 * x ** (1 / 2.4) - 0.055;
    return Math.round(Math.min(Math.max(encoded, 0), 1) * 255);
  });
  return `#${bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('')}`.toUpperCase();
}
