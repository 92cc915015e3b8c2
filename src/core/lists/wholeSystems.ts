import { TimeoutFailure } from '../api/errors';
import type { CloudObject } from '../objects/cloudObject';
import { inTime } from '../turns';
import type { Lists } from './lists';

/** A controller, and no part of one. */
export const isWholeSystem = ({ isSystem, parentId }: CloudObject) => isSystem && parentId === undefined;

/** The account's controllers. Fails when they don't come within so many milliseconds. */
export async function wholeSystems(lists: Lists, patience: number): Promise<readonly CloudObject[]> {
  const list = lists.light({ kind: 'devices', accepts: isWholeSystem });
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
