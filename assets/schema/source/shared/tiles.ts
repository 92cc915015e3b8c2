import { stateLine } from './charts';

/** Size codes of tiles: (columns − 1) × 5 + rows. */
export const size = { small: 1, tall: 2, wide: 6, large: 7 };

const dayMinutes = 24 * 60;

const stateTile = (preset: number, tileSize: number) => ({
  preset,
  size: tileSize,
  sparkline: { kind: 'status', line: stateLine, windowMinutes: dayMinutes },
});

export const sparklineTile = (preset: number, tileSize: number, line = 2) => ({
  preset,
  size: tileSize,
  sparkline: { kind: 'line', line, windowMinutes: dayMinutes },
});

/** Tiles of an object that has states only. */
export const stateTiles = [{ preset: 1, size: size.small }, stateTile(2, size.small), stateTile(3, size.wide)];

/** Tiles of an object that measures something. */
export const valueTiles = [
  { preset: 1, size: size.small },
  sparklineTile(2, size.wide),
  sparklineTile(3, size.large),
  stateTile(4, size.small),
];
