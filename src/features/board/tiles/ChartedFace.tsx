import type { ComponentType } from 'react';
import { lazy } from '../../../ui/navigation/lazy';
import styles from './ChartedFace.module.css';
import { TileContext, type TileView } from './tile';

/** Lazy-loaded, so that the first tiles don't wait for it. */
const TileChart = lazy(
  () => import('./TileChart'),
  () => null,
);

interface ChartedFaceProps {
  tile: TileView;
  View: ComponentType<TileView>;
}

/** A face with its preset's chart. In a tall tile, the face is laid out for one row above the chart. */
export function ChartedFace({ tile, View }: ChartedFaceProps) {
  const { preset, columns, rows, width } = tile;
  const chartPlace =
    preset.sparkline?.kind === 'status' ? 'strip' : rows > 1 ? 'below' : columns > 1 ? 'beside' : undefined;
  if (!preset.sparkline || !chartPlace) return <View {...tile} />;
  const isBeside = chartPlace === 'beside';
  const faceTile = { ...tile, rows: chartPlace === 'below' ? 1 : rows, width: isBeside ? width / 2 : width };
  return (
    <div className={styles.charted} data-place={chartPlace}>
      <TileContext value={faceTile}>
        <div className={styles.face}>
          <View {...faceTile} />
        </div>
      </TileContext>
      <div className={styles.chart}>
        <TileChart preset={preset} width={isBeside ? width / 2 - 13 : chartPlace === 'strip' ? width - 26 : width} />
      </div>
    </div>
  );
}
