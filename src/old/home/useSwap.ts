import { runInAction } from 'mobx';
import { type KeyboardEvent, type PointerEvent as Press, type RefObject, useCallback, useEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { translate } from '../../core/texts/translate';
import { arrows } from '../../ui/motion/arrows';
import { EdgeScroll } from '../../ui/motion/edgeScroll';
import { onLongPress } from '../../ui/motion/onLongPress';
import type { Favourites } from './favourites';
import type { SortMode } from './sortMode';
import styles from './TileBoard.module.css';

/** Called when a finger, or the mouse, comes down on a tile. */
export type PressFavourite = (favourite: ObjectHolder, press: Press<HTMLElement>) => void;

/** How long to hold a tile to enter sort mode, and in sort mode to start dragging it. */
const sortPressTime = 500;
const dragPressTime = 1000;

/** In sort mode, swaps a tile with its neighbour when an arrow key is pressed. */
export function moveByArrowKey(favourites: Favourites, favourite: ObjectHolder, event: KeyboardEvent<HTMLElement>) {
  const { sortMode } = favourites;
  const arrow = arrows[event.key];
  if (!arrow || !sortMode) return;
  event.preventDefault();
  const tile = event.currentTarget;
  const targetId = neighbourOf(tile, ...arrow)?.dataset.favourite;
  const target = sortMode.items.find((item) => String(item.id) === targetId);
  if (!target) return;
  flushSync(() => {
    sortMode.startDragging(favourite);
    sortMode.dragOver(target);
    sortMode.stopDragging();
  });
  // An element that has moved in the page loses the focus.
  (event.target as HTMLElement).focus();
  const tiles = [...tile.parentElement!.children];
  const place = tiles.indexOf(tile) + 1;
  runInAction(() => {
    sortMode.announcement = translate('{}: place {} of {}', tile.ariaLabel!, place, tiles.length);
  });
}

/** The tile before or after, or the next one above or below. */
function neighbourOf(tile: HTMLElement, across: number, down: number): HTMLElement | undefined {
  const tiles = [...tile.parentElement!.querySelectorAll<HTMLElement>('[data-favourite]')];
  const index = tiles.indexOf(tile);
  if (across) return tiles[index + across];
  const { left, right, top } = tile.getBoundingClientRect();
  const isInLine = (other: HTMLElement) => {
    const box = other.getBoundingClientRect();
    return box.left < right && box.right > left && box.top !== top;
  };
  return down > 0 ? tiles.slice(index).find(isInLine) : tiles.slice(0, index).findLast(isInLine);
}

/** Lets the user sort the tiles by dragging. Returns their pointer-down handler. */
export function useSwap(
  board: RefObject<HTMLElement | null>,
  scroller: RefObject<HTMLElement | null>,
  favourites: Favourites,
): PressFavourite {
  const { isSorting } = favourites;
  const stopDrag = useRef<() => void>(undefined);

  // The browser would scroll with the finger, unless this listener was there before the finger came down.
  useEffect(() => {
    if (!isSorting) return;
    const preventScroll = (event: TouchEvent) => {
      if (!favourites.sortMode?.draggedFavourite) return;
      event.preventDefault();
      event.stopPropagation();
    };
    const boardElement = board.current!;
    boardElement.addEventListener('touchmove', preventScroll, { passive: false });
    return () => {
      boardElement.removeEventListener('touchmove', preventScroll);
      stopDrag.current?.();
    };
  }, [isSorting, favourites, board]);

  return useCallback<PressFavourite>(
    (favourite, { currentTarget: tile, nativeEvent: press }) => {
      const startDrag = () => {
        const { sortMode } = favourites;
        if (!sortMode) return favourites.startSorting();
        sortMode.startDragging(favourite);
        if (sortMode.draggedFavourite)
          stopDrag.current = dragTile(press, { tile, board: board.current!, scroller: scroller.current! }, sortMode);
      };
      onLongPress(press, favourites.isSorting ? dragPressTime : sortPressTime, startDrag, favourites.isSorting);
    },
    [board, scroller, favourites],
  );
}

/** The elements of the dragged tile, of its board and of the board's scroller. */
type DragElements = Record<'tile' | 'board' | 'scroller', HTMLElement>;

const gap = 15;

/** Drags a copy of the tile; the tile stays on the board, which scrolls at its edges. Returns a way to end it. */
function dragTile(press: PointerEvent, { tile, board, scroller }: DragElements, sortMode: SortMode): () => void {
  const { left, top, width, height } = tile.getBoundingClientRect();
  const tileCopy = tile.cloneNode(true) as HTMLElement;
  tileCopy.className += ` ${styles.picture}`;
  tileCopy.inert = true;
  Object.assign(tileCopy.style, { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` });
  board.append(tileCopy);

  const listening = new AbortController();
  const { signal } = listening;
  // On a phone in landscape, the board is lower than a tile. A finger must still be able to rest in its middle.
  const edges = new EdgeScroll(scroller, () => ({ width: 0, height: height + gap }), 1 / 3);
  let finger = press;
  const endDrag = () => {
    listening.abort();
    edges.stop();
    tileCopy.remove();
    sortMode.stopDragging();
  };
  const follow = () => {
    const { clientX, clientY } = finger;
    edges.follow(finger);
    tileCopy.style.translate = `${clientX - press.clientX}px ${clientY - press.clientY}px`;
    const id = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>('[data-favourite]')?.dataset.favourite;
    const target = sortMode.items.find((item) => String(item.id) === id);
    if (target) sortMode.dragOver(target);
  };
  const on = (type: 'pointermove' | 'pointerup' | 'pointercancel', run: (event: PointerEvent) => void) =>
    board.addEventListener(type, (event) => event.pointerId === press.pointerId && run(event), { signal });
  on('pointermove', (event) => {
    finger = event;
    follow();
  });
  on('pointerup', endDrag);
  on('pointercancel', endDrag);
  // Scrolling brings other tiles under a finger that rests.
  scroller.addEventListener('scroll', follow, { signal });
  board.setPointerCapture(press.pointerId);
  return endDrag;
}
