import { observer } from 'mobx-react-lite';
import { Activity, useState } from 'react';
import { TabFrame } from '../../ui/frames/TabFrame';
import { usePageTitle } from '../../ui/navigation/page';
import { PageBoundary } from '../../ui/navigation/PageBoundary';
import type { HomeTab } from './homeTabs';

type Query = Readonly<Record<string, string>>;

const noQuery: Query = {};

interface TabsProps {
  tabs: HomeTab[];
  selected: string;
  query?: Query;
  onSelect: (key: string) => void;
  /** Opens a tab from within a page; `onSelect` by default. */
  openTab?: (key: string) => void;
}

/** The tab bar with the selected page above it. Opened pages stay mounted, with their effects off while hidden. */
export const Tabs = observer(function Tabs({
  tabs,
  selected,
  query = noQuery,
  onSelect,
  openTab = onSelect,
}: TabsProps) {
  const current = tabs.find((tab) => tab.key === selected && !tab.open) ?? tabs[0]!;
  const [opened, setOpened] = useState<Record<string, Query>>({});
  usePageTitle(current.label);
  if (opened[current.key] !== query) setOpened({ ...opened, [current.key]: query });

  return (
    <TabFrame tabs={tabs.filter((tab) => tab.isShown)} selected={current.key} onSelect={onSelect}>
      {tabs
        .filter(({ key }) => key in opened)
        .map(({ key, label, menu, Page }) => (
          <Activity key={key} mode={key === current.key ? 'visible' : 'hidden'}>
            <PageBoundary isShown={key === current.key}>
              <Page label={label} query={opened[key]!} menu={menu} openTab={openTab} />
            </PageBoundary>
          </Activity>
        ))}
    </TabFrame>
  );
});
