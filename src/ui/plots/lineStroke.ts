import type uPlot from 'uplot';
import type { TimeRange } from './scales';
import type { PlotLine } from './TimePlot';

/** A point from which a line has another colour. */
export interface ColourChange {
  time: number;
  colour: string;
}

export function colourChangesOf({ points, colour, colourAt }: PlotLine): ColourChange[] {
  const colourChanges: ColourChange[] = [];
  for (const point of colourAt ? points : []) {
    const pointColour = colourAt!(point) ?? colour;
    if (pointColour !== colourChanges.at(-1)?.colour) colourChanges.push({ time: point.time, colour: pointColour });
  }
  return colourChanges;
}

/** Returns a gradient across the plot that changes its colour at each of the changes. */
export function gradientOf(
  colourChanges: readonly ColourChange[],
  { from, to }: TimeRange,
  { ctx, bbox: { left, width } }: uPlot,
  opacity: number,
): CanvasGradient {
  const gradient = ctx.createLinearGradient(left, 0, left + width, 0);
  const firstIndex = Math.max(
    colourChanges.findLastIndex(({ time }) => time <= from),
    0,
  );
  for (let index = firstIndex; index < colourChanges.length && colourChanges[index]!.time < to; index++) {
    const change = colourChanges[index]!;
    const end = colourChanges[index + 1]?.time ?? to;
    const shade = withOpacity(change.colour, opacity);
    for (const time of [change.time, end])
      gradient.addColorStop(Math.min(Math.max((time - from) / (to - from), 0), 1), shade);
  }
  return gradient;
}

/** Returns a gradient from the top of the plot, with an opacity, to nothing at its bottom. */
export function fadingFill({ ctx, bbox: { top, height } }: uPlot, colour: string, opacity: number): CanvasGradient {
  const gradient = ctx.createLinearGradient(0, top, 0, top + height);
  gradient.addColorStop(0, withOpacity(colour, opacity));
  gradient.addColorStop(1, withOpacity(colour, 0));
  return gradient;
}

/** A colour, "#RRGGBB" or a name, with an opacity. */
export function withOpacity(colour: string, opacity: number): string {
  if (opacity === 1) return colour;
  const percent = `${100 * opacity}%`;
  return /^#[0-9a-f]{6}$/i.test(colour)
    ? colour +
        Math.round(255 * opacity)
          .toString(16)
          .padStart(2, '0')
    : `color-mix(in srgb, ${colour} ${percent}, transparent)`;
}
