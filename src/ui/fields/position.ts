import { roundTo } from './number';

/** A geographical position, in degrees. */
export interface Position {
  latitude: number;
  longitude: number;
}

export function writePosition({ latitude, longitude }: Position): string {
  return `${roundTo(latitude, 6)}, ${roundTo(longitude, 6)}`;
}

/** Parses positions as copied from maps: "55.75, 37.62", "55,75 37,62", "55°45′30″N 37°37′E", "N 55.75 E 37.62". */
export function readPosition(text: string): Position | undefined {
  const hasDecimalCommas = !text.includes('.') && text.match(/\d,\d/g)?.length === 2;
  const normalText = (hasDecimalCommas ? text.replace(/(\d),(?=\d)/g, '$1.') : text).trim().replaceAll('−', '-');
  for (const { 0: gap, index } of normalText.matchAll(/[\s,;]+/g)) {
    const first = readAngle(normalText.slice(0, index));
    const second = readAngle(normalText.slice(index + gap.length));
    if (!first || !second) continue;
    const isLongitudeFirst = first.axis === 'longitude' || second.axis === 'latitude';
    const [latitude, longitude] = isLongitudeFirst ? [second, first] : [first, second];
    const isSameAxisTwice = latitude.axis === 'longitude' || longitude.axis === 'latitude';
    if (!isSameAxisTwice && Math.abs(latitude.degrees) <= 90 && Math.abs(longitude.degrees) <= 180)
      return { latitude: latitude.degrees, longitude: longitude.degrees };
  }
  return undefined;
}

const anglePattern =
  /^([NSEWСЮВЗ]?)\s*([+-]?)(\d+(?:\.\d+)?)\s*(?:°\s*(?:([0-5]?\d(?:\.\d+)?)\s*['′’]\s*(?:([0-5]?\d(?:\.\d+)?)\s*["″”])?)?)?\s*([NSEWСЮВЗ]?)$/i;

interface Angle {
  degrees: number;
  /** Known only if the angle has a letter for its direction. */
  axis?: 'latitude' | 'longitude';
}

function readAngle(text: string): Angle | undefined {
  const [, before = '', sign, degrees, minutes = 0, seconds = 0, after = ''] = anglePattern.exec(text) ?? [];
  if (degrees === undefined || (before && after)) return undefined;
  const direction = (before || after).toUpperCase();
  const absolute = Number(degrees) + Number(minutes) / 60 + Number(seconds) / 3600;
  return {
    degrees: sign === '-' || (direction && 'SWЮЗ'.includes(direction)) ? -absolute : absolute,
    axis: direction ? ('EWВЗ'.includes(direction) ? 'longitude' : 'latitude') : undefined,
  };
}
