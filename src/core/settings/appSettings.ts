import { makeObservable, observableRef, runInAction } from 'mobx';
import { buildSettings } from '../../platform/buildSettings';
import type { Preferences } from '../../platform/preferences';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { mergeChanges } from '../json/merge';
import { logLine } from '../log/logLine';
import type { Notices } from '../notices';
import { readDateText, writeDateText } from '../texts/dateText';
import { attempt, parseStored } from './storing';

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
interface Form<T> {
  read(stored: Json): T | undefined;
  write(value: T): Json;
}

function wrongType(): never {
  throw new TypeError('Wrong type');
}

function asItIs<T extends Json>(fits: (stored: Json) => boolean): Form<T> {
  return { read: (stored) => (fits(stored) ? (stored as T) : wrongType()), write: (value) => value };
}

const text = asItIs<string>((stored) => typeof stored === 'string');
const number = asItIs<number>((stored) => typeof stored === 'number');
const integer = asItIs<number>(Number.isInteger);
const integers = asItIs<number[]>((stored) => Array.isArray(stored) && stored.every(Number.isInteger));
const flag = asItIs<boolean>((stored) => typeof stored === 'boolean');
const oneOrZero: Form<boolean> = { read: (stored) => integer.read(stored) === 1, write: Number };
const date: Form<Date> = { read: (stored) => readDateText(text.read(stored)!), write: writeDateText };

interface Row {
  key: string;
  field: keyof AppSettings;
  read(stored: Json, into: AppSettings): void;
  write(from: AppSettings): Json;
}

