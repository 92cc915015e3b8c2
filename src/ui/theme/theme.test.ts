import { describe, expect, it } from 'vitest';
import { brandOf } from './brands';
import { accentColour, accents, mixed, parseColour, tint } from './colours';
import { tokens } from './tokens';

const look = { isDark: false, brand: brandOf(), cabinet: 'old', phoneScale: 1, textScale: 1 } as const;

describe('accent colour', () => {
  it.each([
    ['teal', true, undefined, '#00E8D1'],
    ['malachite', true, undefined, '#30C78D'],
    ['malachite', false, undefined, '#0C8A5E'],
    ['deep-purple', false, 'vireo', '#CEAEFF'],
    ['orange', true, undefined, '#FAB300'],
    ['constructor', false, undefined, '#FAB300'],
    [undefined, false, 'vireo', '#5B93D6'],
    [undefined, false, 'someone', '#FAB300'],
  ])('%s, dark: %s, partner %s', (accent, isDark, partner, colour) => {
    expect(accentColour(accent, isDark, brandOf(partner))).toBe(colour);
  });

  it('reads the partner flag of old settings', () => {
    expect(brandOf('someone', true).name).toBe('Vireo');
  });
});

describe('neutral colours', () => {
  it('take the hue of the accent and keep their transparency', () => {
    expect(tokens({ ...look, accent: 'blue' })['--grouped']).toBe('#E8EEF4');
    expect(tint('#80808080', 'blue')).toMatch(/^#7[9A-F]8[0-9]8[0-9A-F]80$/);
    expect(tint('#80808080', 'orange')).toBe('#80808080');
  });

  it('are black behind the dark pages of the new cabinet only', () => {
    expect(tokens({ ...look, isDark: true })['--page']).toBe('#1D1D1D');
    expect(tokens({ ...look, isDark: true, cabinet: 'new' })['--page']).toBe('#000000');
  });
});

it('text is readable on every accent, and in every accent on pages and on its own tint, as links are on cards', () => {
  const linear = (part: number) => (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4);
  const brightness = (colour: string) => {
    const [r, g, b] = [1, 3, 5].map((at) => linear(Number.parseInt(colour.slice(at, at + 2), 16) / 255));
    return 0.2126 * r! + 0.7152 * g! + 0.0722 * b! + 0.05;
  };
  const contrast = (one: string | undefined, other: string | undefined) => {
    const [low, high] = [brightness(one!), brightness(other!)].sort((a, b) => a - b);
    return high! / low!;
  };
  const linkGrounds = ['--card', '--picker', '--grouped', '--page'] as const;
  const unreadableAccents = [true, false].flatMap((isDark) =>
    [undefined, ...Object.keys(accents)].filter((accent) => {
      const properties = tokens({ ...look, isDark, accent });
      const selected = mixed(properties['--accent']!, properties['--tile']!, 0.16);
      const grounds = [selected, properties['--grouped'], properties['--page']];
      return (
        contrast(properties['--accent'], properties['--on-accent']) < 4 ||
        grounds.some((ground) => contrast(properties['--accent-text'], ground) < 4.5) ||
        linkGrounds.some((ground) => contrast(properties['--link'], properties[ground]) < 4.5)
      );
    }),
  );
  expect(unreadableAccents).toEqual([]);
});

it.each([
  ['#FF8800', '#FF8800'],
  ['ff8800', '#FF8800'],
  ['80FF8800', '#FF880080'],
  ['deeppink', '#FF1493'],
  ['Red', undefined],
  ['#FF880', undefined],
  ['red;background:url(//x)', undefined],
  ['toString', undefined],
])('reads the colour "%s"', (text, colour) => {
  expect(parseColour(text)).toBe(colour);
});
