import { makeObservable, observableRef, runInAction } from 'mobx';
import { buildSettings } from '../../platform/buildSettings';
import type { Preferences } from '../../platform/preferences';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { mergeChanges } from '../json/merge';
import { logLine } from '../log/logLine';
import type { Notices } from '../notices';
import { readDateText, writeDateText } from '../texts/dateText';
import { attempt, parseStored, Queue } from './storing';

export function normaliseLogin(login: string): string {
  return login.trim().toLowerCase();
}

/** How a value is stored. Reading fails on a value of the wrong type. */
interface StoredForm<T> {
  read(stored: Json): T | undefined;
  write(value: T): Json;
}

function wrongType(): never {
  throw new TypeError('Wrong type');
}

function storedAs<T extends Json>(fits: (stored: Json) => boolean): StoredForm<T> {
  return { read: (stored) => (fits(stored) ? (stored as T) : wrongType()), write: (value) => value };
}

const text = storedAs<string>((stored) => typeof stored === 'string');
const number = storedAs<number>((stored) => typeof stored === 'number');
const integer = storedAs<number>(Number.isInteger);
const integers = storedAs<number[]>((stored) => Array.isArray(stored) && stored.every(Number.isInteger));
const flag = storedAs<boolean>((stored) => typeof stored === 'boolean');
const oneOrZero: StoredForm<boolean> = { read: (stored) => integer.read(stored) === 1, write: Number };
const date: StoredForm<Date> = { read: (stored) => readDateText(text.read(stored)!), write: writeDateText };

/**
 * A setting that always has a value.
 * @param key the name in the store
 * @param initial the value if none is stored
 */
function setting<T>(key: string, initial: T, form: StoredForm<T>) {
  return { key, initial, form };
}

/** A setting that can be unset. */
function optional<T>(key: string, form: StoredForm<T>) {
  return { key, initial: undefined as T | undefined, form };
}

/** The settings stored on the device. */
const storedSettings = {
  serverUrl: optional('serverUrl', text),
  pushPlayerId: optional('plyerid', text),
  /** If unset, it follows the device, as does `theme`. */
  language: optional<'en' | 'ru'>('language', {
    read: (stored) => (integer.read(stored) === 0 ? 'en' : 'ru'),
    write: (value) => (value === 'ru' ? 1 : 0),
  }),
  theme: optional<'light' | 'dark'>('theme', {
    read: (stored) => (integer.read(stored) === 1 ? 'light' : 'dark'),
    write: (value) => (value === 'light' ? 1 : 2),
  }),
  fixedTileScale: setting('fixedTileScale', false, { read: (stored) => stored === true, write: (value) => value }),
  textScale: setting('textScale', 1, {
    read: (stored) => Math.min(number.read(stored)!, 1.4),
    write: (value) => value,
  }),
  biometricUnlock: setting('biometric_auth_enabled', false, oneOrZero),
  lockDisabled: setting('security_disabled', false, oneOrZero),
  deviceSortBySystem: setting('device_sort_by_system', true, oneOrZero),
  deviceSortAlarmFirst: setting('device_sort_alarm_first', false, oneOrZero),
  deviceSortSystemsFirst: setting('device_sort_systems_first', false, oneOrZero),
  deviceSortDisconnectedFirst: setting('device_sort_disconnected_first', false, oneOrZero),
  deviceSortByType: setting('device_sort_by_type', false, oneOrZero),
  /** Favourites as lines, not as a grid. */
  lineWidgetsMode: setting('lineWidgetsMode', false, oneOrZero),
  programsSortByManualMode: setting('programms_sort_by_manual_mode', false, oneOrZero),
  pushEnableAsked: setting('push_enable_asked', false, oneOrZero),
  surveyDate: optional('survey_show_date', date),
  premiumOfferDate: optional('premiumPromp_show_date', date),
  simCardOfferDate: optional('simCardPromo_show_date', date),
  lowBatteryDate: optional('low_bat_show_data', date),
  /** 0: widgets, 1: projects. */
  mainView: setting('main_view', 0, integer),
  systemUpgradeDate: optional('systemUpgradeProm_show_date', date),
  lowBatteriesType: setting('lowBatteriesType', 0, integer),
  cabinet: setting<'old' | 'new'>('app_version', 'old', {
    read: (stored) => (integer.read(stored) === 2 ? 'new' : 'old'),
    write: (value) => (value === 'new' ? 2 : 1),
  }),
  debugEnabled: setting<boolean>('debug_enabled', false, {
    read: (stored) => integer.read(stored) !== 0,
    write: Number,
  }),
  partnerId: optional('partnerId', text),
  deviceListFlat: optional('device_list_flat', flag),
  programsListFlat: optional('programms_list_flat', flag),
  deviceListExpanded: optional('device_list_expanded', integers),
  programsListExpanded: optional('programms_list_expanded', integers),
  /** Whole hours from UTC; if unset, it follows the device. */
  timezone: optional('timezone', integer),
  accent: optional('accent', text),
  localSystemUrl: optional('local_system_url', text),
  hideCameras: setting('hide_cameras_in_menu', true, flag),
  hideProjects: setting('hide_projects_in_menu', true, flag),
  hideMonitoring: setting('hide_monitoring_in_menu', true, flag),
  hideGraphs: setting('hide_graphs_in_menu', false, flag),
  hideAnalytics: setting('hide_analytics_in_menu', true, flag),
  hideJournals: setting('hide_journals_in_menu', true, flag),
  /** The addresses in the new cabinet, by the `normaliseLogin` of an e-mail. */
  movedAccounts: setting<ReadonlyMap<string, string>>('va3_accounts', new Map(), {
    read: (stored) => {
      const entries = isJsonMap(stored) ? Object.entries(stored) : [];
      const texts = entries.filter((entry): entry is [string, string] => typeof entry[1] === 'string');
      return new Map(texts.map(([login, address]) => [normaliseLogin(login), address]));
    },
    write: (value) => Object.fromEntries(value),
  }),
  partnerBrand: setting('vireo', false, flag),
  moveUrl: optional('va3_move_url', text),
  newCabinetOfferDate: optional('va3Offer_show_date', date),
  cloudServerUrl: optional('cloud_server_url', text),
};

