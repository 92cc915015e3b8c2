import { expect, test, vi } from 'vitest';
import type { App } from '../core/app';
import { AppNavigator } from '../ui/navigation/navigator';
import { followSearchKeys } from './searchKeys';

const keys = { code: 'KeyK', ctrlKey: true };

test.each([
  { cabinet: 'new', state: 'signedIn', keys, opened: 1 },
  { cabinet: 'new', state: 'signedIn', keys: { code: 'KeyK', metaKey: true }, opened: 1 },
  { cabinet: 'new', state: 'signedIn', keys: { code: 'KeyK' }, opened: 0 },
  { cabinet: 'new', state: 'signedOut', keys, opened: 0 },
  { cabinet: 'old', state: 'signedIn', keys, opened: 0 },
])('$keys opens $opened searches in the $cabinet cabinet while $state', ({ cabinet, state, keys, opened }) => {
  const page = new EventTarget();
  vi.stubGlobal('document', page);
  const navigator = new AppNavigator();
  const stop = followSearchKeys({ access: { cabinet }, session: { state } } as App, navigator);
  const press = () => page.dispatchEvent(Object.assign(new Event('keydown'), keys));
  press();
  press();
  expect(navigator.entries).toHaveLength(opened);
  stop();
});
