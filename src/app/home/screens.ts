import type { ComponentType } from 'react';
import type { MenuTab } from '../../core/catalog/menu';
import DashboardPage from '../../features/board/DashboardPage';
import { lazy } from '../../ui/navigation/lazy';
import { StubPage } from './StubPage';

/** What the home passes to the page of every tab. */
export interface TabPageProps {
  label: string;
  /** The query parameters of the tab's address. */
  query: Readonly<Record<string, string>>;
  /** The tab's entry in the catalog, with its sections. */
  menu?: MenuTab;
  /** Opens another tab, even one without a button in the tab bar. */
  openTab: (key: string) => void;
}

type TabPage = ComponentType<TabPageProps>;
interface TabFile {
  default: TabPage;
}

// Each file exports the page of a tab, and is named after the tab's screen.
const pagesOf = (pageFiles: Record<string, () => Promise<TabFile>>): Record<string, TabPage> =>
  Object.fromEntries(Object.entries(pageFiles).map(([path, load]) => [/([\w-]+)\.ts$/.exec(path)![1], lazy(load)]));

/** The pages of the new cabinet's tabs, by the screen that the catalog names. */
export const screens: Readonly<Record<string, TabPage>> = {
  ...pagesOf(import.meta.glob<TabFile>(['./tabs/*.ts', '!**/*.test.ts'])),
  // Not lazy-loaded, since most starts end here.
  'widgets-board': DashboardPage,
  // This tab opens a picker instead of a page.
  attention: () => null,
  stub: StubPage,
};

/** The pages of the old cabinet's tabs, by key. */
export const fixedScreens: Readonly<Record<string, TabPage>> = pagesOf(
  import.meta.glob<TabFile>(['./tabs/old/*.ts', '!**/*.test.ts']),
);
