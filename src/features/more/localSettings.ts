import type { ItemHandler } from '../../controls/settingsForm/form';
import type { Json } from '../../core/json/json';
import type { AppSettings, Settings } from '../../core/settings/appSettings';
import type { Platform } from '../../platform/platform';

const schemes = ['light', 'dark'] as const;
const languages = ['ru', 'en'] as const;

type HiddenTab = 'Projects' | 'Cameras' | 'Monitoring' | 'Analytics' | 'Graphs' | 'Journals';
type SwitchKey = 'fixedTileScale' | 'debugEnabled' | `hide${HiddenTab}`;

interface LocalItem {
  read: (current: AppSettings) => Json;
  /** Returns the settings to change for a chosen value. */
  write: (value: Json) => Partial<AppSettings>;
  /** Converts the value for the account's settings, if it is stored there, too. */
  stored?: (value: Json) => Json;
}

/** The handlers of the menu items whose values are stored on the phone. */
export function localSettings(settings: Settings, { language }: Pick<Platform, 'language'>) {
  const localItem = ({ read, write, stored }: LocalItem): ItemHandler => ({
    local: { get: () => read(settings.current), set: (value) => settings.change(write(value)), stored },
  });
  const switchItem = (key: SwitchKey) =>
    localItem({ read: (current) => current[key], write: (value) => ({ [key]: value === true }) });
  return {
    'theme-scheme': localItem({
      read: ({ theme }) => (theme ? schemes.indexOf(theme) : 2),
      write: (value) => ({ theme: schemes[Number(value)] }),
    }),
    accent: localItem({
      read: ({ accent = 'brand' }) => accent,
      write: (value) => ({ accent: String(value) }),
    }),
    language: localItem({
      read: (current) => current.language ?? 'system',
      write: (value) => ({ language: languages.find((known) => known === value) }),
      stored: (value) => (value !== 'system' ? value : language === 'ru' ? 'ru' : 'en'),
    }),
    timezone: localItem({
      read: ({ timezone = Math.trunc(-new Date().getTimezoneOffset() / 60) }) => timezone,
      write: (value) => ({ timezone: Number(value) }),
    }),
    'fixed-tile-scale': switchItem('fixedTileScale'),
    debug: switchItem('debugEnabled'),
    'hide-projects': switchItem('hideProjects'),
    'hide-cameras': switchItem('hideCameras'),
    'hide-monitoring': switchItem('hideMonitoring'),
    'hide-analytics': switchItem('hideAnalytics'),
    'hide-graphs': switchItem('hideGraphs'),
    'hide-journals': switchItem('hideJournals'),
  } satisfies Record<string, ItemHandler>;
}
