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
  const tinted = (colour: string) => tint(colour, accent);
  const isNew = cabinet === 'new';
  const tileColour = pick('#FFFFFF', tinted('#141416'));
  const edgeColour = tinted(pick('#E2E2E8', '#2A2A2E'));
  const mainColour = accentColour(accent, isDark, brand);
  return {
    '--page': tinted(pick('#F2F2F2', isNew ? '#000000' : '#1D1D1D')),
    '--grouped': tinted(pick('#EDEDED', '#000000')),
    // In the new cabinet, settings have the same background as the tiles, and finer lines.
    '--card': isNew ? tileColour : pick('#FFFFFF', tinted('#363636')),
    '--picker': pick('#FFFFFF', tinted('#323235')),
    '--fill': pick('#EDEDED', tinted('#48484A')),
    '--quiet': pick('#D3D3D3', '#6C6D6F'),
    '--tile': tileColour,
    '--edge': edgeColour,
    '--round': pick('#11111414', '#F2F2F31F'),

    '--text': pick('#000000', '#D3D3D3'),
    '--title': pick('#000000', '#FFFFFF'),
    '--ink': pick('#111114', '#F2F2F3'),
    '--soft': pick('#6C6D72', '#8E8E93'),
    '--muted': '#8E8E93',
    '--line': isNew ? edgeColour : pick('#C6C6C8', '#6C6D6F'),

    '--glass': pick('#FFFFFFF0', '#323236F0'),
    '--glass-end': pick('#F6F6F9E6', '#222225EB'),
    '--glass-edge': pick('#00000012', '#FFFFFF1F'),
    '--glow-strength': pick('0%', '12%'),

    '--accent': mainColour,
    '--on-accent': textOn(mainColour),
    '--accent-text': isDark ? mainColour : readableOnWhite(mainColour),
    '--link': pick('#0067D6', '#4DA3FF'),

    '--error': pick('#E2464A', '#FE5C5C'),
    '--red': pick('#FF3B30', '#FF453A'),
    '--orange': pick('#FF9500', '#FF9F0A'),
    '--green': pick('#34C759', '#30D158'),
    '--green-text': pick('#1B7F37', '#30D158'),
    '--inactive': pick('#999999', '#757575'),
    '--success': '#0BC40B',
    '--blue': '#569AD4',

    '--phone-scale': String(phoneScale),
    '--text-scale': String(phoneScale * textScale),
  };
}
