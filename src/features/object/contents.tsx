import type { ComponentType } from 'react';
import type { CloudObject } from '../../core/objects/cloudObject';
import { lazy } from '../../ui/navigation/lazy';
import { Skeleton } from '../../ui/states/Skeleton';
import type { ObjectTab } from './tabs';

/** What has happened to an object, and what it has measured. */
export type FeedList = 'journal' | 'telemetry';

export interface TabProps {
  object: CloudObject;
  tab: ObjectTab;
  /** What the address has called it, where a tab holds several lists. */
  wanted?: string;
  /** Told which of them is on show. */
  onList?: (list: FeedList) => void;
}

const Waiting = () => <Skeleton kind="settings" rows={4} />;

// Each file in the folder is a tab, by its name. Tabs that the catalog describes share one file for each sort.
const files = import.meta.glob<{ default: ComponentType<TabProps> }>(['./contents/*.tsx', '!**/*.test.tsx']);
const views = new Map(
  Object.entries(files).map(([path, load]) => [/([\w-]+)\.tsx$/.exec(path)![1], lazy(load, Waiting)]),
);
const shared = { settings: 'settings', data: 'linked' };

/** What a tab shows. */
export const contentsOf = ({ id, source, file }: ObjectTab) => views.get(file ?? (source ? shared[source] : id));
