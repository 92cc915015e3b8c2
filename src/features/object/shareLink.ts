import type { App } from '../../core/app';
import { logLine } from '../../core/log/logLine';
import { programmeKind, typeCode } from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import type { FeedList } from './contents';
import { type ObjectTab, tabKey } from './tabs';

/**
 * The path of an object's page, in the app and in the cabinet.
 * @param list the list that the tab shows, if it has two
 */
export function objectPath(object: CloudObject, tab?: ObjectTab, list?: FeedList): string {
  const path = `/${typeCode(object.type).kind === programmeKind ? 'program' : 'device'}/${object.id}`;
  if (!tab) return path;
  const key = tab.id === 'telemetry' && !tab.source ? (list ?? tab.id) : tabKey(object, tab);
  return `${path}?tab=${encodeURIComponent(key)}`;
}

/** Shares or copies the link to a page of the cabinet. */
export async function shareLink({ access, notices, messages, platform }: App, path: string): Promise<void> {
  try {
    const result = await platform.share(access.address.replace(/\/+$/, '') + path);
    if (result === 'copied') notices.show({ title: translate('Link copied'), tone: 'success' });
  } catch (failure) {
    logLine(`Could not open share sheet: ${failure}`);
    void messages.show({
      id: 'share.failed',
      kind: 'warning',
      title: translate('Share'),
      text: translate('Share failed'),
    });
  }
}
