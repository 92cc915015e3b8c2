import type { App } from '../../core/app';
import { logLine } from '../../core/log/logLine';
import { typeCode } from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { type ObjectTab, tabKey } from './tabs';

/** The address of an object's page in the app and in the cabinet. */
export function objectPath(object: CloudObject, tab?: ObjectTab): string {
  const path = `/${typeCode(object.type).kind === 2 ? 'program' : 'device'}/${object.id}`;
  return tab ? `${path}?tab=${encodeURIComponent(tabKey(object, tab))}` : path;
}

/** Offers the link to a page of the cabinet to other apps. */
export async function shareLink({ access, notices, platform }: App, path: string): Promise<void> {
  try {
    const result = await platform.share(access.address.replace(/\/+$/, '') + path);
    if (result === 'copied') notices.show({ title: translate('Link copied'), tone: 'success' });
  } catch (failure) {
    logLine(`Could not open share sheet: ${failure}`);
    notices.show({ title: translate('Share'), details: translate('Share failed'), tone: 'warning' });
  }
}