function row<F extends keyof AppSettings>(key: string, field: F, form: Form<NonNullable<AppSettings[F]>>): Row {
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

const table: Row[] = [
  row('serverUrl', 'serverUrl', text),
  row('plyerid', 'pushPlayerId', text),
  row('language', 'language', {
    read: (stored) => (['en', 'ru'] as const)[integer.read(stored)!],
    write: (value) => (value === 'ru' ? 1 : 0),
  }),
  row('theme', 'theme', {
    read: (stored) => (integer.read(stored) === 1 ? 'light' : 'dark'),
    write: (value) => (value === 'light' ? 1 : 2),
  }),
  row('fixedTileScale', 'fixedTileScale', { read: (stored) => stored === true, write: (value) => value }),
  row('textScale', 'textScale', { read: (stored) => Math.min(number.read(stored)!, 1.4), write: (value) => value }),
  row('biometric_auth_enabled', 'biometricUnlock', oneOrZero),
  row('security_disabled', 'lockDisabled', oneOrZero),
  row('device_sort_by_system', 'deviceSortBySystem', oneOrZero),
  row('device_sort_alarm_first', 'deviceSortAlarmFirst', oneOrZero),
  row('device_sort_systems_first', 'deviceSortSystemsFirst', oneOrZero),
  row('device_sort_disconnected_first', 'deviceSortDisconnectedFirst', oneOrZero),
  row('device_sort_by_type', 'deviceSortByType', oneOrZero),
  row('lineWidgetsMode', 'lineWidgetsMode', oneOrZero),
  row('programms_sort_by_manual_mode', 'programsSortByManualMode', oneOrZero),
  row('push_enable_asked', 'pushEnableAsked', oneOrZero),
  row('survey_show_date', 'surveyDate', date),
  row('premiumPromp_show_date', 'premiumOfferDate', date),
  row('simCardPromo_show_date', 'simCardOfferDate', date),
  row('low_bat_show_data', 'lowBatteryDate', date),
  row('main_view', 'mainView', integer),
  row('systemUpgradeProm_show_date', 'systemUpgradeDate', date),
  row('lowBatteriesType', 'lowBatteriesType', integer),
  row('app_version', 'cabinet', {
    read: (stored) => (integer.read(stored) === 2 ? 'new' : 'old'),
    write: (value) => (value === 'new' ? 2 : 1),
  }),
  row('debug_enabled', 'debugEnabled', { read: (stored) => integer.read(stored) !== 0, write: Number }),
  row('partnerId', 'partnerId', text),
  row('device_list_flat', 'deviceListFlat', flag),
  row('programms_list_flat', 'programsListFlat', flag),
  row('device_list_expanded', 'deviceListExpanded', integers),
  row('programms_list_expanded', 'programsListExpanded', integers),
  row('timezone', 'timezone', integer),
  row('accent', 'accent', text),
  row('local_system_url', 'localSystemUrl', text),
  row('hide_cameras_in_menu', 'hideCameras', flag),
  row('hide_projects_in_menu', 'hideProjects', flag),
  row('hide_monitoring_in_menu', 'hideMonitoring', flag),
  row('hide_graphs_in_menu', 'hideGraphs', flag),
  row('hide_analytics_in_menu', 'hideAnalytics', flag),
  row('hide_journals_in_menu', 'hideJournals', flag),
  row('va3_accounts', 'movedAccounts', {
    read: (stored) => {
      const entries = isJsonMap(stored) ? Object.entries(stored) : [];
      const texts = entries.filter((entry): entry is [string, string] => typeof entry[1] === 'string');
      return new Map(texts.map(([login, address]) => [normaliseLogin(login), address]));
    },
    write: (value) => Object.fromEntries(value),
  }),
  row('vireo', 'partnerBrand', flag),
  row('va3_move_url', 'moveUrl', text),
  row('va3Offer_show_date', 'newCabinetOfferDate', date),
  row('cloud_server_url', 'cloudServerUrl', text),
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
  for (const { key, read } of table) {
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
  return Object.fromEntries(table.map(({ key, write }) => [key, write(settings)]));
}

export const settingsKey = 'qelvo_setup_v1';

export class Settings {
  /** The defaults until `load` has ended. Replaced by every change, never changed in place. */
  current: AppSettings = { ...defaults, serverUrl: buildSettings.oldCabinet.production, pushPlayerId: '' };
  private loading: Promise<void> | undefined;
  private saving: Promise<void> = Promise.resolve();
  private isSaveWaiting = false;
  /** All changes of this run. They override what a load brings later. */
  private changes: Partial<AppSettings> = {};
  /** The stored values, as last read or written here. */
  private known = writeSettings(this.current);
  /** Keys to write even if unchanged here: another window may have changed them. */
  private readonly named = new Set<string>();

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
    for (const { key, field } of table) if (field in values) this.named.add(key);
    await this.load();
    await this.save();
  }

  private async read(): Promise<void> {
    try {
      const stored = await this.preferences.readText(settingsKey);
      if (stored === undefined) return;
      const json = parseStored(stored);
      if (!isJsonMap(json)) throw new TypeError(`${settingsKey} holds no settings`);
      const { settings, unreadable } = readSettings(json);
      this.known = { ...writeSettings(settings), ...Object.fromEntries(unreadable.map((key) => [key, json[key]!])) };
      runInAction(() => (this.current = { ...settings, ...this.changes }));
      if (unreadable.length > 0) throw new TypeError(`Unreadable settings: ${unreadable.join(', ')}`);
    } catch (error) {
      logLine(`settings load failed: ${error}`);
      this.notices.show({ title: String(error), tone: 'error' }, 10);
    }
    if (this.current.serverUrl?.includes(buildSettings.oldCabinet.retiredHost))
      void this.change({ serverUrl: buildSettings.oldCabinet.production });
  }

  /** One write at a time. Changes made before it begins share it. */
  private save(): Promise<void> {
    if (!this.isSaveWaiting) {
      this.isSaveWaiting = true;
      this.saving = this.saving.then(() => this.write());
    }
    return this.saving;
  }

  private async write(): Promise<void> {
    this.isSaveWaiting = false;
    const settings = writeSettings(this.current);
    // Maps are merged, so only their changed members are written.
    const isSetAnyway = (key: string) => this.named.has(key) && !isJsonMap(this.known[key]);
    const before = Object.fromEntries(Object.entries(this.known).filter(([key]) => !isSetAnyway(key)));
    this.named.clear();
    await attempt('prefs save failed: ', async () => {
      // Another window of the browser may have changed other settings. Unreadable ones are replaced.
      const stored = parseStored((await this.preferences.readText(settingsKey).catch(() => undefined)) ?? '');
      const merged = isJsonMap(stored) ? mergeChanges(before, settings, stored) : settings;
      await this.preferences.write(settingsKey, JSON.stringify(merged));
      this.known = settings;
    });
  }
}
