import { untracked } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type RefObject, useRef } from 'react';
import { useApp } from '../../ui/appContext';
import { bodyOf } from './bodies';
import type { Favourites, PageKey } from './favourites';
import { FavouriteTile } from './FavouriteTile';
import styles from './TileBoard.module.css';
import { useSwap } from './useSwap';

export interface TileBoardProps {
  favourites: Favourites;
  page: PageKey;
  /** The element that scrolls the board. */
  scroller: RefObject<HTMLElement | null>;
}

/** The favourites as tiles, two in a row, or as lines. A change of an object redraws only its own tile. */
export const TileBoard = observer(function TileBoard({ favourites, page, scroller }: TileBoardProps) {
  const { settings } = useApp();
  const hasLines = settings.current.lineWidgetsMode;
  const board = useRef<HTMLDivElement>(null);
  const press = useSwap(board, scroller, favourites);
  const newest = page === favourites.shown ? favourites.newest : undefined;
  return (
    <div
      ref={board}
      className={styles.board}
      data-sorting={favourites.isSorting || undefined}
      // Otherwise a long press would open the browser's own menu.
      onContextMenu={(event) => event.preventDefault()}
    >
      {favourites.itemsOn(page).map((favourite) => (
        <FavouriteTile
          key={favourite.id}
          holder={favourite}
          favourites={favourites}
          // Untracked, since an object's kind never changes.
          isWhole={hasLines || untracked(() => bodyOf(favourite.record).isWhole)}
          isLine={hasLines}
          isNewest={favourite === newest}
          onPress={press}
        />
      ))}
    </div>
  );
});
