import { observer } from 'mobx-react-lite';
import { Activity, useContext, useState } from 'react';
import { isControllerOffline } from '../../controls/isControllerOffline';
import { isFirstController } from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import { useApp, useHub } from '../../ui/appContext';
import { EntryContext, useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { ErrorBox } from '../../ui/states/ErrorBox';
import { LoadingSpinner } from '../../ui/states/LoadingSpinner';
import { contentsOf, type FeedList, type TabProps } from './contents';
import { LoadFailure } from './LoadFailure';
import { ObjectHeader } from './ObjectHeader';
import styles from './page.module.css';
import { type ObjectTarget, PageObject } from './pageObject';
import { objectPath } from './shareLink';
import { CascadeSummary } from './status/CascadeSummary';
import { HeatingMode } from './status/HeatingMode';
import { Phases } from './status/Phases';
import { StatusCard } from './status/StatusCard';
import { SystemPending } from './status/SystemPending';
import { UpdateCard } from './status/UpdateCard';
import { useUpdateWatch } from './status/useUpdateWatch';
import { SyncingNote } from './SyncingNote';
import { TabBar } from './TabBar';
import { firstTab, isSameTab, objectTabs, type ObjectTab, tabNamed } from './tabs';

interface ObjectPageProps extends ObjectTarget {
  /** The tab to open first, by its id or its key in links. */
  tab?: string;
}

/** The page of one object: its status, and everything else in tabs. */
export default observer(function ObjectPage({ tab, ...target }: ObjectPageProps) {
  const { objects } = useHub();
  const page = useHolder(() => new PageObject(objects, target));
  useUpdateWatch(page.object);
  const isStale = !!page.object && isControllerOffline(page.object);
  return (
    <PageFrame>
      <div className={styles.page} data-stale={isStale || undefined}>
        {page.object ? (
          <LoadedObject page={page} object={page.object} wantedTab={tab} />
        ) : (
          <>
            <ObjectHeader path={`/object/${target.id}${tab ? `?tab=${encodeURIComponent(tab)}` : ''}`} isLost={false} />
            {page.failure ? <LoadFailure page={page} /> : <LoadingSpinner />}
          </>
        )}
      </div>
    </PageFrame>
  );
});

/** The selected tab: the one from the link, until the user selects another. For an observer. */
function useSelectedTab(object: CloudObject, wantedTab?: string) {
  const { userSettings } = useHub();
  const { debugEnabled } = useApp().settings.current;
  const [chosenTab, setChosenTab] = useState(() => (wantedTab ? tabNamed(object, wantedTab, debugEnabled) : undefined));
  const isOffered = !!chosenTab && objectTabs(object, debugEnabled).some((tab) => isSameTab(tab, chosenTab));
  const selectedTab = isOffered ? chosenTab : firstTab(object, userSettings, debugEnabled);
  // A first tab chosen on another device affects only pages that open later.
  if (!isOffered && userSettings.state !== 'loading') setChosenTab(selectedTab);
  return [selectedTab, setChosenTab] as const;
}

interface LoadedObjectProps {
  page: PageObject;
  object: CloudObject;
  wantedTab?: string;
}

const LoadedObject = observer(function LoadedObject({ page, object, wantedTab }: LoadedObjectProps) {
  const [tab, setTab] = useSelectedTab(object, wantedTab);
  const [feedList, setFeedList] = useState<FeedList>();
  const entry = useContext(EntryContext);
  const select = async (wanted: ObjectTab) => {
    const confirmLeaving = isSameTab(wanted, tab) ? undefined : entry?.confirmLeaving;
    if (!confirmLeaving || (await confirmLeaving())) setTab(wanted);
  };
  return (
    <>
      <ObjectHeader object={object} path={objectPath(object, tab, feedList)} isLost={page.isLost} />
      <StatusCard object={object} />
      <SyncingNote object={object} />
      <SettingsFailure object={object} />
      <SystemPending object={object} />
      {!isFirstController(object.type) && <UpdateCard object={object} />}
      <CascadeSummary object={object} />
      <HeatingMode object={object} />
      <Phases object={object} />
      <TabBar object={object} selected={tab} onSelect={(wanted) => void select(wanted)} />
      <TabContents object={object} tab={tab} wantedTab={wantedTab} onList={setFeedList} />
    </>
  );
});

/** Tells why the tabs wait for the settings. */
const SettingsFailure = observer(function SettingsFailure({ object: { settingsFailure } }: { object: CloudObject }) {
  const { access } = useApp();
  return (
    settingsFailure !== undefined && (
      <div className={styles.failure}>
        <ErrorBox text={access.failureText(settingsFailure)} />
      </div>
    )
  );
});

/** Whether a tab shows events or measurements. */
const isFeed = ({ id, source }: ObjectTab) => !source && (id === 'telemetry' || id === 'journal');

/** The contents of the selected tab. Events and measurements keep their state behind the other tabs. */
const TabContents = observer(function TabContents({ object, tab, wantedTab, onList }: TabProps) {
  const [feedTab, setFeedTab] = useState<ObjectTab>();
  if (isFeed(tab) && feedTab?.id !== tab.id) setFeedTab(tab);
  const Feed = feedTab && contentsOf(feedTab);
  const Contents = isFeed(tab) ? undefined : contentsOf(tab);
  return (
    <>
      {Feed && (
        <Activity mode={isFeed(tab) ? 'visible' : 'hidden'}>
          <Feed object={object} tab={feedTab} wantedTab={wantedTab} onList={onList} />
        </Activity>
      )}
      {Contents && <Contents key={`${tab.source} ${tab.id}`} object={object} tab={tab} wantedTab={wantedTab} />}
    </>
  );
});
