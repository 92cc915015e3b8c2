import type { ItemHandler } from '../../controls/settingsForm/form';
import type { Json } from '../../core/json/json';
import type { AppSettings, Settings } from '../../core/settings/appSettings';
import type { Platform } from '../../platform/platform';

const schemes = ['light', 'dark'] as const;
const languages = ['ru', 'en'] as const;

/** The handlers of the menu items whose values are stored on the phone. */
export function localSettings(settings: Settings, { language }: Pick<Platform, 'language'>) {
  const local = (
    get: (current: AppSettings) => Json,
    change: (value: Json) => Partial<AppSettings>,
    stored?: (value: Json) => Json,
  ): ItemHandler => ({
    local: { get: () => get(settings.current), set: (value) => settings.change(change(value)), stored },
  });
  const flag = (
    key:
      | 'fixedTileScale'
      | 'debugEnabled'
      | `hide${'Projects' | 'Cameras' | 'Monitoring' | 'Analytics' | 'Graphs' | 'Journals'}`,
  ) =>
    local(
      (current) => current[key],
      (value) => ({ [key]: value === true }),
    );
  return {
    'theme-scheme': local(
      ({ theme }) => (theme ? schemes.indexOf(theme) : 2),
      (value) => ({ theme: schemes[Number(value)] }),
    ),
    accent: local(
      ({ accent = 'brand' }) => accent,
      (value) => ({ accent: String(value) }),
    ),
    language: local(
      (current) => current.language ?? 'system',
      (value) => ({ language: languages.find((known) => known === value) }),
      (value) => (value !== 'system' ? value : language === 'ru' ? 'ru' : 'en'),
    ),
    timezone: local(
      ({ timezone = Math.trunc(-new Date().getTimezoneOffset() / 60) }) => timezone,
      (value) => ({ timezone: Number(value) }),
    ),
    'fixed-tile-scale': flag('fixedTileScale'),
    debug: flag('debugEnabled'),
    'hide-projects': flag('hideProjects'),
    'hide-cameras': flag('hideCameras'),
    'hide-monitoring': flag('hideMonitoring'),
    'hide-analytics': flag('hideAnalytics'),
    'hide-graphs': flag('hideGraphs'),
    'hide-journals': flag('hideJournals'),
  } satisfies Record<string, ItemHandler>;
}
