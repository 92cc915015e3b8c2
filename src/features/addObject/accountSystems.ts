import { TimeoutFailure } from '../../core/api/errors';
import type { Lists } from '../../core/lists/lists';
import { logLine } from '../../core/log/logLine';
import type { CloudObject } from '../../core/objects/cloudObject';
import { inTime } from '../../core/turns';

const limit = 4000;

/** The account's controllers; undefined when they don't come in time, which ends nothing. */
export async function accountSystems(lists: Lists): Promise<readonly CloudObject[] | undefined> {
  const list = lists.light({ kind: 'devices', accepts: isWhole });
  try {
    await inTime(() => list.refresh(), limit, new TimeoutFailure(limit));
    if (list.failure) throw list.failure;
    return list.items;
  } catch (failure) {
    logLine(`AccountSystems: список систем не получен: ${failure}`);
    return undefined;
  } finally {
    list.close();
  }
}

/** A controller, and no part of one. */
export const isWhole = ({ isSystem, parentId }: CloudObject) => isSystem && parentId === undefined;
