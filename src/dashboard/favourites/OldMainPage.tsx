import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { StatusDot } from '../../ui/basics/StatusDot';
import { TitleBar } from '../../ui/frames/TitleBar';
import { Icon } from '../../ui/icons/Icon';
import { lazy } from '../../ui/navigation/lazy';
import { useHolder, usePage } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useServices } from '../../ui/services';
import { visitRecord } from '../visit';
import { BoardPager } from './BoardPager';
import { Favourites } from './favourites';
import styles from './OldMainPage.module.css';

const TreePanel = lazy(() => import('./TreePanel'));
const ViewSheet = lazy(() => import('./ViewSheet'));

const pause = 15_000;

/** The first page of a home in the old cabinet: the user's favourites. */
export default observer(function OldMainPage() {
  const { app, hub } = useServices();
  const favourites = useHolder(() => new Favourites(app, hub));
  const { isTop } = usePage();
  // The old cabinet tells nothing by itself; a page above may have changed something.
  useEffect(() => {
    if (!isTop) return;
    const refresh = () => {
      if (app.foreground.isActive && !favourites.list.isLoading) void favourites.reload();
    };
    const timer = setInterval(refresh, pause);
    refresh();
    void favourites.loadSystems();
    return () => clearInterval(timer);
  }, [app, favourites, isTop]);
  return (
    <PageFrame bar={<MainBar favourites={favourites} />}>
      <BoardPager favourites={favourites} />
    </PageFrame>
  );
});

const MainBar = observer(function MainBar({ favourites }: { favourites: Favourites }) {
  const services = useServices();
  const { navigator } = services;
  const add = async () => {
    const { addFavourites } = await import('./addFavourites');
    await addFavourites(services, favourites);
  };
  return (
    <div className={styles.bar}>
      <TitleBar
        title={translate('Widgets')}
        back={<Systems favourites={favourites} />}
        action={
          !favourites.isSorting && (
            <>
              <Button
                kind="round"
                icon="plus"
                label={translate('Add to favorites')}
                onPress={() => void add()}
                id="board.add"
              />
              <Button
                kind="round"
                icon="qci-sliders"
                label={translate('Widgets view')}
                onPress={() => void navigator.sheet(ViewSheet, { favourites })}
                id="board.view"
              />
            </>
          )
        }
      />
    </div>
  );
});

/** Whether all controllers are online; opens the panel with them and all that belongs to them. */
const Systems = observer(function Systems({ favourites }: { favourites: Favourites }) {
  const services = useServices();
  const { count, offline } = favourites.pager.summary;
  const open = async () => {
    const record = await services.navigator.sheet(TreePanel, {});
    if (record) await visitRecord(services, record);
  };
  return (
    <Pressable
      className={styles.systems!}
      aria-label={translate('Systems')}
      onPress={() => void open()}
      data-testid="board.systems"
    >
      <Icon name="assets/icons/cloudcon.svg" size={24} />
      {!!count && <StatusDot state={offline === 0 ? 'online' : 'offline'} />}
    </Pressable>
  );
});
