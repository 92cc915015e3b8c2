import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Activity, useEffect } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { visitRecord } from '../../controls/old/showRecord';
import { ProjectBrowser } from '../../core/projects/old/projectBrowser';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { StatusDot } from '../../ui/basics/StatusDot';
import { Segments } from '../../ui/choices/Segments';
import { TitleBar } from '../../ui/frames/TitleBar';
import { Icon } from '../../ui/icons/Icon';
import { lazy } from '../../ui/navigation/lazy';
import { loadAndOpen } from '../../ui/navigation/loadAndOpen';
import { useHeading, useHolder, usePage } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useServices } from '../../ui/services';
import { OfflineNote } from '../../ui/states/OfflineNote';
import { BoardPager } from './BoardPager';
import { Favourites } from './favourites';
import styles from './OldMainPage.module.css';
import { useAddFavourites } from './useAddFavourites';

const OldProjects = lazy(() => import('../../features/projects/old/OldProjects'));
const TreePanel = lazy(() => import('./TreePanel'));
const ViewSheet = lazy(() => import('./ViewSheet'));

const pollInterval = 15_000;

/** The home page of the old cabinet: the user's favourites or projects. */
export default observer(function OldMainPage({ label }: { label: string }) {
  const { app, hub } = useServices();
  const favourites = useHolder(() => new Favourites(app, hub));
  const { browser } = useHolder(() => {
    const browser = new ProjectBrowser({ objects: hub.objects, oldCabinet: app.oldCabinet });
    return { browser, open: () => void browser.restore(), close: () => browser.close() };
  });
  useHeading(label);
  const { isTop } = usePage();
  const { foreground } = app;
  const showsProjects = app.settings.current.mainView > 0;
  // The old cabinet has to be polled; at once when a page above is closed, since it may have changed something.
  useEffect(
    () =>
      foreground.poll(pollInterval, () => {
        if (!favourites.systemsPager.isLoading) void favourites.systemsPager.loadAll();
        if (!showsProjects && !favourites.list.isLoading)
          void favourites.reload().then(() => runInAction(() => hub.hasFavourites.set(true)));
      }),
    [favourites, hub, foreground, isTop, showsProjects],
  );
  return (
    <PageFrame
      isWide
      bar={
        <>
          <MainBar favourites={favourites} browser={browser} />
          <OfflineNote isShown={!showsProjects && favourites.list.isLost} />
        </>
      }
    >
      {/* Stays mounted, so that the pages keep their scroll positions. */}
      <Activity mode={showsProjects ? 'hidden' : 'visible'}>
        <BoardPager favourites={favourites} />
      </Activity>
      {showsProjects && <OldProjects browser={browser} isShown={isTop} />}
    </PageFrame>
  );
});

interface MainBarProps {
  favourites: Favourites;
  browser: ProjectBrowser;
}

const MainBar = observer(function MainBar({ favourites, browser }: MainBarProps) {
  const { settings } = useServices().app;
  const { mainView } = settings.current;
  return (
    <div className={styles.bar}>
      <TitleBar
        title={
          <div className={styles.choice}>
            <Segments
              label={translate('Main view')}
              options={[
                { value: 0, label: translate('Widgets') },
                { value: 1, label: translate('Projects') },
              ]}
              value={Math.min(mainView, 1)}
              onChange={(view) => void settings.change({ mainView: view })}
              id="main.view"
            />
          </div>
        }
        leading={<Systems favourites={favourites} />}
        action={mainView > 0 ? <ProjectActions browser={browser} /> : <BoardActions favourites={favourites} />}
      />
    </div>
  );
});

const BoardActions = observer(function BoardActions({ favourites }: { favourites: Favourites }) {
  const { navigator } = useServices();
  const add = useAddFavourites(favourites);
  if (favourites.isSorting) return null;
  return (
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
  );
});

const ProjectActions = observer(function ProjectActions({ browser }: { browser: ProjectBrowser }) {
  const { navigator } = useServices();
  const press = async () => {
    if (browser.openProject) return browser.show();
    await loadAndOpen(
      navigator,
      () => import('../../features/projects/old/addProject'),
      ({ addProject }) => addProject(navigator, browser),
    );
  };
  return (
    <Button
      kind="round"
      icon={browser.openProject ? 'assets/icons/project.svg' : 'plus'}
      label={translate(browser.openProject ? 'All projects' : 'New project')}
      onPress={() => void press()}
      id="projects.add"
    />
  );
});

/** Shows whether all controllers are online, and opens the panel with the controllers and their objects. */
const Systems = observer(function Systems({ favourites }: { favourites: Favourites }) {
  const services = useServices();
  const { count, offline } = favourites.systemsPager.summary;
  const open = async () => {
    const record = await services.navigator.sheet(TreePanel, { hasSearch: count !== 1 });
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
