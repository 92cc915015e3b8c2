import { expect, test } from 'vitest';
import { makeDevice } from '../../tests/device';
import type { Theme } from '../ui/theme/theme';
import { App } from '../core/app';
import { AccountHub } from './accountHub';

test('an account has its services from the sign-in or the start until it leaves, however often their code is asked for', async () => {
  const device = makeDevice();
  const app = await device.start();
  const hub = new AccountHub(app);
  await device.signIn(app);
  await Promise.all([hub.load(), hub.load()]);
  expect(hub.current).toBeUndefined();
  app.login.finish();
  const first = hub.current;
  await hub.load();
  expect([hub.current === first, first === undefined]).toEqual([true, false]);

  const later = new App(device.platform, {} as Theme);
  const laterHub = new AccountHub(later);
  await laterHub.load();
  await later.settings.load();
  await later.session.restore();
  expect(laterHub.current).toBeDefined();
  await later.session.signOut('user');
  expect(laterHub.current).toBeUndefined();
  first?.close();
});
