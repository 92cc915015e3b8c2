import { stateLine } from './charts';

/** Size codes of tiles: (columns − 1) × 5 + rows. */
export const size = { small: 1, tall: 2, wide: 6, large: 7 };

const day = 24 * 60;

const states = (preset: number, place: number) => ({
  preset,
  size: place,
  sparkline: { kind: 'status', line: stateLine, windowMinutes: day },
});

export const values = (preset: number, place: number, line = 2) => ({
  preset,
  size: place,
  sparkline: { kind: 'line', line, windowMinutes: day },
});

/** Tiles of an object that has states only. */
export const stateTiles = [{ preset: 1, size: size.small }, states(2, size.small), states(3, size.wide)];

/** Tiles of an object that measures something. */
export const valueTiles = [
  { preset: 1, size: size.small },
  values(2, size.wide),
  values(3, size.large),
  states(4, size.small),
];
