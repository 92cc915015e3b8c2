import { TimeoutFailure } from '../api/errors';
import type { CloudObject } from '../objects/cloudObject';
import { inTime } from '../turns';
import type { Lists } from './lists';
import type { LightChoice } from './objectLists';

/** A controller, and no part of one. */
export const isWholeSystem = ({ isSystem, parentId }: CloudObject) => isSystem && parentId === undefined;

/** The account's controllers. Fails when they don't come within so many milliseconds. */
export const wholeSystems = (lists: Lists, patience: number) =>
  allObjects(lists, { kind: 'devices', accepts: isWholeSystem }, patience);

/** What the account has at this moment, without settings. Fails when it doesn't come within so many milliseconds. */
export async function allObjects(lists: Lists, choice: LightChoice, patience: number): Promise<readonly CloudObject[]> {
  const list = lists.light(choice);
  try {
    await inTime(
      () => list.refresh(),
      patience,
      () => new TimeoutFailure(patience),
    );
    if (list.failure) throw list.failure;
    return list.items;
  } finally {
    list.close();
  }
}
