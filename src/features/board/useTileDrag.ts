import { compareStructural, reaction } from 'mobx';
import {
  type KeyboardEvent,
  type PointerEvent,
  type RefObject,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { inReadingOrder } from '../../core/board/layout';
import { translate } from '../../core/texts/translate';
import { arrows } from '../../ui/motion/arrows';
import { onLongPress } from '../../ui/motion/onLongPress';
import { carryTile } from './carryTile';
import type { Cell } from './cell';
import { TileDrag } from './tileDrag';
import { useDashboard } from './useDashboard';

/** Called when a pointer goes down on a tile. */
export type PressTile = (id: number, press: PointerEvent<HTMLElement>) => void;

/** Called when a key is pressed on a tile. */
export type SteerTile = (id: number, event: KeyboardEvent<HTMLElement>) => void;

/**
 * A long press starts edit mode, in which tiles can be dragged or moved by arrow keys. `announcement` tells screen readers
 * where the tile is then.
 */
export function useTileDrag(
  grid: RefObject<HTMLElement | null>,
  scroller: RefObject<HTMLElement | null>,
  cell: Cell,
): { drag: TileDrag; press: PressTile; steer: SteerTile; announcement: string | undefined } {
  const dashboard = useDashboard();
  const [drag] = useState(() => new TileDrag(dashboard));
  const [announcement, setAnnouncement] = useState<string>();
  const latestCell = useRef(cell);
  useLayoutEffect(() => {
    latestCell.current = cell;
  });

  // The drag ends when a tile is added or removed, and with edit mode.
  useEffect(() => {
    const dragConditions = () => [dashboard.isEditing, ...dashboard.tiles.map(({ id }) => id)];
    const stop = reaction(dragConditions, () => drag.end(), { equals: compareStructural });
    return () => {
      stop();
      drag.end();
    };
  }, [dashboard, drag]);

  useScrollLock(drag, grid, scroller);
  const press = useCallback<PressTile>(
    (id, { currentTarget: tile, nativeEvent }) => {
      const startDrag = () => {
        if (!dashboard.isEditing) return dashboard.startEditing();
        if (!drag.start(id)) return;
        const cellNow = () => latestCell.current;
        carryTile(nativeEvent, { drag, tile, grid: grid.current!, scroller: scroller.current!, cell: cellNow });
      };
      onLongPress(nativeEvent, 500, startDrag, dashboard.isEditing);
    },
    [dashboard, drag, grid, scroller],
  );
  const steer = useCallback<SteerTile>(
    (id, event) => {
      const direction = arrows[event.key];
      if (!direction || !dashboard.isEditing) return;
      event.preventDefault();
      const tile = event.currentTarget;
      flushSync(() => drag.moveByKey(id, ...direction));
      tile.scrollIntoView({ block: 'nearest', inline: 'nearest' });
      const places = [...drag.layout.values()];
      const place = places.toSorted(inReadingOrder).indexOf(drag.layout.get(id)!) + 1;
      setAnnouncement(translate('{}: place {} of {}', tile.ariaLabel!, place, places.length));
    },
    [dashboard, drag],
  );
  return { drag, press, steer, announcement };
}

/** Prevents scrolling during a drag, which only a listener added before the touch can do. */
function useScrollLock(
  drag: TileDrag,
  grid: RefObject<HTMLElement | null>,
  scroller: RefObject<HTMLElement | null>,
): void {
  const dashboard = useDashboard();
  const { isEditing } = dashboard;
  useEffect(() => {
    if (!isEditing) return;
    const preventScroll = (event: TouchEvent) => {
      if (drag.draggedId === undefined) return;
      event.preventDefault();
      event.stopPropagation();
    };
    const gridElement = grid.current!;
    gridElement.addEventListener('touchmove', preventScroll, { passive: false });
    return () => {
      gridElement.removeEventListener('touchmove', preventScroll);
      // The board may be scrolled to the empty space beside the tiles.
      // oxlint-disable-next-line react/exhaustive-deps -- empty once the board has gone, and nothing has to scroll then
      if (drag.extent.columns <= dashboard.columns) scroller.current?.scrollTo({ left: 0, behavior: 'smooth' });
    };
  }, [isEditing, drag, grid, dashboard, scroller]);
}
