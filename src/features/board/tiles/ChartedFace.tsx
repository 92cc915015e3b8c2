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

/** Where a tile has its chart, and the size that this leaves for the face. Undefined if it has no room for a chart. */
function chartLayout({ preset, columns, rows, width }: TileView) {
  if (preset.sparkline?.kind === 'status') return { place: 'strip', chartWidth: width - 26, face: { rows, width } };
  if (rows > 1) return { place: 'below', chartWidth: width, face: { rows: 1, width } };
  if (columns > 1) return { place: 'beside', chartWidth: width / 2 - 13, face: { rows, width: width / 2 } };
  return undefined;
}

/** A face with its preset's chart. In a tall tile, the face is laid out for one row above the chart. */
export function ChartedFace({ tile, View }: ChartedFaceProps) {
  const { preset } = tile;
  const layout = preset.sparkline && chartLayout(tile);
  if (!layout) return <View {...tile} />;
  const faceTile = { ...tile, ...layout.face };
  return (
    <div className={styles.charted} data-place={layout.place}>
      <TileContext value={faceTile}>
        <div className={styles.face}>
          <View {...faceTile} />
        </div>
      </TileContext>
      <div className={styles.chart}>
        <TileChart preset={preset} width={layout.chartWidth} />
      </div>
    </div>
  );
}
