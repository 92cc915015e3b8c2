import type { OldDatabase, OldRow, OldTable } from '../../platform/oldDatabase';
import type { Preferences } from '../../platform/preferences';
import type { SecureStore } from '../../platform/secureStore';
import { withTimeout } from '../turns';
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

const databaseLimit = 5_000;

/** Looking for the old database is the slowest read of a start. */
const movedKey = 'qelvo_old_data_moved';

export const adminSessionKey = 'admin_session_v1';

export type ReadOldTable = (table: OldTable) => Promise<OldRow[]>;

/** Moves the oldest version's database into the current stores, once. Values that these already have are kept. */
export class OldData {
  constructor(
    private readonly preferences: Preferences,
    private readonly secureStore: SecureStore,
    private readonly database: OldDatabase,
  ) {}

  /** Runs before all other reads. Resolves to whether nothing is left to move; never rejects. */
  async move(): Promise<boolean> {
    const isMoved = await attempt('legacy migration skipped: ', async () => {
      if (await this.preferences.readFlag(movedKey)) return true;
      const read = await this.openDatabase();
      if (read) {
        const { OldCopies } = await import('./oldCopies');
        if (!(await new OldCopies(this.preferences, this.secureStore, read).copyAll())) return false;
        await this.database.remove();
      } else if ((await this.preferences.readText(settingsKey)) === undefined) {
        // This is a new installation, but an iPhone keeps the secure store of a deleted app.
        await this.secureStore.remove(adminSessionKey);
      }
      await this.preferences.write(movedKey, true);
      return true;
    });
    return isMoved === true;
  }

  /** Undefined if there is no old database. One time limit applies to all its tables. */
  private async openDatabase(): Promise<ReadOldTable | undefined> {
    const reads = new Map(oldTables.map((table) => [table, this.database.readRows(table)]));
    const timeoutError = () => new Error('The old database does not answer');
    const results = await withTimeout(() => Promise.allSettled(reads.values()), databaseLimit, timeoutError);
    if (results.some((result) => result.status === 'fulfilled' && !result.value)) return undefined;
    return async (table) => (await reads.get(table))!;
  }
}
