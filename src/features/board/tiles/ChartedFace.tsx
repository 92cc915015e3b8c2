import type { ComponentType } from 'react';
import { lazy } from '../../../ui/navigation/lazy';
import styles from './ChartedFace.module.css';
import { TileContext, type TileView } from './tile';

/** Its code and its data come once the first tiles are there. */
const TileChart = lazy(
  () => import('./TileChart'),
  () => null,
);

interface ChartedFaceProps {
  tile: TileView;
  View: ComponentType<TileView>;
}

/** A face with the chart that its preset calls for. In a tall tile it is laid out as in a low one, above the chart. */
export function ChartedFace({ tile, View }: ChartedFaceProps) {
  const { preset, columns, rows, width } = tile;
  const place = preset.sparkline?.kind === 'status' ? 'strip' : rows > 1 ? 'below' : columns > 1 ? 'beside' : undefined;
  if (!preset.sparkline || !place) return <View {...tile} />;
  const isBeside = place === 'beside';
  const face = { ...tile, rows: place === 'below' ? 1 : rows, width: isBeside ? width / 2 : width };
  return (
    <div className={styles.charted} data-place={place}>
      <TileContext value={face}>
        <div className={styles.face}>
          <View {...face} />
        </div>
      </TileContext>
      <div className={styles.chart}>
        <TileChart preset={preset} width={isBeside ? width / 2 - 13 : place === 'strip' ? width - 26 : width} />
      </div>
    </div>
  );
}
