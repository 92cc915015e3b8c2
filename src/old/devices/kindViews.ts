import type { ComponentType } from 'react';
import type { HolderProps } from '../../controls/old/showRecord';
import { kindOf } from '../../core/model/old/kinds';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { lazy } from '../../ui/navigation/lazy';
import { SettingsSkeleton } from './SettingsSkeleton';

// Each file in "kinds" is the view of the kind that it is named after.
const files = import.meta.glob<{ default: ComponentType<HolderProps> }>(['./kinds/*.tsx', '!**/*.test.tsx']);
const views = new Map(
  Object.entries(files).map(([path, load]) => [/([^/]+)\.tsx$/.exec(path)![1]!, lazy(load, SettingsSkeleton)]),
);

/** The view of an object: that of its first kind that has one, otherwise the generic view of a device. */
export function viewOf(record: ObjectRecord): ComponentType<HolderProps> {
  const kind = kindOf(record).kindNames.find((name) => views.has(name)) ?? 'device';
  return views.get(kind)!;
}
