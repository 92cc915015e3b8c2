import { observer } from 'mobx-react-lite';
import { Activity, useState } from 'react';
import { TabFrame } from '../../ui/frames/TabFrame';
import { PageBoundary } from '../../ui/navigation/PageBoundary';
import type { HomeTab } from './homeTabs';

type Query = Readonly<Record<string, string>>;

const noQuery: Query = {};

interface TabsProps {
  tabs: HomeTab[];
  selectedKey: string;
  query?: Query;
  onSelect: (key: string) => void;
  /** Opens a tab from within a page; `onSelect` by default. */
  openTab?: (key: string) => void;
}

/** The tab bar with the selected page above it. Opened pages stay mounted, with their effects off while hidden. */
export const Tabs = observer(function Tabs({
  tabs,
  selectedKey,
  query = noQuery,
  onSelect,
  openTab = onSelect,
}: TabsProps) {
  const currentTab = tabs.find((tab) => tab.key === selectedKey && !tab.open) ?? tabs[0]!;
  const [openedQueries, setOpenedQueries] = useState<Record<string, Query>>({});
  if (openedQueries[currentTab.key] !== query) setOpenedQueries({ ...openedQueries, [currentTab.key]: query });

  return (
    <TabFrame tabs={tabs.filter((tab) => tab.isShown)} selected={currentTab.key} onSelect={onSelect}>
      {tabs
        .filter(({ key }) => key in openedQueries)
        .map(({ key, label, menu, Page }) => (
          <Activity key={key} mode={key === currentTab.key ? 'visible' : 'hidden'}>
            <PageBoundary isShown={key === currentTab.key}>
              <Page label={label} query={openedQueries[key]!} menu={menu} openTab={openTab} />
            </PageBoundary>
          </Activity>
        ))}
    </TabFrame>
  );
});
