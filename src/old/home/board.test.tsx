import { expect, test, vi } from 'vitest';
import { makeClients } from '../../core/api/testClients';
import type { App } from '../../core/app';
import type { Hub } from '../../core/hub';
import type { JsonMap } from '../../core/json/json';
import { Notices } from '../../core/notices';
import { type ObjectServices, ObjectStore } from '../../core/objects/objectStore';
import { AppContext, HubContext } from '../../ui/appContext';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { NavigatorContext } from '../../ui/navigation/page';
import { draw, press, step } from '../../ui/navigation/testStage';
import { Favourites } from './favourites';
import { TileBoard } from './TileBoard';

/** Draws the board with the objects that `addObjects` puts into the home. */
async function openBoard(addObjects: (put: (id: number, kind: number, more?: JsonMap) => void) => void) {
  const clients = makeClients('old');
  const { cloud } = clients;
  const home = cloud.account('ann@home.test', 'old')!.oldHome;
  for (const id of home.objects.keys()) home.set(id, 'lk.favorite', 0);
  const isSystem = (kind: number) => kind >= 14719 && kind < 14728;
  addObjects((id, kind, more) =>
    home.put(id, kind, `No ${id}`, isSystem(kind) ? id : 3012, { 'lk.favorite': 1, ...more }),
  );
  const notices = new Notices();
  const objects = new ObjectStore({ ...clients, notices } as unknown as ObjectServices);
  const removal = { onDeleted: () => () => {} };
  const hub = { objects, removal } as unknown as Hub;
  const settings = { current: { lineWidgetsMode: false } };
  const app = { ...clients, notices, settings, theme: { isDark: false } } as unknown as App;
  const favourites = new Favourites(app, hub);
  await favourites.reload();
  const drawn = vi.spyOn(favourites, 'isTurned');
  await draw(
    <AppContext value={app}>
      <HubContext value={hub}>
        <NavigatorContext value={{} as AppNavigator}>
          <TileBoard favourites={favourites} page="all" scroller={{ current: null }} />
        </NavigatorContext>
      </HubContext>
    </AppContext>,
  );
  return { cloud, home, favourites, notices, drawn };
}

test('a changed object redraws only its own tile, and a reload without changes redraws none', async () => {
  const { home, favourites, drawn } = await openBoard((put) => {
    for (let id = 501; id <= 560; id++) put(id, 1889, { 'config.pm_min': 5, 'config.pm_max': 30 });
  });
  expect(document.querySelectorAll('article').length).toBe(60);
  drawn.mockClear();
  await step(() => favourites.reload());
  expect(drawn).not.toHaveBeenCalled();
  home.set(507, 'config.pm_max', 28);
  await step(() => favourites.reload());
  expect(drawn).toHaveBeenCalledTimes(1);
  expect(document.querySelector('[data-favourite="507"]')?.textContent).toContain('5°...28°');
});

test('a marker shows the colour of a state on light pages, too', async () => {
  await openBoard((put) => {
    put(501, 1665, { 'lk.state': 1, 'lk.state_name': 'Water!' });
    put(502, 1665, { 'lk.state': 5, 'lk.state_name': 'Dry' });
    put(600, 14722);
  });
  const markerOf = (id: number) =>
    document.querySelector<HTMLElement>(`[data-favourite="${id}"] header + span`)?.style.background;
  expect([501, 502, 600].map(markerOf)).toEqual(['#ff0000', '#0bc40b', undefined]);
});

const bothLinks: JsonMap = {
  system_connection: [
    { type: 'wifi', use_inet: 'connect', level: 3 },
    { type: 'gsm', use_inet: 'disconnect', level: 4 },
  ],
};

test.each([
  [14722, 3, 'gsm wifi'],
  [14722, 4, 'wifi gsm'],
  [14720, 3, 'wifi gsm'],
])('a controller of kind %i with cloud mode %i shows %s', async (kind, mode, order) => {
  await openBoard((put) => put(600, kind, { ...bothLinks, 'config.cfg_lk': mode, system_connection_status: 1 }));
  const links = [...document.querySelectorAll('[data-testid^="links.600."]')].map((link) =>
    link.getAttribute('data-testid'),
  );
  expect(links.slice(0, 2).join(' ').replaceAll('links.600.', '')).toBe(order);
});

test('a tap requests the balance of a SIM card, unless the controller is offline', async () => {
  const { cloud, home, favourites, notices } = await openBoard((put) =>
    put(600, 14722, { ...bothLinks, system_connection_status: 0 }),
  );
  const sent = () => cloud.calls.splice(0).filter(({ path }) => path.includes('/task/'));
  await press('links.600.balance');
  expect([sent().length, notices.current?.tone]).toEqual([0, 'error']);
  home.set(600, 'system_connection_status', 1);
  await step(() => favourites.reload());
  await press('links.600.balance');
  await expect.poll(sent).toMatchObject([{ params: { command: 'balance' } }]);
});

test('on the page of all controllers, equal names are followed by the controller’s', async () => {
  await openBoard((put) => {
    const sensor = { 'config.name': 'Air', 'info.iface': { group: 2, port: 10 }, 'info.addr': 7 };
    put(501, 1889, { ...sensor, system_name: 'Cottage' });
    put(502, 1889, { ...sensor, system_name: 'Workshop', id_system: 3013 });
    put(503, 1889, { ...sensor, system_name: 'Cottage', 'config.name': 'Street' });
  });
  const captions = Array.from(document.querySelectorAll('footer'), ({ textContent }) => textContent);
  expect(captions).toEqual(['R7 · Cottage', 'R7 · Workshop', 'R7']);
});
