import type { ComponentType } from 'react';
import type { App } from '../core/app';
import type { AppMenu } from '../core/catalog/menu';
import { logLine } from '../core/log/logLine';
import { lazy } from '../ui/navigation/lazy';
import { place, type Place } from '../ui/navigation/navigator';
import type { AccountHub } from './accountHub';

const SignInPage = lazy(() => import('../features/signIn/SignInPage'));
const LockPage = lazy(() => import('../features/lock/AccessCodePage'));
const AdminPage = lazy(() => import('../features/admin/AdminPage'));

/** What an address names, and what it says besides. */
interface Parts {
  path: string;
  query: Readonly<Record<string, string>>;
}

function partsOf(address: string): Parts {
  const [path = ''] = address.split('?', 1);
  return { path, query: Object.fromEntries(new URLSearchParams(address.slice(path.length + 1))) };
}

const kinds: Readonly<Record<string, 1 | 2 | undefined>> = {
  device: 1,
  devices: 1,
  program: 2,
  programs: 2,
  object: undefined,
};

/** The key of the tab that an address names; "programms" is reached as "/programs". */
function tabOf(path: string, menu: AppMenu): string | undefined {
  const key = path === '/programs' ? 'programms' : path.slice(1);
  return menu.tabs.find((tab) => tab.key === key && tab.screen !== 'attention')?.key;
}

/** Addresses with another name for the same place. */
function rename(address: string): string {
  const { path } = partsOf(address);
  if (path === '/' || path === '' || path === '/home') return '/main';
  return path === '/programms' ? address.replace(path, '/programs') : address;
}

/** Where the session lets an address lead. */
export function redirect(
  address: string,
  { session, admin, access }: Pick<App, 'session' | 'admin' | 'access'>,
): string {
  if (session.state === 'starting') return address;
  if (session.state === 'locked') return '/lock';
  if (session.state !== 'signedIn') return session.state === 'admin' && admin.isSignedIn ? '/admin' : '/login';
  const { path } = partsOf(address);
  const isElsewhere = path === '/login' || path === '/lock' || (path === '/admin' && !admin.isSignedIn);
  // The old cabinet's home keeps its tab to itself, and what it opens has no address.
  return isElsewhere || access.cabinet === 'old' ? '/main' : rename(address);
}

/** The table of addresses. Pages of the account wait for its services. */
export function makeRoutes(app: App, hub: AccountHub): (address: string) => Place | undefined {
  const ofAccount = <P extends object>(load: () => Promise<{ default: ComponentType<P> }>) =>
    lazy(async () => (await Promise.all([load(), hub.load()]))[0]);
  const HomePage = ofAccount(() => import('./home/HomePage'));
  const ObjectPage = ofAccount(() => import('../features/object/ObjectPage'));
  const SearchPage = ofAccount(() => import('../features/search/SearchPage'));
  const SectionPage = ofAccount(() => import('../features/object/SectionPage'));
  const ProjectPage = ofAccount(() => import('../features/projects/ProjectPage'));

  return (address) => {
    const { path, query } = partsOf(address);
    if (path === '/login') return place('login', SignInPage, {});
    if (path === '/lock') return place('lock', LockPage, { purpose: 'unlock', close() {} });
    if (path === '/admin' && app.session.state === 'admin') return place('admin', AdminPage, {});
    if (path === '/search') return place(address, SearchPage, { text: query.q }, { parent: '/main' });
    const [, project] = /^\/project\/(\d+)$/.exec(path) ?? [];
    if (project) return place(address, ProjectPage, { id: Number(project) }, { parent: '/projects' });
    const { menu } = app.catalogs.current;
    const tab = tabOf(path, menu) ?? (path === '/main' ? menu.tabs[0]?.key : undefined);
    if (tab) return place('home', HomePage, { tab, query });
    const [, kind = '', id = '', section] =
      /^\/(device|devices|program|programs|object)\/(\d+)(?:\/section\/([^/]+))?$/.exec(path) ?? [];
    const object = { id: Number(id), kind: kinds[kind] };
    if (section) {
      const parent = `/${kind}/${id}`;
      return place(address, SectionPage, { ...object, section }, { parent });
    }
    if (id) return place(address, ObjectPage, { ...object, tab: query.tab ?? query.page }, { parent: '/main' });
    logLine(`ROUTER адрес не найден: ${address}`);
    return undefined;
  };
}
