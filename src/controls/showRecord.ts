import type { ComponentType } from 'react';
import type { ObjectRecord } from '../core/model/records/objectRecord';
import type { ObjectHolder } from '../core/objects/objectHolder';
import { lazy } from '../ui/navigation/lazy';
import type { AppNavigator } from '../ui/navigation/navigator';

/** What shows or changes an object of the old cabinet. */
export interface HolderProps {
  holder: ObjectHolder;
}

const ObjectWindow = lazy(() => import('../old/devices/ObjectWindow'));

/** Fetches the code of that window, which the user is about to open. */
export const prepareRecordWindow = () => void ObjectWindow.load()?.catch(() => undefined);

/** Opens the window of an object of the old cabinet; ends when it is left. */
export async function showRecord(
  navigator: AppNavigator,
  record: ObjectRecord,
  Content?: ComponentType<HolderProps>,
): Promise<void> {
  await navigator.push(ObjectWindow, { record, Content }, { title: record.name });
}
