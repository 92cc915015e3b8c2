import type { ComponentType } from 'react';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { lazy } from '../../ui/navigation/lazy';
import type { AppNavigator } from '../../ui/navigation/navigator';
import type { Services } from '../../ui/services';
import { showThenOffer } from '../visit';

/** Props of a view for an object of the old cabinet. */
export interface HolderProps {
  holder: ObjectHolder;
}

const ObjectWindow = lazy(() => import('../../old/devices/ObjectWindow'));

/** Preloads the code of the object window. */
export const prepareRecordWindow = () => void ObjectWindow.load()?.catch(() => undefined);

/** Opens an object of the old cabinet; resolves when the user leaves it. With a title, it is a page of some settings. */
export async function showRecord(
  navigator: AppNavigator,
  record: ObjectRecord,
  Content?: ComponentType<HolderProps>,
  title?: string,
): Promise<void> {
  await navigator.push(ObjectWindow, { record, Content, title }, { title: title ?? record.name });
}

/** Opens an object from a list; resolves when the user is back. */
export async function visitRecord(services: Services, record: ObjectRecord): Promise<void> {
  await showThenOffer(services, () => showRecord(services.navigator, record));
}
