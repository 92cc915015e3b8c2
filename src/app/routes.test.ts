import { expect, test, vi } from 'vitest';
import type { App } from '../core/app';
import type { MenuTab } from '../core/catalog/menu';
import type { AccountHub } from './accountHub';
import { makeRoutes, redirect } from './routes';

/** An app with just the state that the routes depend on. */
function appWhere(state: App['session']['state'], { isAdmin = false, cabinet = 'new', tabs = ['main'] } = {}): App {
  const menu = { tabs: tabs.map((key) => ({ key, screen: key }) as MenuTab) };
  const app = {
    session: { state },
    admin: { isSignedIn: isAdmin },
    access: { cabinet },
    catalogs: { current: { menu } },
  };
  return app as unknown as App;
}

test.each([
  ['signedOut', '/main', '/login'],
  ['signedOut', '/lock', '/login'],
  ['signedOut', '/admin', '/login'],
  ['signedIn', '/login', '/main'],
  ['signedIn', '/lock', '/main'],
  ['signedIn', '/admin', '/main'],
  ['signedIn', '/', '/main'],
  ['signedIn', '/programms?x=1', '/programs?x=1'],
  ['signedIn', '/device/12?tab=info', '/device/12?tab=info'],
  ['locked', '/devices', '/lock'],
] as const)('%s, %s leads to %s', (state, address, to) => {
  expect(redirect(address, appWhere(state))).toBe(to);
});

test('an administrator has a page of his own, and keeps it while he visits an account', () => {
  expect(redirect('/devices', appWhere('admin', { isAdmin: true }))).toBe('/admin');
  expect(redirect('/admin', appWhere('signedIn', { isAdmin: true }))).toBe('/admin');
  expect(redirect('/admin', appWhere('admin'))).toBe('/login');
});

test('the old cabinet opens no screen by its address', () => {
  expect(redirect('/device/12', appWhere('signedIn', { cabinet: 'old' }))).toBe('/main');
});

test('an address opens a tab of the current menu, an object or a section', () => {
  const app = appWhere('signedIn', { tabs: ['devices', 'programms', 'attention'] });
  const routes = makeRoutes(app, { load: async () => {} } as AccountHub);
  const opened = (address: string) => {
    const place = routes(address);
    return place && { ...place.props, parent: place.parent };
  };
  expect(opened('/programs?q=a?b')).toEqual({ tab: 'programms', query: { q: 'a?b' } });
  expect(opened('/main')).toEqual({ tab: 'devices', query: {} });
  expect(opened('/device/12?tab=timeline')).toEqual({ id: 12, kind: 1, tab: 'timeline', parent: '/main' });
  expect(opened('/program/15?page=backups')).toEqual({ id: 15, kind: 2, tab: 'backups', parent: '/main' });
  expect(opened('/object/57/section/ports')).toEqual({ id: 57, section: 'ports', parent: '/object/57' });
  expect(opened('/project/7')).toEqual({ id: 7, parent: '/projects' });

  const log = vi.spyOn(console, 'debug').mockReturnValue();
  expect(['/device/abc', '/attention', '/graphs'].map(opened)).toEqual([undefined, undefined, undefined]);
  expect(log.mock.calls[0]).toEqual(['ROUTER адрес не найден: /device/abc']);
  app.catalogs.current.menu.tabs = appWhere('signedIn', { tabs: ['graphs'] }).catalogs.current.menu.tabs;
  expect(opened('/graphs')).toMatchObject({ tab: 'graphs' });
});
