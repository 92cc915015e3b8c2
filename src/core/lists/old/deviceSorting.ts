import type { AppSettings } from '../../settings/appSettings';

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
  const chosenKeys = deviceSorting.filter(({ setting }) => settings[setting]).map(({ key }) => key);
  return sortKeys.filter((key) => chosenKeys.includes(key));
}
