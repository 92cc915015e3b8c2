import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { translate } from '../../core/texts/translate';
import type { Http } from '../../platform/http';
import { useApp } from '../../ui/appContext';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useRefresh } from '../../ui/lists/useRefresh';
import { useDoubleTapGuard } from '../../ui/navigation/page';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import styles from './BoardPager.module.css';
import { BoardTabs, SortBar } from './BoardTabs';
import type { Favourites, PageKey } from './favourites';
import { StoryFeed } from './stories/stories';
import { StoriesStrip, StripFold } from './stories/StoriesStrip';
import { TileBoard, type TileBoardProps } from './TileBoard';
import { useAddFavourites } from './useAddFavourites';

/** The favourites on pages that the user can swipe through, one for each controller. */
export const BoardPager = observer(function BoardPager({ favourites }: { favourites: Favourites }) {
  const { pages, shownPage, sortMode } = favourites;
  const { platform, session, settings } = useApp();
  const [fold] = useState(() => {
    const http: Http = async (request) => {
      await session.accountChecked;
      return platform.http(request);
    };
    const isDebug = () => settings.current.debugEnabled;
    return new StripFold(new StoryFeed({ http, preferences: platform.preferences, isDebug }));
  });
  const pager = useRef<HTMLDivElement>(null);
  // After a removal, and after sort mode, other tiles move under the finger.
  useDoubleTapGuard(sortMode?.items.length);
  const shownIndex = Math.max(
    pages.findIndex(({ key }) => key === shownPage),
    0,
  );

  // The page's index may change, and a hidden pager loses its scroll position.
  useLayoutEffect(() => {
    const { clientWidth, scrollLeft } = pager.current!;
    // After a swipe, the pager is there already.
    if (Math.round(scrollLeft / clientWidth) !== shownIndex) pager.current!.scrollLeft = shownIndex * clientWidth;
  }, [shownIndex]);

  const showScrolledPage = ({ clientWidth, scrollLeft }: Element) => {
    const index = Math.round(scrollLeft / clientWidth);
    const isAtRest = Math.abs(scrollLeft - index * clientWidth) < 2;
    const page = pages[index];
    if (isAtRest && page) favourites.showPage(page.key);
  };
  const scrollToPage = (page: PageKey) => {
    const index = pages.findIndex(({ key }) => key === page);
    pager.current!.scrollTo({ left: index * pager.current!.clientWidth, behavior: 'smooth' });
  };
  return (
    <div className={styles.frame}>
      <StoriesStrip fold={fold} />
      <BoardTabs favourites={favourites} onSelect={scrollToPage} />
      {sortMode && <SortBar sortMode={sortMode} />}
      <div
        ref={pager}
        className={styles.pager}
        data-sideways
        onScroll={({ currentTarget }) => showScrolledPage(currentTarget)}
        data-testid="board.pages"
      >
        {pages.map(({ key }) => (
          <Page key={key} favourites={favourites} page={key} fold={fold} />
        ))}
      </div>
    </div>
  );
});

interface PageProps {
  favourites: Favourites;
  page: PageKey;
}

/** A page of the board, drawn once it has come into view. */
const Page = observer(function Page({ favourites, page, fold }: PageProps & { fold: StripFold }) {
  const pageElement = useRef<HTMLDivElement>(null);
  const [isSeen, setSeen] = useState(page === favourites.shownPage);
  useEffect(() => {
    if (isSeen) return;
    // The neighbouring page always touches the edge of the screen.
    const options = { rootMargin: '0px -1px' };
    const watch = new IntersectionObserver(([seen]) => seen!.isIntersecting && setSeen(true), options);
    watch.observe(pageElement.current!);
    return () => watch.disconnect();
  }, [isSeen]);
  const refresh = useRefresh(favourites.list, async () => {
    await Promise.all([favourites.reload(), favourites.systemsPager.loadAll()]);
  });
  return (
    <div
      ref={pageElement}
      className={styles.page}
      onScroll={({ currentTarget }) => fold.scroll(currentTarget.scrollTop)}
    >
      <PullToRefresh onRefresh={refresh} onPull={(way) => fold.pull(way)} id={`board.page.${page}`}>
        {isSeen && <Content favourites={favourites} page={page} scroller={pageElement} />}
      </PullToRefresh>
    </div>
  );
});

const Content = observer(function Content({
  favourites,
  page,
  scroller,
}: PageProps & Pick<TileBoardProps, 'scroller'>) {
  const { access } = useApp();
  const add = useAddFavourites(favourites);
  const { list, pages, isSorting } = favourites;
  if (favourites.itemsOn(page).length || isSorting)
    return <TileBoard favourites={favourites} page={page} scroller={scroller} />;
  if (list.failure && !list.items.length)
    return <EmptyState icon="alert" title={access.failureText(list.failure)} onRetry={() => void list.retry()} />;
  if (!list.isLoaded) return <Skeleton kind="board" />;
  // If other controllers have favourites, this page has no tab with its name.
  const { title, hasTab } = pages.find(({ key }) => key === page)!;
  return (
    <>
      {!hasTab && page !== 'all' && <h2 className={styles.owner}>{title}</h2>}
      <EmptyState
        icon="assets/icons/grid.svg"
        title={translate('dashboardEmpty.noTiles')}
        action={{ label: translate('Add to favorites'), onPress: () => void add(), id: 'board.empty.add' }}
      />
    </>
  );
});
