import type { Preferences } from '../../platform/preferences';
import type { SecureStore } from '../../platform/secureStore';
import type { JsonMap } from '../json/json';
import { accountKey } from './accountKey';
import { readSettings, settingsKey, writeSettings } from './appSettings';
import { cameraPasswordKey, camerasKey, channelNamesKey, readStoredList } from './cameraStore';
import { filterKey } from './listFilters';
import type { ReadOldTable } from './oldData';
import { tokenKey, writeAccount } from './savedAccount';
import { attempt } from './storing';

/** Copies the tables of the old database into the current stores. Lazy-loaded, only if there is such a database. */
export class OldCopies {
  private readonly copies: Record<string, () => Promise<void>> = {
    setup: () => this.copySettings(),
    user: () => this.copyAccount(),
    filter: () => this.copyFilters(),
    chart_scale: () => this.copyChartScales(),
    cameras: () => this.copyCameras(),
  };

  constructor(
    private readonly preferences: Preferences,
    private readonly secureStore: SecureStore,
    private readonly read: ReadOldTable,
  ) {}

  /** Resolves to false if some tables have to be tried again. */
  async copyAll(): Promise<boolean> {
    let isComplete = true;
    for (const [name, copy] of Object.entries(this.copies)) {
      const flag = `qelvo_${name}_migrated_from_sqlite`;
      if (await this.preferences.readFlag(flag)) continue;
      const isCopied = await attempt(`legacy ${name} migration skipped: `, async () => {
        await copy();
        await this.preferences.write(flag, true);
        return true;
      });
      isComplete &&= isCopied === true;
    }
    return isComplete;
  }

  private async copySettings(): Promise<void> {
    const row = (await this.read('settings')).at(-1);
    if (!row) return;
    const { settings } = readSettings({ ...row, serverUrl: row.serverurl } as JsonMap);
    await this.writeIfMissing(settingsKey, JSON.stringify(writeSettings(settings)));
    const code = row.security_pass;
    if (typeof code !== 'string' || code === '') return;
    if ((await this.secureStore.read('security_pass')) === undefined)
      await this.secureStore.write('security_pass', code);
  }

  private async copyAccount(): Promise<void> {
    const row = (await this.read('users')).at(-1);
    if (!row || (await this.preferences.readText(accountKey)) !== undefined) return;
    const { email, token, admin, rememberme } = row;
    if (typeof email !== 'string' || email === '') return;
    if (typeof token === 'string' && token !== '') await this.secureStore.write(tokenKey, token);
    const account = { email, isAdmin: admin === 1, rememberMe: Number(rememberme === 1) };
    await this.preferences.write(accountKey, writeAccount(account));
  }

  private async copyFilters(): Promise<void> {
    const texts = new Map<string, string>();
    for (const { form, serialized } of await this.read('filters')) {
      if (form == null || serialized == null) continue;
      if (typeof form !== 'string' || typeof serialized !== 'string') throw new TypeError('A filter is no text');
      texts.set(form, serialized);
    }
    for (const [form, text] of texts) await this.writeIfMissing(filterKey(form), text);
  }

  private async copyChartScales(): Promise<void> {
    const scales = new Map<string, number>();
    for (const { id, scale } of await this.read('object_chart_options')) {
      if (id == null || scale == null) continue;
      if (typeof id !== 'string' || !Number.isInteger(scale)) throw new TypeError('A chart scale is no integer');
      scales.set(id, scale as number);
    }
    for (const [id, scale] of scales) await this.writeIfMissing(`qelvo_chart_scale_${id}`, scale);
  }

  private async copyCameras(): Promise<void> {
    const storedCameras = await readStoredList(this.preferences, camerasKey);
    const addedCameras = new Map<string, JsonMap>();
    for (const { uid, camera_name, type, camera_pass } of await this.read('cameras')) {
      if (typeof uid !== 'string' || storedCameras.some((camera) => camera.uid === uid)) continue;
      addedCameras.set(uid, { uid, camera_name, type } as JsonMap);
      if (typeof camera_pass === 'string' && camera_pass !== '')
        await this.secureStore.write(cameraPasswordKey(uid), camera_pass);
    }
    const channels = (await this.read('camera_channel_names')).map(({ uid, channel, name }) => ({
      uid,
      channel,
      name,
    }));
    await this.preferences.write(camerasKey, JSON.stringify([...storedCameras, ...addedCameras.values()]));
    await this.writeIfMissing(channelNamesKey, JSON.stringify(channels));
  }

  private async writeIfMissing(key: string, value: string | number): Promise<void> {
    if ((await this.preferences.readText(key)) === undefined) await this.preferences.write(key, value);
  }
}
