import type { ItemHandler } from '../../controls/settingsForm/form';
import type { Json } from '../../core/json/json';
import type { AppSettings, Settings } from '../../core/settings/appSettings';
import type { Platform } from '../../platform/platform';

const schemes = ['light', 'dark'] as const;
const languages = ['ru', 'en'] as const;

/** The handlers of the menu items whose values are stored on the phone. */
export function localSettings(settings: Settings, { language }: Pick<Platform, 'language'>) {
  const localItem = (
    get: (current: AppSettings) => Json,
    change: (value: Json) => Partial<AppSettings>,
    stored?: (value: Json) => Json,
  ): ItemHandler => ({
    local: { get: () => get(settings.current), set: (value) => settings.change(change(value)), stored },
  });
  const switchItem = (
    key:
      | 'fixedTileScale'
      | 'debugEnabled'
      | `hide${'Projects' | 'Cameras' | 'Monitoring' | 'Analytics' | 'Graphs' | 'Journals'}`,
  ) =>
    localItem(
      (current) => current[key],
      (value) => ({ [key]: value === true }),
    );
  return {
    'theme-scheme': localItem(
      ({ theme }) => (theme ? schemes.indexOf(theme) : 2),
      (value) => ({ theme: schemes[Number(value)] }),
    ),
    accent: localItem(
      ({ accent = 'brand' }) => accent,
      (value) => ({ accent: String(value) }),
    ),
    language: localItem(
      (current) => current.language ?? 'system',
      (value) => ({ language: languages.find((known) => known === value) }),
      (value) => (value !== 'system' ? value : language === 'ru' ? 'ru' : 'en'),
    ),
    timezone: localItem(
      ({ timezone = Math.trunc(-new Date().getTimezoneOffset() / 60) }) => timezone,
      (value) => ({ timezone: Number(value) }),
    ),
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
