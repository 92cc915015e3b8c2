import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Home } from '../../../cloud/home';
import { startLists } from '../../core/lists/testLists';
import { settle, versions } from '../../core/realtime/testStreams';
import type { Services } from '../../ui/services';
import { watchForNew } from './watchForNew';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

type Rest = (home: Home, navigator: { top: object; address: string }) => void;
const controller = (id: number) => (home: Home) => home.put(id, 0x1001006, 'Barn', id);

test.each<[string, number, Rest, number | undefined]>([
  [
    'a controller that brings its devices',
    0,
    (home) => [controller(900)(home), home.put(901, 0x1018001, 'Pump', 900)],
    900,
  ],
  ['one that comes a little later', 2000, controller(900), 900],
  ['one that comes too late', 6000, controller(900), undefined],
  ['two, of which one is somebody else’s', 0, (home) => [controller(900)(home), controller(901)(home)], undefined],
  ['one, while the user has opened something', 2000, (home, at) => [controller(900)(home), (at.top = {})], undefined],
  [
    'one, while the user has gone to another tab',
    2000,
    (home, at) => [controller(900)(home), (at.address = '/more')],
    undefined,
  ],
])(
  'the settings of an added object open, if it is the only one and the user is still there: %s',
  async (_, delay, come, opened) => {
    for (const version of versions) {
      const { lists, home } = startLists(version);
      const navigator = { top: {}, address: '/devices?text=b', push: vi.fn() };
      const openNew = watchForNew({ hub: { lists }, navigator } as unknown as Services, 'devices');
      await settle();
      void openNew();
      setTimeout(() => come(home, navigator), delay);
      await settle(10_000);
      const pages = navigator.push.mock.calls.map(([, { id, tab }]) => [id, tab]);
      expect(pages).toEqual(opened ? [[opened, 'settings']] : []);
    }
  },
);
