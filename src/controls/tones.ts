import type { ObjectStatus } from '../core/catalog/binding/status';
import type { Tone } from '../core/catalog/catalog';
import { parseColour } from '../ui/theme/colours';

type Tones = Readonly<Record<Tone, string>>;

const base: Tones = {
  success: '#00AA6F',
  danger: '#DE3B3D',
  warning: '#E49E22',
  info: '#0072B0',
  muted: '#787066',
};
const dark: Tones = { success: '#23BA7D', danger: '#F14D4C', warning: '#EFA831', info: '#359BD9', muted: '#9F978E' };

/** Tiles use the same colours in both themes; charts have their own grey. */
const tones = {
  tile: { light: base, dark: base },
  page: { light: base, dark },
  chart: { light: { ...base, muted: '#69737D' }, dark: { ...dark, muted: '#8F9AA5' } },
};

/** The colour that the user has chosen for a state, or the one of its tone. */
export function statusColour(
  { colour, tone }: Pick<ObjectStatus, 'colour' | 'tone'>,
  surface: keyof typeof tones,
  isDark: boolean,
): string {
  if (colour) return parseColour(colour) ?? '#9E9E9E';
  return tones[surface][isDark ? 'dark' : 'light'][tone];
}
