import type { OldDatabase, OldRow, OldTable } from '../../platform/oldDatabase';
import type { Preferences } from '../../platform/preferences';
import type { SecureStore } from '../../platform/secureStore';
import type { JsonMap } from '../json/json';
import { inTime } from '../turns';
import { accountKey } from './accountKey';
import { readSettings, settingsKey, writeSettings } from './appSettings';
import { cameraPasswordKey, camerasKey, channelNamesKey, readStoredList } from './cameraStore';
import { filterKey } from './listFilters';
import { tokenKey, writeAccount } from './savedAccount';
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

type Read = (table: OldTable) => Promise<OldRow[]>;

/** Moves what the oldest version kept in a database into today's stores, once. What these already hold wins. */
export class OldData {
  private readonly copies: Record<string, (read: Read) => Promise<void>> = {
    setup: (read) => this.copySettings(read),
    user: (read) => this.copyAccount(read),
    filter: (read) => this.copyFilters(read),
    chart_scale: (read) => this.copyChartScales(read),
    cameras: (read) => this.copyCameras(read),
  };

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
        if (!(await this.copyAll(read))) return false;
        await this.database.remove();
      }
      await this.preferences.write(movedKey, true);
      return true;
    });
    return isMoved === true;
  }

  private async copyAll(read: Read): Promise<boolean> {
    let isComplete = true;
    for (const [name, copy] of Object.entries(this.copies)) {
      const flag = `qelvo_${name}_migrated_from_sqlite`;
      if (await this.preferences.readFlag(flag)) continue;
      const isCopied = await attempt(`legacy ${name} migration skipped: `, async () => {
        await copy(read);
        await this.preferences.write(flag, true);
        return true;
      });
      isComplete &&= isCopied === true;
    }
    return isComplete;
  }

  /** Undefined when there is no old database. One wait serves all its tables. */
  private async open(): Promise<Read | undefined> {
    const reads = new Map(oldTables.map((table) => [table, this.database.readRows(table)]));
    const late = () => new Error('The old database does not answer');
    const results = await inTime(() => Promise.allSettled(reads.values()), 5000, late);
    if (results.some((result) => result.status === 'fulfilled' && !result.value)) return undefined;
    return async (table) => (await reads.get(table))!;
  }

  private async copySettings(read: Read): Promise<void> {
    const row = (await read('settings')).at(-1);
    if (!row) return;
    const { settings } = readSettings({ ...row, serverUrl: row.serverurl } as JsonMap);
    await this.fill(settingsKey, JSON.stringify(writeSettings(settings)));
    const code = row.security_pass;
    if (typeof code !== 'string' || code === '') return;
    if ((await this.secureStore.read('security_pass')) === undefined)
      await this.secureStore.write('security_pass', code);
  }

  private async copyAccount(read: Read): Promise<void> {
    const row = (await read('users')).at(-1);
    if (!row || (await this.preferences.readText(accountKey)) !== undefined) return;
    const { email, token, admin, rememberme } = row;
    if (typeof email !== 'string' || email === '') return;
    if (typeof token === 'string' && token !== '') await this.secureStore.write(tokenKey, token);
    const account = { email, isAdmin: admin === 1, rememberMe: rememberme === 1 };
    await this.preferences.write(accountKey, writeAccount(account));
  }

  private async copyFilters(read: Read): Promise<void> {
    const texts = new Map<string, string>();
    for (const { form, serialized } of await read('filters')) {
      if (form == null || serialized == null) continue;
      if (typeof form !== 'string' || typeof serialized !== 'string') throw new TypeError('A filter is no text');
      texts.set(form, serialized);
    }
    for (const [form, text] of texts) await this.fill(filterKey(form), text);
  }

  private async copyChartScales(read: Read): Promise<void> {
    const scales = new Map<string, number>();
    for (const { id, scale } of await read('object_chart_options')) {
      if (id == null || scale == null) continue;
      if (typeof id !== 'string' || !Number.isInteger(scale)) throw new TypeError('A chart scale is no integer');
      scales.set(id, scale as number);
    }
    for (const [id, scale] of scales) await this.fill(`qelvo_chart_scale_${id}`, scale);
  }

  private async copyCameras(read: Read): Promise<void> {
    const stored = await readStoredList(this.preferences, camerasKey);
    const added = new Map<string, JsonMap>();
    for (const { uid, camera_name, type, camera_pass } of await read('cameras')) {
      if (typeof uid !== 'string' || stored.some((camera) => camera.uid === uid)) continue;
      added.set(uid, { uid, camera_name, type } as JsonMap);
      if (typeof camera_pass === 'string' && camera_pass !== '')
        await this.secureStore.write(cameraPasswordKey(uid), camera_pass);
    }
    const channels = (await read('camera_channel_names')).map(({ uid, channel, name }) => ({ uid, channel, name }));
    await this.preferences.write(camerasKey, JSON.stringify([...stored, ...added.values()]));
    await this.fill(channelNamesKey, JSON.stringify(channels));
  }

  private async fill(key: string, value: string | number): Promise<void> {
    if ((await this.preferences.readText(key)) === undefined) await this.preferences.write(key, value);
  }
}
