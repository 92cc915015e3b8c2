import { expect, onTestFinished, test } from 'vitest';
import { makeDevice } from '../../tests/device';
import { App } from '../core/app';
import { pointerOf } from '../core/catalog/pointer';
import type { Theme } from '../ui/theme/theme';
import { AccountHub } from './accountHub';

test('an account has services from the sign-in or the start until the sign-out, even if their code is requested twice', async () => {
  const device = makeDevice();
  const app = await device.start();
  const hub = new AccountHub(app);
  await device.signIn(app);
  await Promise.all([hub.load(), hub.load()]);
  expect(hub.current).toBeUndefined();
  app.login.openHome();
  const first = hub.current;
  await hub.load();
  expect([hub.current === first, first === undefined]).toEqual([true, false]);

  const later = new App(device.platform, {} as Theme);
  const laterHub = new AccountHub(later);
  await laterHub.load();
  await later.settings.load();
  await later.session.restore();
  const { current } = laterHub;
  expect(current).toBeDefined();
  await later.session.signOut('user');
  // The account's pages are still on screen.
  expect([laterHub.current, laterHub.last]).toEqual([undefined, current]);
  first?.close();
});

test.each([
  { answer: 'accepts its session', state: 'signedIn', isEarly: true },
  { answer: 'has ended its session', refusal: { error: 3009 }, state: 'signedOut', isEarly: false },
])('while the texts load, a stored account has services only if the cloud $answer', async (given) => {
  const device = makeDevice();
  const before = await device.start();
  await device.signIn(before);
  before.login.openHome();
  if (given.refusal) device.cloud.fail('users/settings', given.refusal);

  const app = new App(device.platform, {} as Theme);
  const hub = new AccountHub(app);
  onTestFinished(() => hub.current?.close());
  await Promise.all([hub.load(), app.settings.load(), app.catalogs.start(pointerOf('stable'))]);
  let open = () => {};
  const restored = app.session.restore(new Promise<void>((resolve) => (open = resolve)));
  await expect.poll(() => device.sent().join()).toContain('users/settings');
  await new Promise((resolve) => setTimeout(resolve, 20));
  const early = hub.current;
  expect([early !== undefined, app.session.state]).toEqual([given.isEarly, 'starting']);
  app.session.tokenRefused();
  open();
  await restored;
  const { state, needsSignIn } = app.session;
  expect([hub.current === early, state, needsSignIn]).toEqual([true, given.state, given.isEarly]);
});
