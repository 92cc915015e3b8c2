import type { AppSettings } from './settings/appSettings';

/** The parts of `App` that the conditions read. */
interface MenuFacts {
  settings: { current: AppSettings };
  session: { isDemo: boolean; account?: { email: string } };
  admin: { isSignedIn: boolean };
  update: { isAvailable: boolean };
}

const conditions: Record<string, (app: MenuFacts) => boolean> = {
  admin: (app) => app.admin.isSignedIn,
  debug: (app) => app.settings.current.debugEnabled,
  demo: (app) => app.session.isDemo,
  'logged-in': (app) => Boolean(app.session.account?.email),
  mobile: () => true,
  'update-available': (app) => app.update.isAvailable,
  'hide-cameras': (app) => app.settings.current.hideCameras,
  'hide-projects': (app) => app.settings.current.hideProjects,
  'hide-monitoring': (app) => app.settings.current.hideMonitoring,
  'hide-graphs': (app) => app.settings.current.hideGraphs,
  'hide-analytics': (app) => app.settings.current.hideAnalytics,
  'hide-journals': (app) => app.settings.current.hideJournals,
};

/** All known words. The tabs and the menu's page evaluate two of the last three; "premium" has no meaning yet. */
export const conditionWords = [...Object.keys(conditions), 'has-attention', 'hidden-menu', 'premium'];

/** Whether a condition word of the menu holds; unknown words never do. */
export function menuCondition(app: MenuFacts, word: string): boolean {
  return Object.hasOwn(conditions, word) && conditions[word]!(app);
}
