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
  const boardElement = useRef<HTMLDivElement>(null);
  const pressFavourite = useSwap(boardElement, scroller, favourites);
  const highlighted = page === favourites.shownPage ? favourites.newestFavourite : undefined;
  return (
    <div
      ref={boardElement}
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
          isFullWidth={hasLines || untracked(() => bodyOf(favourite.record).isFullWidth)}
          isLine={hasLines}
          controller={page === 'all' ? favourites.controllerOfNamesake(favourite) : undefined}
          isNewest={favourite === highlighted}
          onPress={pressFavourite}
        />
      ))}
    </div>
  );
});
