import { TimeoutFailure } from '../api/errors';
import type { CloudObject } from '../objects/cloudObject';
import { withTimeout } from '../turns';
import type { Lists } from './lists';
import { type LightChoice, LightObjects } from './objectLists';

/** A controller, and not a part of one. */
export const isWholeSystem = ({ isSystem, parentId }: CloudObject) => isSystem && parentId === undefined;

/** Loads the account's controllers. Rejects after this time limit. */
export const wholeSystems = (lists: Lists, limitMs: number) =>
  allObjects(lists, { kind: 'devices', accepts: isWholeSystem }, limitMs);

/** Loads the account's current objects, without their settings. Rejects after this time limit. */
export async function allObjects(lists: Lists, choice: LightChoice, limitMs: number): Promise<readonly CloudObject[]> {
  const list = new LightObjects(lists.feeds, choice);
  try {
    await withTimeout(
      () => list.refresh(),
      limitMs,
      () => new TimeoutFailure(limitMs),
    );
    if (list.failure) throw list.failure;
    return list.items;
  } finally {
    list.close();
  }
}
