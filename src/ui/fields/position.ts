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
  const plain = (hasDecimalCommas ? text.replace(/(\d),(?=\d)/g, '$1.') : text).trim().replaceAll('−', '-');
  for (const { 0: gap, index } of plain.matchAll(/[\s,;]+/g)) {
    const first = readAngle(plain.slice(0, index));
    const second = readAngle(plain.slice(index + gap.length));
    if (!first || !second) continue;
    const isSwapped = first.isLongitude || second.isLongitude === false;
    const [latitude, longitude] = isSwapped ? [second, first] : [first, second];
    const isRight = !latitude.isLongitude && longitude.isLongitude !== false;
    if (isRight && Math.abs(latitude.degrees) <= 90 && Math.abs(longitude.degrees) <= 180)
      return { latitude: latitude.degrees, longitude: longitude.degrees };
  }
  return undefined;
}

const angle =
  /^([NSEWСЮВЗ]?)\s*([+-]?)(\d+(?:\.\d+)?)\s*(?:°\s*(?:([0-5]?\d(?:\.\d+)?)\s*['′’]\s*(?:([0-5]?\d(?:\.\d+)?)\s*["″”])?)?)?\s*([NSEWСЮВЗ]?)$/i;

function readAngle(text: string): { degrees: number; isLongitude?: boolean } | undefined {
  const [, before = '', sign, degrees, minutes = 0, seconds = 0, behind = ''] = angle.exec(text) ?? [];
  if (degrees === undefined || (before && behind)) return undefined;
  const side = (before || behind).toUpperCase();
  const size = Number(degrees) + Number(minutes) / 60 + Number(seconds) / 3600;
  return {
    degrees: sign === '-' || (side && 'SWЮЗ'.includes(side)) ? -size : size,
    isLongitude: side ? 'EWВЗ'.includes(side) : undefined,
  };
}
