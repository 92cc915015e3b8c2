import type { ComponentType } from 'react';
import type { MenuTab } from '../../core/catalog/menu';
import DashboardPage from '../../features/board/DashboardPage';
import { lazy } from '../../ui/navigation/lazy';
import { StubPage } from './StubPage';

/** What the home gives to the page of a tab; each takes what it needs. */
export interface TabPageProps {
  label: string;
  /** What follows the "?" of the tab's address. */
  query: Readonly<Record<string, string>>;
  /** The tab as the catalog has it, with its sections. */
  menu?: MenuTab;
  /** Leads to another tab, also to one that has no button in the bar. */
  openTab: (key: string) => void;
}

type TabPage = ComponentType<TabPageProps>;
interface TabFile {
  default: TabPage;
}

// Each file is the page of a tab, by the name of its screen.
const pagesOf = (files: Record<string, () => Promise<TabFile>>): Record<string, TabPage> =>
  Object.fromEntries(Object.entries(files).map(([path, load]) => [/([\w-]+)\.ts$/.exec(path)![1], lazy(load)]));

/** The pages by the screen that a tab of the catalog names. */
export const screens: Readonly<Record<string, TabPage>> = {
  ...pagesOf(import.meta.glob<TabFile>(['./tabs/*.ts', '!**/*.test.ts'])),
  // Drawn at once: most starts end here.
  'widgets-board': DashboardPage,
  // Its tab opens a picker instead.
  attention: () => null,
  stub: StubPage,
};

/** The pages of the old cabinet. */
export const fixedScreens: Readonly<Record<string, TabPage>> = pagesOf(
  import.meta.glob<TabFile>(['./tabs/old/*.ts', '!**/*.test.ts']),
);
