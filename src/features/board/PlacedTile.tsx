import { observer } from 'mobx-react-lite';
import { useCallback } from 'react';
import { showFailure } from '../../controls/showFailure';
import type { Placement, TileRecord } from '../../core/board/layout';
import type { TilePreset } from '../../core/catalog/widgets';
import { useApp } from '../../ui/appContext';
import { arrowKeys } from '../../ui/motion/arrows';
import { boxOf } from './cell';
import styles from './TileGrid.module.css';
import { Tile } from './tiles/Tile';
import { useDashboard } from './useDashboard';
import type { PressTile, SteerTile } from './useTileDrag';

interface PlacedTileProps extends Placement {
  tile: TileRecord;
  preset: TilePreset | undefined;
  cellWidth: number;
  cellHeight: number;
  isHeld: boolean;
  isDropped: boolean;
  onPress: PressTile;
  onKey: SteerTile;
}

/** A tile at its place on the grid, or being dragged. */
export const PlacedTile = observer(function PlacedTile(props: PlacedTileProps) {
  const { tile, preset, columns, rows, cellWidth, cellHeight, isHeld, isDropped, onPress, onKey } = props;
  const { id, object } = tile;
  const dashboard = useDashboard();
  const { notices } = useApp();
  const remove = useCallback(async () => {
    try {
      await dashboard.removeTile(id);
    } catch (failure) {
      showFailure(notices, failure);
    }
  }, [dashboard, notices, id]);

  if (!object) return null;
  const tileBox = boxOf(props, { width: cellWidth, height: cellHeight });
  return (
    <div
      className={styles.place}
      style={tileBox}
      data-held={isHeld || undefined}
      data-dropped={isDropped || undefined}
      data-testid={`dashboard.tile.${id}.${object.id}.${tile.preset}`}
      // A long press in a field places the cursor or pastes.
      onPointerDown={(event) => !(event.target as Element).closest('input, label') && onPress(id, event)}
      onKeyDown={(event) => onKey(id, event)}
      {...(dashboard.isEditing && {
        role: 'group',
        'aria-label': object.name,
        'aria-keyshortcuts': arrowKeys,
        tabIndex: 0,
      })}
    >
      <Tile
        object={object}
        preset={preset}
        columns={columns}
        rows={rows}
        width={tileBox.width}
        height={tileBox.height}
        mode={dashboard.isEditing ? 'editing' : dashboard.board.isLoaded ? 'live' : 'recalled'}
        id={id}
        onRemove={remove}
      />
    </div>
  );
});
