import { action, makeObservable, observableRef } from 'mobx';
import { readJsonPath } from '../../json/read';
import { controllerTitles } from '../../model/controllerNames';
import { type KindName, kindCodeOf, kindOf, kinds } from '../../model/kinds';
import { DeviceRecord } from '../../model/records/devices';
import type { ObjectRecord } from '../../model/records/objectRecord';
import type { SystemRecord } from '../../model/records/systems';
import type { AppSettings } from '../../settings/appSettings';
import { showingAll, type StoredFilter, withStoredChoices } from '../../settings/listFilters';
import { translate } from '../../texts/translate';

/**
 * When a group accepts a row: a chosen case matches; a chosen case matches, or none is chosen; no unchosen case
 * matches.
 */
type Rule = 'chosen' | 'chosenOrAll' | 'notRefused';

export interface FilterCase<T> {
  name: string;
  accepts(row: T): boolean;
}

export interface FilterGroup<T> {
  /** The displayed name, under which the user's choices are stored too. */
  name: string;
  rule: Rule;
  cases: readonly FilterCase<T>[];
}

/** Filters for rows that are already loaded. At first no group is enabled, and all cases are chosen. */
export class FilterPanel<T> {
  /** The user's choices for each group and case, as they are stored. */
  choices: readonly StoredFilter[] = [];
  private groups: readonly FilterGroup<T>[] = [];
  private stored: readonly StoredFilter[] = [];

  constructor(groups: readonly FilterGroup<T>[] = []) {
    makeObservable<FilterPanel<T>, 'groups'>(this, {
      choices: observableRef,
      groups: observableRef,
      setGroups: action,
      restore: action,
      enable: action,
      choose: action,
      reset: action,
    });
    this.setGroups(groups);
  }

  /** Earlier choices stay, even for cases that are added only now. */
  setGroups(groups: readonly FilterGroup<T>[]): void {
    const fresh = groups.map(({ name, cases }) => ({
      type: 'cases',
      name,
      cases: cases.map((one) => ({ name: one.name, value: 1 })),
      isEnabled: false,
    }));
    this.groups = groups;
    this.choices = withStoredChoices(withStoredChoices(fresh, [...this.stored]), [...this.choices]);
  }

  restore(stored: readonly StoredFilter[]): void {
    this.stored = stored;
    this.choices = withStoredChoices([...this.choices], [...stored]);
  }

  enable(group: number, isEnabled: boolean): void {
    this.change(group, { isEnabled });
  }

  choose(group: number, place: number, isChosen: boolean): void {
    const { cases: before } = this.choices[group]!;
    const cases = before.with(place, { ...before[place]!, value: Number(isChosen) });
    this.change(group, { cases });
  }

  /** Disables all groups, and chooses all cases again. */
  reset(): void {
    this.stored = [];
    this.choices = this.choices.map(showingAll);
  }

  accepts(row: T): boolean {
    return this.groups.every(({ rule, cases }, at) => {
      const choice = this.choices[at]!;
      const isChosen = (_: unknown, place: number) => choice.cases[place]!.value === 1;
      const fits = (one: FilterCase<T>) => one.accepts(row);
      if (!choice.isEnabled) return true;
      if (rule === 'notRefused') return !cases.filter((one, place) => !isChosen(one, place)).some(fits);
      const chosen = cases.filter(isChosen);
      return (rule === 'chosenOrAll' && !chosen.length) || chosen.some(fits);
    });
  }

  private change(group: number, news: Partial<StoredFilter>) {
    this.choices = this.choices.with(group, { ...this.choices[group]!, ...news });
  }
}

type Test = (row: ObjectRecord) => boolean;

/** Also reads an object's "type", of which `isKind` knows only the family. */
const is =
  (...names: KindName[]): Test =>
  (row) => {
    const kind = kinds.get(kindCodeOf(row) ?? 0) ?? kindOf(row);
    return names.some((name) => kind.is.includes(name));
  };

/** The type of the device at the input of a measuring block; 0 for none. */
const inputOf = (row: ObjectRecord) =>
  is('measuringBlock')(row) ? (readJsonPath(['info', 'type', 'system_type'], row.json, 'integer') ?? -1) : 0;
const contact = 3000;
const isWiredBy =
  (...groups: number[]): Test =>
  (row) =>
    row instanceof DeviceRecord && groups.includes(row.interfaceGroup ?? -1);

const drive = 6944;

function isConnected(row: ObjectRecord): boolean {
  if (!(row instanceof DeviceRecord)) return false;
  const connection = readJsonPath(['connection'], row.json, 'integer');
  if (connection !== undefined) return connection === 1;
  return kindCodeOf(row) === drive ? row.stateCode !== 1 : row.isConnected;
}

