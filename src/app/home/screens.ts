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
}

type TabPage = ComponentType<TabPageProps>;

/** The pages by the screen that a tab of the catalog names. */
export const screens: Readonly<Record<string, TabPage>> = {
  // Drawn at once: most starts end here.
  'widgets-board': DashboardPage,
  devices: lazy(() => import('../../dashboard/lists/DevicesPage')),
  programs: lazy(() => import('../../dashboard/lists/ProgrammesPage')),
  projects: StubPage,
  cameras: StubPage,
  monitoring: StubPage,
  graphs: StubPage,
  analytics: StubPage,
  journals: StubPage,
  settings: StubPage,
  admin: lazy(() => import('../../features/admin/AdminTab')),
  stub: StubPage,
  // Its tab opens a picker instead.
  attention: () => null,
};

/** The pages of the old cabinet. */
export const fixedScreens = {
  main: StubPage as TabPage,
  devices: lazy(() => import('../../dashboard/oldLists/OldDevicesPage')) as TabPage,
  programms: StubPage as TabPage,
  cameras: StubPage as TabPage,
  more: StubPage as TabPage,
  admin: StubPage as TabPage,
};
