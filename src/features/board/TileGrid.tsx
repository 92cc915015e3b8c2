import { observer } from 'mobx-react-lite';
import { type RefObject, useEffect, useRef } from 'react';
import { listColumns, type Span } from '../../core/board/layout';
import { LiveRegion } from '../../ui/basics/LiveRegion';
import { useHighlight } from '../../ui/motion/useHighlight';
import { useDoubleTapGuard } from '../../ui/navigation/page';
import { boxOf, type Cell, cellOf, gridMargin } from './cell';
import { pinchColumns } from './pinchColumns';
import { PlacedTile } from './PlacedTile';
import styles from './TileGrid.module.css';
import { useTileTextScale } from './tiles/look';
import { useDashboard } from './useDashboard';
import { useTileDrag } from './useTileDrag';
import { useViewSize } from './useViewSize';

/** Free cells below and beside the board's tiles. */
const spareCells = 3;
/** Free space below the list, in pixels. */
const listEndSpace = 40;

/** The tiles of the workspace. It reads only ids and places, so an object's update redraws just its own tile. */
export const TileGrid = observer(function TileGrid({ scroller }: { scroller: RefObject<HTMLElement | null> }) {
  const dashboard = useDashboard();
  const { isList, isEditing, tiles } = dashboard;
  const viewSize = useViewSize(scroller);
  const columns = isList ? listColumns : dashboard.columns;
  const cell = cellOf(viewSize.width, columns, useTileTextScale());
  const grid = useRef<HTMLDivElement>(null);
  const { drag, press, steer, announcement } = useTileDrag(grid, scroller, cell);
  const { layout, extent } = drag;
  const newestPlace = layout.get(dashboard.highlightedTile ?? -1);
  const framedPlace = drag.landing ?? newestPlace;
  const frame = useRef<HTMLDivElement>(null);
  useHighlight(frame, newestPlace !== undefined, () => dashboard.highlightTile());
  // After a removal the next tile moves up, and a double tap must not remove it too.
  useDoubleTapGuard(isEditing && tiles.length);

  useEffect(() => (isList ? undefined : pinchColumns(scroller.current!, dashboard)), [isList, scroller, dashboard]);

  // The dragged tile can be dropped below the last one.
  const listRows = extent.rows + (drag.draggedId === undefined ? 0 : 1);
  const { width, height } = isList
    ? { width: viewSize.width, height: listRows * cell.height + listEndSpace }
    : {
        width: (extent.columns + spareCells) * cell.width + 2 * gridMargin,
        height: (extent.rows + spareCells) * cell.height,
      };
  return (
    <div
      ref={grid}
      className={styles.grid}
      style={{ width, height }}
      data-editing={isEditing || undefined}
      // A long press would open the browser's context menu, which only fields need.
      onContextMenu={(event) => (event.target as Element).matches('input') || event.preventDefault()}
    >
      {!isList && (
        <SnapPoints
          columns={Math.floor((width - viewSize.width) / cell.width)}
          rows={Math.floor((height - viewSize.height) / cell.height)}
          cell={cell}
        />
      )}
      {tiles.map((tile) => {
        const place = layout.get(tile.id);
        return (
          place && (
            <PlacedTile
              key={tile.id}
              tile={tile}
              preset={dashboard.presetOf(tile)}
              {...place}
              cellWidth={cell.width}
              cellHeight={cell.height}
              isHeld={drag.draggedId === tile.id}
              isDropped={drag.droppedId === tile.id}
              onPress={press}
              onKey={steer}
            />
          )
        );
      })}
      {framedPlace && (
        <div ref={frame} className={styles.landing} style={{ ...boxOf(framedPlace, cell), '--scale': 2 / columns }} />
      )}
      {isEditing && <LiveRegion>{announcement}</LiveRegion>}
    </div>
  );
});

/**
 * The board's scroll snap points, at the borders of columns and rows. None lies further than the board can scroll, or
 * the browser would jump there as soon as the board grows.
 */
function SnapPoints({ columns, rows, cell }: Span & { cell: Cell }) {
  const borders = (count: number) => Array.from({ length: Math.max(count, 0) + 1 }, (_, at) => at);
  return (
    <>
      {borders(columns).map((at) => (
        <i key={`column ${at}`} className={styles.column} style={{ left: at * cell.width }} />
      ))}
      {borders(rows).map((at) => (
        <i key={`row ${at}`} className={styles.row} style={{ top: at * cell.height }} />
      ))}
    </>
  );
}
