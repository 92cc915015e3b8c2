import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { menuCondition } from '../../core/menuCondition';
import { loadAndOpen } from '../../ui/navigation/loadAndOpen';
import { useBack } from '../../ui/navigation/page';
import { useServices } from '../../ui/services';
import { catalogTabs, fixedTabs, opensOverMenu } from './homeTabs';
import { Tabs } from './Tabs';

interface HomePageProps {
  /** The key of the tab that the address names. */
  tab: string;
  query?: Readonly<Record<string, string>>;
}

/** The home page. Its tabs come from the catalog; in the old cabinet they are fixed. */
export default observer(function HomePage({ tab, query }: HomePageProps) {
  const services = useServices();
  const { app, hub, navigator } = services;
  const [fixedTab, setFixedTab] = useState('main');

  useBack(() =>
    loadAndOpen(
      navigator,
      () => import('./askToExit'),
      ({ askToExit }) => askToExit(services),
    ),
  );

  if (app.access.cabinet === 'old') {
    const tabs = fixedTabs(app.session.account?.isAdmin ?? false);
    // Remounts the tabs when an administrator changes accounts, so that nothing of the last one stays.
    return <Tabs key={app.admin.visitedUser} tabs={tabs} selectedKey={fixedTab} onSelect={setFixedTab} />;
  }
  const { access, attention } = hub.accountFeed;
  const news = {
    attentionCount: attention,
    hasMoreNews: Boolean(access.friends || access.technicians || hub.cloudMigration.count) || app.update.isAvailable,
    openAttention: () =>
      loadAndOpen(
        navigator,
        () => import('../../features/attention/openAttention'),
        ({ openAttention }) => openAttention(navigator, hub),
      ),
  };
  const tabs = catalogTabs(app.catalogs.current.menu, (word) => menuCondition(app, word), news);
  const selectTab = (key: string) => navigator.go(`/${key}`);
  const openTab = (key: string) => {
    const homeTab = tabs.find((one) => one.key === key);
    if (!homeTab || !opensOverMenu(homeTab)) return selectTab(key);
    const { Page, label, menu } = homeTab;
    void navigator.push(Page, { label, query: {}, menu, openTab }, { title: label });
  };
  return <Tabs tabs={tabs} selectedKey={tab} query={query} onSelect={selectTab} openTab={openTab} />;
});
