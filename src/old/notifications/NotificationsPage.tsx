import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { TabStrip } from '../../controls/old/TabStrip';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { SearchField } from '../../ui/fields/SearchField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { useRefresh } from '../../ui/lists/useRefresh';
import { useRefreshOnReturn } from '../../ui/lists/useRefreshOnReturn';
import { lazy } from '../../ui/navigation/lazy';
import { useDoubleTapGuard, useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useServices } from '../../ui/services';
import { lastDay, NotificationLists } from './notificationLists';
import styles from './notifications.module.css';
import { InvitationsTab, NewsTab, SentTab } from './tabs';

const PeriodPage = lazy(() => import('../../controls/old/PeriodPage'));
const FilterSheet = lazy(() => import('../../ui/choices/FilterSheet'));
const SystemsPage = lazy(() => import('./SystemsPage'));
const TypesPage = lazy(() => import('./TypesPage'));

type Tab = 'sent' | 'news' | 'invitations';

const tabViews = { sent: SentTab, news: NewsTab, invitations: InvitationsTab };

/** The old cabinet's notifications, its news, and the invitations from other users. */
export default observer(function NotificationsPage() {
  const { app, navigator } = useServices();
  const lists = useHolder(() => new NotificationLists(app.oldCabinet));
  useRefreshOnReturn(() => lists.renew());
  const [tab, setTab] = useState<Tab>('sent');
  const TabView = tabViews[tab];
  const { systems, invitations } = lists;
  const list = useRef<HTMLDivElement>(null);
  const showFirst = () => list.current!.closest('main')!.scrollTo(0, 0);
  // The next invitation moves up to the place of an answered one.
  useDoubleTapGuard(invitations.items.length);

  const pickTime = async () => {
    const time = await navigator.push(PeriodPage, { ...lastDay, ...lists.time, hasTimes: true });
    if (time) void lists.setTime(time);
  };
  const openSettings = () => {
    const [onlySystem] = systems.items;
    if (onlySystem && systems.summary.count === 1) void navigator.push(TypesPage, { systems: [onlySystem] });
    else void navigator.push(SystemsPage, {});
  };
  const refresh = {
    sent: useRefresh(lists.history, () => lists.refreshSent()),
    news: useRefresh(lists.news),
    invitations: useRefresh(invitations),
  };

  const toolButton = (id: string, icon: string, label: string, onPress: () => void, isSelected?: boolean) => (
    <Button
      kind="round"
      icon={icon}
      label={translate(label)}
      isSelected={isSelected}
      onPress={onPress}
      id={`notifications.${id}`}
    />
  );
  const period = toolButton('period', 'assets/icons/calendar.svg', 'Period', () => void pickTime());
  const settings = toolButton('settings', 'qci-settings', 'Settings', openSettings);
  const actions = (
    <>
      {tab === 'sent' && period}
      {settings}
    </>
  );
  return (
    <PageFrame
      bar={
        <>
          <TitleBar title={translate('Notifications_more')} action={actions} />
          <div className={styles.controls}>
            <TabStrip<Tab>
              label={translate('Notifications_more')}
              tabs={[
                { key: 'sent', title: translate('All notifications') },
                { key: 'news', title: translate('News') },
                { key: 'invitations', title: translate('Invites') },
              ]}
              selected={tab}
              onSelect={(key) => {
                setTab(key);
                showFirst();
              }}
              id="notifications.tab"
            />
            <div className={styles.tools}>
              <SearchField
                onChange={(text) => {
                  lists.setSearch(text);
                  showFirst();
                }}
                id="notifications.search"
              />
              {tab === 'sent' &&
                toolButton(
                  'filters',
                  'qci-sliders',
                  'Filters',
                  () => void navigator.sheet(FilterSheet, { filters: lists }),
                  lists.isFiltered,
                )}
            </div>
          </div>
        </>
      }
    >
      <PullToRefresh onRefresh={refresh[tab]}>
        <div ref={list}>
          <TabView lists={lists} />
        </div>
      </PullToRefresh>
    </PageFrame>
  );
});
