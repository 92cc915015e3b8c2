import type { ComponentType } from 'react';
import type { MenuTab } from '../../core/catalog/menu';
import DashboardPage from '../../dashboard/board/DashboardPage';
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

// Each file in the folders is the page of a tab, by the name of its screen.
const files = import.meta.glob<{ default: TabPage }>(['./tabs/**/*.ts', '!**/*.test.ts']);
const pages = new Map(Object.entries(files).map(([path, load]) => [path.slice('./tabs/'.length, -3), lazy(load)]));

function pagesOf<Name extends string>(names: readonly Name[], folder = ''): Record<Name, TabPage> {
  const found = names.map((name): [Name, TabPage] => [name, pages.get(folder + name) ?? StubPage]);
  return Object.fromEntries(found) as Record<Name, TabPage>;
}

/** The pages by the screen that a tab of the catalog names. */
export const screens: Readonly<Record<string, TabPage>> = {
  ...pagesOf([
    'devices',
    'programs',
    'projects',
    'cameras',
    'monitoring',
    'graphs',
    'analytics',
    'journals',
    'settings',
    'admin',
    'stub',
  ]),
  // Drawn at once: most starts end here.
  'widgets-board': DashboardPage,
  // Its tab opens a picker instead.
  attention: () => null,
};

/** The pages of the old cabinet. */
export const fixedScreens = pagesOf(['main', 'devices', 'programms', 'cameras', 'more', 'admin'], 'old/');
