import type { ComponentType } from 'react';
import type { CloudObject } from '../../core/objects/cloudObject';
import { lazy } from '../../ui/navigation/lazy';
import { Skeleton } from '../../ui/states/Skeleton';
import type { ObjectTab } from './tabs';

/** The lists of an object's events and measurements. */
export type FeedList = 'journal' | 'telemetry';

export interface TabProps {
  object: CloudObject;
  tab: ObjectTab;
  /** The tab's name in the address, which also selects a list in it. */
  wantedTab?: string;
  /** Called with the shown list. */
  onList?: (list: FeedList) => void;
}

const TabSkeleton = () => <Skeleton kind="settings" rows={4} />;

// Each file in "contents" shows the tab of its name. Tabs from the catalog share a file for each `source`.
const files = import.meta.glob<{ default: ComponentType<TabProps> }>(['./contents/*.tsx', '!**/*.test.tsx']);
const tabViews = new Map(
  Object.entries(files).map(([path, load]) => [/([\w-]+)\.tsx$/.exec(path)![1], lazy(load, TabSkeleton)]),
);
const sourceFiles = { settings: 'settings', data: 'linked' };

export const contentsOf = ({ id, source, file }: ObjectTab) =>
  tabViews.get(file ?? (source ? sourceFiles[source] : id));
