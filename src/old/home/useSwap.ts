import { type KeyboardEvent, type PointerEvent as Press, type RefObject, useCallback, useEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import type { ObjectHolder } from '../../core/objects/objectHolder';
import { arrows } from '../../ui/motion/arrows';
import { EdgeScroll } from '../../ui/motion/edgeScroll';
import { onLongPress } from '../../ui/motion/onLongPress';
import type { Favourites } from './favourites';
import styles from './TileBoard.module.css';

/** Called when a finger, or the mouse, comes down on a tile. */
export type PressFavourite = (favourite: ObjectHolder, press: Press<HTMLElement>) => void;

/** How long to hold a tile to enter sort mode, and in sort mode to start dragging it. */
const beginTime = 500;
const takeTime = 1000;

/** In sort mode, swaps a tile with its neighbour when an arrow key is pressed. */
export function moveByArrowKey(favourites: Favourites, favourite: ObjectHolder, event: KeyboardEvent<HTMLElement>) {
  const way = arrows[event.key];
  if (!way || !favourites.isSorting) return;
  event.preventDefault();
  const target = neighbourOf(event.currentTarget, ...way)?.dataset.favourite;
  const other = favourites.items.find((item) => String(item.id) === target);
  if (!other) return;
  flushSync(() => {
    favourites.take(favourite);
    favourites.carryOver(other);
    favourites.letGo();
  });
  // An element that has moved in the page loses the focus.
  (event.target as HTMLElement).focus();
}

/** The tile before or after, or the next one above or below. */
function neighbourOf(tile: HTMLElement, across: number, down: number): HTMLElement | undefined {
  const all = [...tile.parentElement!.querySelectorAll<HTMLElement>('[data-favourite]')];
  const at = all.indexOf(tile);
  if (across) return all[at + across];
  const { left, right, top } = tile.getBoundingClientRect();
  const isInLine = (other: HTMLElement) => {
    const box = other.getBoundingClientRect();
    return box.left < right && box.right > left && box.top !== top;
  };
  return down > 0 ? all.slice(at).find(isInLine) : all.slice(0, at).findLast(isInLine);
}

/** Lets the user sort the tiles by dragging. Returns their pointer-down handler. */
export function useSwap(
  board: RefObject<HTMLElement | null>,
  scroller: RefObject<HTMLElement | null>,
  favourites: Favourites,
): PressFavourite {
  const { isSorting } = favourites;
  const end = useRef<() => void>(undefined);

  // The browser would scroll with the finger, unless this listener was there before the finger came down.
  useEffect(() => {
    if (!isSorting) return;
    const keep = (event: TouchEvent) => {
      if (!favourites.held) return;
      event.preventDefault();
      event.stopPropagation();
    };
    const place = board.current!;
    place.addEventListener('touchmove', keep, { passive: false });
    return () => {
      place.removeEventListener('touchmove', keep);
      end.current?.();
    };
  }, [isSorting, favourites, board]);

  return useCallback<PressFavourite>(
    (favourite, { currentTarget: tile, nativeEvent: press }) => {
      const begin = () => {
        if (!favourites.isSorting) return favourites.sort();
        favourites.take(favourite);
        if (favourites.held)
          end.current = carry(press, { tile, board: board.current!, scroller: scroller.current! }, favourites);
      };
      onLongPress(press, favourites.isSorting ? takeTime : beginTime, begin, favourites.isSorting);
    },
    [board, scroller, favourites],
  );
}

/** The elements of the dragged tile, of its board and of the board's scroller. */
type Places = Record<'tile' | 'board' | 'scroller', HTMLElement>;

const gap = 12;

/** Drags a copy of the tile; the tile stays on the board, which scrolls at its edges. Returns a way to end it. */
function carry(press: PointerEvent, { tile, board, scroller }: Places, favourites: Favourites): () => void {
  const { left, top, width, height } = tile.getBoundingClientRect();
  const picture = tile.cloneNode(true) as HTMLElement;
  picture.className += ` ${styles.picture}`;
  picture.inert = true;
  Object.assign(picture.style, { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` });
  board.append(picture);

  const listening = new AbortController();
  const { signal } = listening;
  const edges = new EdgeScroll(scroller, () => ({ width: 0, height: height + gap }));
  let finger = press;
  const letGo = () => {
    listening.abort();
    edges.stop();
    picture.remove();
    favourites.letGo();
  };
  const follow = () => {
    const { clientX, clientY } = finger;
    edges.follow(finger);
    picture.style.translate = `${clientX - press.clientX}px ${clientY - press.clientY}px`;
    const id = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>('[data-favourite]')?.dataset.favourite;
    const target = favourites.items.find((item) => String(item.id) === id);
    if (target) favourites.carryOver(target);
  };
  const on = (type: 'pointermove' | 'pointerup' | 'pointercancel', run: (event: PointerEvent) => void) =>
    board.addEventListener(type, (event) => event.pointerId === press.pointerId && run(event), { signal });
  on('pointermove', (event) => {
    finger = event;
    follow();
  });
  on('pointerup', letGo);
  on('pointercancel', letGo);
  // Scrolling brings other tiles under a finger that rests.
  scroller.addEventListener('scroll', follow, { signal });
  board.setPointerCapture(press.pointerId);
  return letGo;
}
