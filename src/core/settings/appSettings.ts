import { makeObservable, observableRef, runInAction } from 'mobx';
import { buildSettings } from '../../platform/buildSettings';
import type { Preferences } from '../../platform/preferences';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { mergeChanges } from '../json/merge';
import { logLine } from '../log/logLine';
import type { Notices } from '../notices';
import { readDateText, writeDateText } from '../texts/dateText';
import { attempt, parseStored, Queue } from './storing';

/** The settings stored on the device. */
export interface AppSettings {
  serverUrl?: string;
  pushPlayerId?: string;
  /** If unset, it follows the device, as does `theme`. */
  language?: 'en' | 'ru';
  theme?: 'light' | 'dark';
  fixedTileScale: boolean;
  textScale: number;
  biometricUnlock: boolean;
  lockDisabled: boolean;
  deviceSortBySystem: boolean;
  deviceSortAlarmFirst: boolean;
  deviceSortSystemsFirst: boolean;
  deviceSortDisconnectedFirst: boolean;
  deviceSortByType: boolean;
  /** Favourites as lines, not as a grid. */
  lineWidgetsMode: boolean;
  programsSortByManualMode: boolean;
  pushEnableAsked: boolean;
  surveyDate?: Date;
  premiumOfferDate?: Date;
  simCardOfferDate?: Date;
  lowBatteryDate?: Date;
  /** 0: widgets, 1: projects. */
  mainView: number;
  systemUpgradeDate?: Date;
  lowBatteriesType: number;
  cabinet: 'old' | 'new';
  debugEnabled: boolean;
  partnerId?: string;
  deviceListFlat?: boolean;
  programsListFlat?: boolean;
  deviceListExpanded?: number[];
  programsListExpanded?: number[];
  /** Whole hours from UTC; if unset, it follows the device. */
  timezone?: number;
  accent?: string;
  localSystemUrl?: string;
  hideCameras: boolean;
  hideProjects: boolean;
  hideMonitoring: boolean;
  hideGraphs: boolean;
  hideAnalytics: boolean;
  hideJournals: boolean;
  /** The addresses in the new cabinet, by the `normaliseLogin` of an e-mail. */
  movedAccounts: ReadonlyMap<string, string>;
  partnerBrand: boolean;
  moveUrl?: string;
  newCabinetOfferDate?: Date;
  cloudServerUrl?: string;
}

/** The values of settings that aren't stored. */
const defaults: AppSettings = {
  fixedTileScale: false,
  textScale: 1,
  biometricUnlock: false,
  lockDisabled: false,
  deviceSortBySystem: true,
  deviceSortAlarmFirst: false,
  deviceSortSystemsFirst: false,
  deviceSortDisconnectedFirst: false,
  deviceSortByType: false,
  lineWidgetsMode: false,
  programsSortByManualMode: false,
  pushEnableAsked: false,
  mainView: 0,
  lowBatteriesType: 0,
  cabinet: 'old',
  debugEnabled: false,
  hideCameras: true,
  hideProjects: true,
  hideMonitoring: true,
  hideGraphs: false,
  hideAnalytics: true,
  hideJournals: true,
  movedAccounts: new Map(),
  partnerBrand: false,
};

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

interface StoredSetting {
  key: string;
  field: keyof AppSettings;
  read(stored: Json, into: AppSettings): void;
  write(from: AppSettings): Json;
}

function setting<F extends keyof AppSettings>(
  key: string,
  field: F,
  form: StoredForm<NonNullable<AppSettings[F]>>,
): StoredSetting {
  return {
    key,
    field,
    read: (stored, into) => {
      into[field] = form.read(stored) as AppSettings[F];
    },
    write: (from) => {
      const value = from[field];
      return value == null ? null : form.write(value);
    },
  };
}

