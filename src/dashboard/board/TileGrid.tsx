import { compareStructural, reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type PointerEvent, type RefObject, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { listColumns, type Placement, type Span, type TileRecord } from '../../core/board/layout';
import type { TilePreset } from '../../core/catalog/widgets';
import { useApp } from '../../ui/appContext';
import { useTileTextScale } from '../tiles/look';
import { Tile } from '../tiles/Tile';
import { useDashboard } from '../useDashboard';
import { carryTile } from './carryTile';
import { type Cell, cellOf, gridMargin } from './cell';
import { whenHeld } from './hold';
import { pinchColumns } from './pinchColumns';
import { TileDrag } from './tileDrag';
import styles from './TileGrid.module.css';

/** Room to drop a tile below or beside all others. */
const spare = 3;
const listEnd = 40;

/** The tiles of the workspace in their places. It knows ids and places only: what an object reports redraws its tile. */
export const TileGrid = observer(function TileGrid({ scroller }: { scroller: RefObject<HTMLElement | null> }) {
  const dashboard = useDashboard();
  const { isList, isEditing, tiles } = dashboard;
  const grid = useRef<HTMLDivElement>(null);
  const [drag] = useState(() => new TileDrag(dashboard));
  const { layout, landing } = drag;

  const width = useWidth(scroller);
  const textScale = useTileTextScale();
  const columns = isList ? listColumns : dashboard.columns;
  const cell = cellOf(width, columns, textScale);
  const latestCell = useRef(cell);
  useLayoutEffect(() => {
    latestCell.current = cell;
  });

  // A tile that comes or goes ends the drag, and so does the end of edit mode.
  useEffect(
    () =>
      reaction(
        () => [dashboard.isEditing, ...dashboard.tiles.map(({ id }) => id)],
        () => drag.end(),
        { equals: compareStructural },
      ),
    [dashboard, drag],
  );

  // The browser takes the finger for scrolling unless this listener was there before the finger.
  useEffect(() => {
    if (!isEditing) return;
    const keep = (event: TouchEvent) => {
      if (drag.tile === undefined) return;
      event.preventDefault();
      event.stopPropagation();
    };
    const place = grid.current!;
    place.addEventListener('touchmove', keep, { passive: false });
    return () => place.removeEventListener('touchmove', keep);
  }, [isEditing, drag]);

  useEffect(() => (isList ? undefined : pinchColumns(scroller.current!, dashboard)), [isList, scroller, dashboard]);

  const hold = useCallback(
    (id: number, { currentTarget: tile, nativeEvent: press }: PointerEvent<HTMLElement>) =>
      whenHeld(press, () => {
        if (!dashboard.isEditing) dashboard.edit();
        else if (drag.take(id))
          carryTile(press, {
            drag,
            tile,
            grid: grid.current!,
            scroller: scroller.current!,
            cell: () => latestCell.current,
          });
      }),
    [dashboard, drag, scroller],
  );

  const { extent } = drag;
  const room = { columns: extent.columns + spare, rows: extent.rows + spare };
  const size = isList
    ? { height: (extent.rows + Number(drag.tile !== undefined)) * cell.height + listEnd }
    : { width: room.columns * cell.width + 2 * gridMargin, height: room.rows * cell.height };
  return (
    <div
      ref={grid}
      className={styles.grid}
      style={size}
      data-editing={isEditing || undefined}
      onContextMenu={(event) => event.preventDefault()}
    >
      {!isList && <Snaps room={room} cell={cell} />}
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
              isHeld={drag.tile === tile.id}
              isDropped={drag.dropped === tile.id}
              onHold={hold}
            />
          )
        );
      })}
      {landing && <div className={styles.landing} style={{ ...boxOf(landing, cell), '--scale': 2 / columns }} />}
    </div>
  );
});

interface PlacedTileProps extends Placement {
  tile: TileRecord;
  preset: TilePreset | undefined;
  cellWidth: number;
  cellHeight: number;
  isHeld: boolean;
  isDropped: boolean;
  onHold: (id: number, press: PointerEvent<HTMLElement>) => void;
}

const PlacedTile = observer(function PlacedTile(props: PlacedTileProps) {
  const { tile, preset, cellWidth, cellHeight, isHeld, isDropped, onHold } = props;
  const { id, object } = tile;
  const dashboard = useDashboard();
  const { notices, access } = useApp();
  const remove = useCallback(
    () =>
      void dashboard
        .removeTile(id)
        .catch((failure: unknown) => notices.show({ title: access.failureText(failure), tone: 'error' })),
    [dashboard, notices, access, id],
  );
  if (!object) return null;
  const box = boxOf(props, { width: cellWidth, height: cellHeight });
  return (
    <div
      className={styles.place}
      style={box}
      data-held={isHeld || undefined}
      data-dropped={isDropped || undefined}
      data-testid={`dashboard.tile.${id}.${object.id}.${tile.preset}`}
      onPointerDown={(event) => onHold(id, event)}
    >
      <Tile
        object={object}
        preset={preset}
        columns={props.columns}
        rows={props.rows}
        width={box.width}
        height={box.height}
        mode={dashboard.isEditing ? 'editing' : 'live'}
        id={id}
        onRemove={remove}
      />
    </div>
  );
});

const boxOf = ({ column, row, columns, rows }: Placement, { width, height }: Cell) => ({
  translate: `${gridMargin + column * width}px ${row * height}px`,
  width: columns * width,
  height: rows * height,
});

/** The borders of columns and rows, for the board to come to rest at. */
function Snaps({ room, cell }: { room: Span; cell: Cell }) {
  const borders = (count: number) => Array.from({ length: count + 1 }, (_, at) => at);
  return (
    <>
      {borders(room.columns).map((at) => (
        <i key={`column ${at}`} className={styles.column} style={{ left: at * cell.width }} />
      ))}
      {borders(room.rows).map((at) => (
        <i key={`row ${at}`} className={styles.row} style={{ top: at * cell.height }} />
      ))}
    </>
  );
}

/** The width that a scrolling element has for its content: that of the screen until it is known better. */
function useWidth(element: RefObject<HTMLElement | null>): number {
  const { screen } = useApp().platform;
  const [width, setWidth] = useState(screen.width);
  useLayoutEffect(() => {
    const observer = new ResizeObserver(([entry]) => setWidth(entry!.contentRect.width));
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, [element]);
  return width;
}