type SettingName = keyof typeof storedSettings;
const settingNames = Object.keys(storedSettings) as SettingName[];

export type AppSettings = { [Name in SettingName]: (typeof storedSettings)[Name]['initial'] };

/** A value of the wrong type counts as missing; its key is returned. */
export function readSettings(json: JsonMap): { settings: AppSettings; unreadable: string[] } {
  const stored: JsonMap = {
    ...json,
    hide_cameras_in_menu: json.hide_cameras_in_menu ?? json.show_cameres_in_menu !== true,
    vireo: json.vireo ?? json.rurid ?? null,
  };
  const unreadable: string[] = [];
  const read = (name: SettingName) => {
    const { key, initial, form } = storedSettings[name];
    const value = stored[key];
    if (value == null) return initial;
    try {
      return form.read(value);
    } catch {
      unreadable.push(key);
      return initial;
    }
  };
  const settings = Object.fromEntries(settingNames.map((name) => [name, read(name)])) as AppSettings;
  return { settings, unreadable };
}

export function writeSettings(settings: AppSettings): JsonMap {
  const write = (name: SettingName) => {
    const { key, form } = storedSettings[name];
    const value = settings[name];
    return [key, value == null ? null : (form as StoredForm<unknown>).write(value)];
  };
  return Object.fromEntries(settingNames.map(write));
}

export const settingsKey = 'qelvo_setup_v1';

export class Settings {
  /** The defaults until `load` has ended. Replaced by every change, never changed in place. */
  current: AppSettings = {
    ...readSettings({}).settings,
    serverUrl: buildSettings.oldCabinet.production,
    pushPlayerId: '',
  };
  private loading: Promise<void> | undefined;
  private readonly writes = new Queue();
  /** All changes of this run. They override what a load brings later. */
  private changes: Partial<AppSettings> = {};
  /** The stored values, as last read or written here. */
  private storedValues = writeSettings(this.current);
  /** Keys to write even if unchanged here: another window may have changed them. */
  private readonly changedKeys = new Set<string>();

  constructor(
    private readonly preferences: Preferences,
    private readonly notices: Notices,
  ) {
    makeObservable(this, { current: observableRef });
  }

  /** Never rejects: unreadable values count as missing, and a notice reports them. */
  load(): Promise<void> {
    this.loading ??= this.read();
    return this.loading;
  }

  /** Changes memory at once, then the store. Never rejects. */
  async change(values: Partial<AppSettings>): Promise<void> {
    this.changes = { ...this.changes, ...values };
    runInAction(() => (this.current = { ...this.current, ...values }));
    for (const name of Object.keys(values) as SettingName[]) this.changedKeys.add(storedSettings[name].key);
    await this.load();
    await this.writes.run(() => this.write());
  }

  private async read(): Promise<void> {
    try {
      const stored = await this.preferences.readText(settingsKey);
      if (stored === undefined) return;
      const json = parseStored(stored);
      if (!isJsonMap(json)) throw new TypeError(`${settingsKey} holds no settings`);
      const { settings, unreadable } = readSettings(json);
      this.storedValues = {
        ...writeSettings(settings),
        ...Object.fromEntries(unreadable.map((key) => [key, json[key]!])),
      };
      runInAction(() => (this.current = { ...settings, ...this.changes }));
      if (unreadable.length > 0) throw new TypeError(`Unreadable settings: ${unreadable.join(', ')}`);
    } catch (error) {
      logLine(`settings load failed: ${error}`);
      this.notices.show({ title: String(error), tone: 'error' }, 10);
    }
    if (this.current.serverUrl?.includes(buildSettings.oldCabinet.retiredHost))
      void this.change({ serverUrl: buildSettings.oldCabinet.production });
  }

  private async write(): Promise<void> {
    // An earlier write has included these changes.
    if (!this.changedKeys.size) return;
    const settings = writeSettings(this.current);
    // Maps are merged, so only their changed members are written.
    const isAlwaysWritten = (key: string) => this.changedKeys.has(key) && !isJsonMap(this.storedValues[key]);
    const oldValues = Object.fromEntries(Object.entries(this.storedValues).filter(([key]) => !isAlwaysWritten(key)));
    this.changedKeys.clear();
    await attempt('prefs save failed: ', async () => {
      // Another window of the browser may have changed other settings. Unreadable ones are replaced.
      const stored = parseStored((await this.preferences.readText(settingsKey).catch(() => undefined)) ?? '');
      const merged = isJsonMap(stored) ? mergeChanges(oldValues, settings, stored) : settings;
      await this.preferences.write(settingsKey, JSON.stringify(merged));
      this.storedValues = settings;
    });
  }
}
