import type { HistoryPicture } from '../../../core/charts/old/picture';

/** The dark theme's shades of colours that would be hard to see on it, or have a brighter variant there. */
const darkShades: Readonly<Record<string, string>> = {
  '#000000': '#F2F2F3',
  '#0000C8': '#7C8CFF',
  '#0047AB': '#4C86E0',
  '#007AFF': '#0A84FF',
  '#1976D2': '#42A5F5',
  '#34C759': '#30D158',
  '#388E3C': '#66BB6A',
  '#474A51': '#8A8F99',
  '#480082': '#9C5FD6',
  '#505050': '#8C8C8C',
  '#512DA8': '#9575CD',
  '#734222': '#B0764E',
  '#795548': '#B08D7F',
  '#FF3B30': '#FF453A',
  '#FF9500': '#FF9F0A',
  '#FFCC00': '#FFD60A',
};

/** Adapts a colour to the theme: "#RRGGBB", or "#RRGGBBAA" with an opacity, which stays. */
export const themeColour = (colour: string, isDark: boolean) =>
  isDark ? (darkShades[colour.slice(0, 7).toUpperCase()] ?? colour.slice(0, 7)) + colour.slice(7) : colour;

export function toThemeColours({ lines, scales, strips }: HistoryPicture, isDark: boolean): HistoryPicture {
  const shade = <T extends { colour: string }>(one: T): T => ({ ...one, colour: themeColour(one.colour, isDark) });
  return {
    lines: lines.map(({ colourAt, ...line }) => ({
      ...shade(line),
      ...(colourAt && { colourAt: (point) => themeColour(colourAt(point), isDark) }),
    })),
    scales: scales.map((scale) => (scale.colour ? { ...scale, colour: themeColour(scale.colour, isDark) } : scale)),
    strips: strips.map((strip) => ({ ...strip, spans: strip.spans.map(shade) })),
  };
}
