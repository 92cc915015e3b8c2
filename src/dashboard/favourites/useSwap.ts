import { type PointerEvent as Press, type RefObject, useCallback, useEffect, useRef } from 'react';
import type { ObjectHolder } from '../../core/objects/objectHolder';
import { whenHeld } from '../../ui/motion/whenHeld';
import type { Favourites } from './favourites';
import styles from './TileBoard.module.css';

/** Called when a finger, or the mouse, comes down on a tile. */
export type PressFavourite = (favourite: ObjectHolder, press: Press<HTMLElement>) => void;

/** How long a tile is held to begin sort mode, and in sort mode to be taken up. */
const beginTime = 500;
const takeTime = 1000;

/** Tiles change places under the finger that carries one of them. */
export function useSwap(board: RefObject<HTMLElement | null>, favourites: Favourites): PressFavourite {
  const { isSorting } = favourites;
  const end = useRef<() => void>(undefined);

  // The browser takes the finger for scrolling unless this listener was there before the finger.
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
    (favourite, { currentTarget: tile, nativeEvent: press }) =>
      whenHeld(press, favourites.isSorting ? takeTime : beginTime, () => {
        if (!favourites.isSorting) return favourites.sort();
        favourites.take(favourite);
        if (favourites.held) end.current = carry(press, tile, board.current!, favourites);
      }),
    [board, favourites],
  );
}

/** A picture of the tile follows the finger; the tile itself stays on the board. */
function carry(press: PointerEvent, tile: HTMLElement, board: HTMLElement, favourites: Favourites): () => void {
  const { left, top, width, height } = tile.getBoundingClientRect();
  const picture = tile.cloneNode(true) as HTMLElement;
  picture.className += ` ${styles.picture}`;
  picture.inert = true;
  Object.assign(picture.style, { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` });
  board.append(picture);

  const listening = new AbortController();
  const letGo = () => {
    listening.abort();
    picture.remove();
    favourites.letGo();
  };
  const follow = ({ clientX, clientY }: PointerEvent) => {
    picture.style.translate = `${clientX - press.clientX}px ${clientY - press.clientY}px`;
    const id = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>('[data-favourite]')?.dataset.favourite;
    const target = favourites.items.find((item) => String(item.id) === id);
    if (target) favourites.carryOver(target);
  };
  const on = (type: 'pointermove' | 'pointerup' | 'pointercancel', run: (event: PointerEvent) => void) =>
    board.addEventListener(type, (event) => event.pointerId === press.pointerId && run(event), {
      signal: listening.signal,
    });
  on('pointermove', follow);
  on('pointerup', letGo);
  on('pointercancel', letGo);
  board.setPointerCapture(press.pointerId);
  return letGo;
}