const storedSettings: StoredSetting[] = [
  setting('serverUrl', 'serverUrl', text),
  setting('plyerid', 'pushPlayerId', text),
  setting('language', 'language', {
    read: (stored) => (['en', 'ru'] as const)[integer.read(stored)!],
    write: (value) => (value === 'ru' ? 1 : 0),
  }),
  setting('theme', 'theme', {
    read: (stored) => (integer.read(stored) === 1 ? 'light' : 'dark'),
    write: (value) => (value === 'light' ? 1 : 2),
  }),
  setting('fixedTileScale', 'fixedTileScale', { read: (stored) => stored === true, write: (value) => value }),
  setting('textScale', 'textScale', {
    read: (stored) => Math.min(number.read(stored)!, 1.4),
    write: (value) => value,
  }),
  setting('biometric_auth_enabled', 'biometricUnlock', oneOrZero),
  setting('security_disabled', 'lockDisabled', oneOrZero),
  setting('device_sort_by_system', 'deviceSortBySystem', oneOrZero),
  setting('device_sort_alarm_first', 'deviceSortAlarmFirst', oneOrZero),
  setting('device_sort_systems_first', 'deviceSortSystemsFirst', oneOrZero),
  setting('device_sort_disconnected_first', 'deviceSortDisconnectedFirst', oneOrZero),
  setting('device_sort_by_type', 'deviceSortByType', oneOrZero),
  setting('lineWidgetsMode', 'lineWidgetsMode', oneOrZero),
  setting('programms_sort_by_manual_mode', 'programsSortByManualMode', oneOrZero),
  setting('push_enable_asked', 'pushEnableAsked', oneOrZero),
  setting('survey_show_date', 'surveyDate', date),
  setting('premiumPromp_show_date', 'premiumOfferDate', date),
  setting('simCardPromo_show_date', 'simCardOfferDate', date),
  setting('low_bat_show_data', 'lowBatteryDate', date),
  setting('main_view', 'mainView', integer),
  setting('systemUpgradeProm_show_date', 'systemUpgradeDate', date),
  setting('lowBatteriesType', 'lowBatteriesType', integer),
  setting('app_version', 'cabinet', {
    read: (stored) => (integer.read(stored) === 2 ? 'new' : 'old'),
    write: (value) => (value === 'new' ? 2 : 1),
  }),
  setting('debug_enabled', 'debugEnabled', { read: (stored) => integer.read(stored) !== 0, write: Number }),
  setting('partnerId', 'partnerId', text),
  setting('device_list_flat', 'deviceListFlat', flag),
  setting('programms_list_flat', 'programsListFlat', flag),
  setting('device_list_expanded', 'deviceListExpanded', integers),
  setting('programms_list_expanded', 'programsListExpanded', integers),
  setting('timezone', 'timezone', integer),
  setting('accent', 'accent', text),
  setting('local_system_url', 'localSystemUrl', text),
  setting('hide_cameras_in_menu', 'hideCameras', flag),
  setting('hide_projects_in_menu', 'hideProjects', flag),
  setting('hide_monitoring_in_menu', 'hideMonitoring', flag),
  setting('hide_graphs_in_menu', 'hideGraphs', flag),
  setting('hide_analytics_in_menu', 'hideAnalytics', flag),
  setting('hide_journals_in_menu', 'hideJournals', flag),
  setting('va3_accounts', 'movedAccounts', {
    read: (stored) => {
      const entries = isJsonMap(stored) ? Object.entries(stored) : [];
      const texts = entries.filter((entry): entry is [string, string] => typeof entry[1] === 'string');
      return new Map(texts.map(([login, address]) => [normaliseLogin(login), address]));
    },
    write: (value) => Object.fromEntries(value),
  }),
  setting('vireo', 'partnerBrand', flag),
  setting('va3_move_url', 'moveUrl', text),
  setting('va3Offer_show_date', 'newCabinetOfferDate', date),
  setting('cloud_server_url', 'cloudServerUrl', text),
];

/** A value of the wrong type counts as missing; its key is returned. */
export function readSettings(json: JsonMap): { settings: AppSettings; unreadable: string[] } {
  const stored: JsonMap = {
    ...json,
    hide_cameras_in_menu: json.hide_cameras_in_menu ?? json.show_cameres_in_menu !== true,
    vireo: json.vireo ?? json.rurid ?? null,
  };
  const settings = { ...defaults };
  const unreadable: string[] = [];
  for (const { key, read } of storedSettings) {
    const value = stored[key];
    if (value == null) continue;
    try {
      read(value, settings);
    } catch {
      unreadable.push(key);
    }
  }
  return { settings, unreadable };
}

export function writeSettings(settings: AppSettings): JsonMap {
  return Object.fromEntries(storedSettings.map(({ key, write }) => [key, write(settings)]));
}

export const settingsKey = 'qelvo_setup_v1';

export class Settings {
  /** The defaults until `load` has ended. Replaced by every change, never changed in place. */
  current: AppSettings = { ...defaults, serverUrl: buildSettings.oldCabinet.production, pushPlayerId: '' };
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
    for (const { key, field } of storedSettings) if (field in values) this.changedKeys.add(key);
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
