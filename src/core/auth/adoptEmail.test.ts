import { expect, test } from 'vitest';
import { ann, makeDevice } from '../../../tests/device';
import { buildSettings } from '../../platform/buildSettings';
import { RecentSearches } from '../settings/recentSearches';
import { adoptEmail } from './adoptEmail';

test('an address that is reported again, or twice at once, loses none of its data', async () => {
  const device = makeDevice();
  const app = await device.start();
  await device.signIn(app);
  const recent = (email: string) => new RecentSearches(device.platform.preferences, app.access.address, email);
  await recent('ann@home.test').add(610);
  await adoptEmail(app, 'ann@home.test');
  await Promise.all([adoptEmail(app, 'new@home.test'), adoptEmail(app, 'new@home.test')]);
  await adoptEmail(app, 'new@home.test');
  const found = recent('new@home.test');
  await found.load();
  expect([found.ids, (await device.stored()).account.email]).toEqual([[610], 'new@home.test']);
});

test('an account that has moved to a server of its own is found there under its new address', async () => {
  const { start, signIn, sent } = makeDevice();
  const app = await start();
  await app.settings.change({ movedAccounts: new Map([[ann.email, buildSettings.newCabinet.develop]]) });
  await signIn(app);
  app.login.openHome();
  await adoptEmail(app, 'New@home.test');
  await app.session.signOut('user');
  sent();
  await signIn(app, { ...ann, email: 'new@home.test' });
  expect(sent()).toContain('dev.lk.home.localhost auth/login/email');
});
