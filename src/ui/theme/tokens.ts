import type { Brand } from '../../core/look';
import { accentColour, readableOnWhite, textOn, tint } from './colours';

export interface Look {
  isDark: boolean;
  accent?: string;
  brand: Brand;
  cabinet: 'old' | 'new';
  /** The phone's text scale; row heights depend on it alone. */
  phoneScale: number;
  /** The app's own text scale, on top of the phone's. */
  textScale: number;
}

/** Returns every colour and scale that styles may use, as custom properties. */
export function tokens({ isDark, accent, brand, cabinet, phoneScale, textScale }: Look): Record<`--${string}`, string> {
  const pick = (light: string, dark: string) => (isDark ? dark : light);
  const t = (colour: string) => tint(colour, accent);
  const isNew = cabinet === 'new';
  const tile = pick('#FFFFFF', t('#141416'));
  const edge = t(pick('#E2E2E8', '#2A2A2E'));
  const main = accentColour(accent, isDark, brand);
  return {
    '--page': t(pick('#F2F2F2', isNew ? '#000000' : '#1D1D1D')),
    '--grouped': t(pick('#EDEDED', '#000000')),
    // In the new cabinet, settings have the same background as the tiles, and finer lines.
    '--card': isNew ? tile : pick('#FFFFFF', t('#363636')),
    '--picker': pick('#FFFFFF', t('#323235')),
    '--fill': pick('#EDEDED', t('#48484A')),
    '--quiet': pick('#D3D3D3', '#6C6D6F'),
    '--tile': tile,
    '--edge': edge,
    '--round': pick('#11111414', '#F2F2F31F'),

    '--text': pick('#000000', '#D3D3D3'),
    '--title': pick('#000000', '#FFFFFF'),
    '--ink': pick('#111114', '#F2F2F3'),
    '--soft': pick('#6C6D72', '#8E8E93'),
    '--muted': '#8E8E93',
    '--line': isNew ? edge : pick('#C6C6C8', '#6C6D6F'),

    '--glass': pick('#FFFFFFF0', '#323236F0'),
    '--glass-end': pick('#F6F6F9E6', '#222225EB'),
    '--glass-edge': pick('#00000012', '#FFFFFF1F'),
    '--glow-strength': pick('0%', '12%'),

    '--accent': main,
    '--on-accent': textOn(main),
    '--accent-text': isDark ? main : readableOnWhite(main),

    '--error': pick('#E2464A', '#FE5C5C'),
    '--red': pick('#FF3B30', '#FF453A'),
    '--green': pick('#34C759', '#30D158'),
    '--green-text': pick('#1B7F37', '#30D158'),
    '--inactive': pick('#999999', '#757575'),
    '--success': '#0BC40B',

    '--phone-scale': String(phoneScale),
    '--text-scale': String(phoneScale * textScale),
  };
}
