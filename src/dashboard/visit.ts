import { showObject } from '../controls/showObject';
import { showRecord } from '../controls/showRecord';
import type { ObjectRecord } from '../core/model/records/objectRecord';
import type { CloudObject } from '../core/objects/cloudObject';
import type { AppNavigator } from '../ui/navigation/navigator';

/** Opens an object from a list; ends when the user is back there. */
export async function visitObject(navigator: AppNavigator, object: CloudObject): Promise<void> {
  await showObject(navigator, object);
}

/** The same for an object of the old cabinet. */
export async function visitRecord(navigator: AppNavigator, record: ObjectRecord): Promise<void> {
  await showRecord(navigator, record);
}