const deviceTypes: Readonly<Record<string, Test>> = {
  Systems: is('system'),
  'Analog sensors': (row) =>
    is('climateSensor', 'batterySensor', 'analogSensor')(row) || (inputOf(row) !== 0 && inputOf(row) < contact),
  'Discrete sensors': (row) => is('discreteSensor')(row) || inputOf(row) >= contact,
  'Handle devices': is('actuator'),
  Photocameras: () => false,
  'Boiler adapters': is('boilerAdapter', 'buderusAdapter'),
  'TouchMemory key': is('touchKey'),
  'Radio buttons': is('keyFob'),
  Counters: is('counter'),
  Mixers: is('mixerDrive'),
  'LoRa adapters': is('loraAdapter'),
  Thermostates: is('thermostat', 'modbusThermostat'),
  'Измерительный блок 8К': is('measuringBlock'),
  'Адаптеры интерфейсов': is('pwmAdapter', 'voltageAdapter'),
};

const connectionTypes: Readonly<Record<string, Test>> = {
  'Wired connection': isWiredBy(1),
  'Radio connection': isWiredBy(2),
  Embedded: isWiredBy(0, 3, 4, 5),
};

const connectionStates: Readonly<Record<string, Test>> = {
  Connected: isConnected,
  Disconnected: (row) => row instanceof DeviceRecord && !isConnected(row),
};

const programmeTypes: Readonly<Record<string, Test>> = {
  Notification: is('notification'),
  Security: is('security'),
  'Heating programm': is('heating'),
  'Sensors reaction': is('sensorReaction'),
  Schedule: is('schedule'),
};

const group = (name: string, rule: Rule, tests: Readonly<Record<string, Test>>): FilterGroup<ObjectRecord> => ({
  name: translate(name),
  rule,
  cases: Object.entries(tests).map(([key, accepts]) => ({ name: translate(key), accepts })),
});

function bySystem(systems: readonly SystemRecord[]): FilterGroup<ObjectRecord> {
  const titles = controllerTitles(systems);
  const own = systems.map(({ systemId }, at) => ({
    name: titles[at]!,
    accepts: (row: ObjectRecord) => row.systemId === systemId,
  }));
  const foreign = {
    name: translate('Foreign systems'),
    accepts: (row: ObjectRecord) => !own.some((one) => one.accepts(row)),
  };
  return { name: translate('By System'), rule: 'chosen', cases: [...own, foreign] };
}

/** The filters for the old cabinet's devices; the user's controllers can be added later. */
export const deviceFilters = (systems: readonly SystemRecord[]): FilterGroup<ObjectRecord>[] => [
  group('By device type', 'chosenOrAll', deviceTypes),
  group('Connection type', 'chosenOrAll', connectionTypes),
  group('Connection state', 'chosen', connectionStates),
  bySystem(systems),
];

/** Notifications concern only devices of the first types. */
const notifyingTypes = Object.fromEntries(Object.entries(deviceTypes).slice(0, 8));

/** The filters for the old cabinet's notifications, by the objects that they concern. */
export const notificationFilters = (systems: readonly SystemRecord[]): FilterGroup<ObjectRecord>[] => [
  group('By device type', 'chosenOrAll', notifyingTypes),
  ...deviceFilters(systems).slice(1),
];

export const programmeFilters = (systems: readonly SystemRecord[]): FilterGroup<ObjectRecord>[] => [
  group('By programm type', 'notRefused', programmeTypes),
  bySystem(systems),
];

/** The switches that sort the old cabinet's devices: the key of the title, the setting, and the cloud's name. */
export const deviceSorting = [
  { title: 'Sort by system', setting: 'deviceSortBySystem', key: 'system' },
  { title: 'Systems first', setting: 'deviceSortSystemsFirst', key: 'system_first' },
  { title: 'Alarm first', setting: 'deviceSortAlarmFirst', key: 'alarm_first' },
  { title: 'Disconnected first', setting: 'deviceSortDisconnectedFirst', key: 'no_connection_first' },
  { title: 'Type sort', setting: 'deviceSortByType', key: 'type' },
] as const;

/** The most important first. */
const sortKeys = ['no_connection_first', 'type', 'alarm_first', 'system_first', 'system'] as const;

/** The chosen sorting of devices, by the cloud's names. */
export function deviceSort(settings: Pick<AppSettings, (typeof deviceSorting)[number]['setting']>): string[] {
  const wanted = deviceSorting.filter(({ setting }) => settings[setting]).map(({ key }) => key);
  return sortKeys.filter((key) => wanted.includes(key));
}
