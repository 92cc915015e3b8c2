import type { OldDatabase, OldRow, OldTable } from '../../platform/oldDatabase';
import type { Preferences } from '../../platform/preferences';
import type { SecureStore } from '../../platform/secureStore';
import { inTime } from '../turns';
import { settingsKey } from './appSettings';
import { attempt } from './storing';

const oldTables: OldTable[] = [
  'settings',
  'users',
  'filters',
  'object_chart_options',
  'cameras',
  'camera_channel_names',
];

/** To look for the old database takes longer than all other reads of a start. */
const movedKey = 'qelvo_old_data_moved';

export const adminSessionKey = 'admin_session_v1';

export type ReadOld = (table: OldTable) => Promise<OldRow[]>;

/** Moves what the oldest version kept in a database into today's stores, once. What these already hold wins. */
export class OldData {
  constructor(
    private readonly preferences: Preferences,
    private readonly secureStore: SecureStore,
    private readonly database: OldDatabase,
  ) {}

  /** Comes before all other reads. True when nothing is left to move; never fails. */
  async move(): Promise<boolean> {
    const isMoved = await attempt('legacy migration skipped: ', async () => {
      if (await this.preferences.readFlag(movedKey)) return true;
      const read = await this.open();
      if (read) {
        const { OldCopies } = await import('./oldCopies');
        if (!(await new OldCopies(this.preferences, this.secureStore, read).copyAll())) return false;
        await this.database.remove();
      } else if ((await this.preferences.readText(settingsKey)) === undefined) {
        // This app is new here, but an iPhone keeps the secure store of one that was deleted.
        await this.secureStore.remove(adminSessionKey);
      }
      await this.preferences.write(movedKey, true);
      return true;
    });
    return isMoved === true;
  }

  /** Undefined when there is no old database. One wait serves all its tables. */
  private async open(): Promise<ReadOld | undefined> {
    const reads = new Map(oldTables.map((table) => [table, this.database.readRows(table)]));
    const late = () => new Error('The old database does not answer');
    const results = await inTime(() => Promise.allSettled(reads.values()), 5000, late);
    if (results.some((result) => result.status === 'fulfilled' && !result.value)) return undefined;
    return async (table) => (await reads.get(table))!;
  }
}
