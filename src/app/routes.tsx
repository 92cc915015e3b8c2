import type { ComponentType } from 'react';
import type { App } from '../core/app';
import type { AppMenu } from '../core/catalog/menu';
import { logLine } from '../core/log/logLine';
import { deviceKind, type ObjectKind, programmeKind } from '../core/model/typeCode';
import { lazy } from '../ui/navigation/lazy';
import { route, type Route } from '../ui/navigation/navigator';
import type { AccountHub } from './accountHub';

const SignInPage = lazy(() => import('../features/signIn/SignInPage'));
const LockPage = lazy(() => import('../features/lock/AccessCodePage'));
const AdminPage = lazy(() => import('../features/admin/AdminPage'));

interface ParsedAddress {
  path: string;
  query: Readonly<Record<string, string>>;
}

function parseAddress(address: string): ParsedAddress {
  const [path = ''] = address.split('?', 1);
  return { path, query: Object.fromEntries(new URLSearchParams(address.slice(path.length + 1))) };
}

/** The kinds of objects, by their names in addresses. */
const objectKinds: Readonly<Record<string, ObjectKind | undefined>> = {
  device: deviceKind,
  devices: deviceKind,
  program: programmeKind,
  programs: programmeKind,
  object: undefined,
};

/** The key of the tab that an address names. The tab "programms" has the address "/programs". */
function tabOf(path: string, menu: AppMenu): string | undefined {
  const key = path === '/programs' ? 'programms' : path.slice(1);
  return menu.tabs.find((tab) => tab.key === key && tab.screen !== 'attention')?.key;
}

/** Replaces an alias of an address by the address itself. */
function resolveAlias(address: string): string {
  const { path } = parseAddress(address);
  if (path === '/' || path === '' || path === '/home') return '/main';
  return path === '/programms' ? address.replace(path, '/programs') : address;
}

/** The address that opens for the requested one, depending on the session. */
export function redirect(
  address: string,
  { session, admin, access }: Pick<App, 'session' | 'admin' | 'access'>,
): string {
  if (session.state === 'starting') return address;
  if (session.state === 'locked') return '/lock';
  if (session.state !== 'signedIn') return session.state === 'admin' && admin.isSignedIn ? '/admin' : '/login';
  const { path } = parseAddress(address);
  const opensHome = path === '/login' || path === '/lock' || (path === '/admin' && !admin.isSignedIn);
  // In the old cabinet, neither the tabs nor the pages that they open have addresses.
  return opensHome || access.cabinet === 'old' ? '/main' : resolveAlias(address);
}

/** Maps addresses to pages. The pages of an account are loaded together with its services. */
export function makeRoutes(app: App, hub: AccountHub): (address: string) => Route | undefined {
  const accountPage = <P extends object>(load: () => Promise<{ default: ComponentType<P> }>) =>
    lazy(async () => (await Promise.all([load(), hub.load()]))[0]);
  const HomePage = accountPage(() => import('./home/HomePage'));
  const ObjectPage = accountPage(() => import('../features/object/ObjectPage'));
  const SearchPage = accountPage(() => import('../features/search/SearchPage'));
  const SectionPage = accountPage(() => import('../features/object/SectionPage'));
  const ProjectPage = accountPage(() => import('../features/projects/ProjectPage'));

  return (address) => {
    const { path, query } = parseAddress(address);
    if (path === '/login') return route('login', SignInPage, {});
    if (path === '/lock') return route('lock', LockPage, { purpose: 'unlock', close() {} });
    if (path === '/admin' && app.session.state === 'admin') return route('admin', AdminPage, {});
    if (path === '/search') return route(address, SearchPage, { text: query.q }, { parent: '/main' });
    const [, projectId] = /^\/project\/(\d+)$/.exec(path) ?? [];
    if (projectId) return route(address, ProjectPage, { id: Number(projectId) }, { parent: '/projects' });
    const { menu } = app.catalogs.current;
    const tab = tabOf(path, menu) ?? (path === '/main' ? menu.tabs[0]?.key : undefined);
    if (tab) return route('home', HomePage, { tab, query });
    const [, kind = '', id = '', section] =
      /^\/(device|devices|program|programs|object)\/(\d+)(?:\/section\/([^/]+))?$/.exec(path) ?? [];
    const object = { id: Number(id), kind: objectKinds[kind] };
    if (section) {
      const parent = `/${kind}/${id}`;
      return route(address, SectionPage, { ...object, section }, { parent });
    }
    if (id) return route(address, ObjectPage, { ...object, tab: query.tab ?? query.page }, { parent: '/main' });
    logLine(`ROUTER адрес не найден: ${address}`);
    return undefined;
  };
}
