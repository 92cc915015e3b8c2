import { expect, test } from 'vitest';
import { makeDevice } from '../../../tests/device';
import { RecentSearches } from '../settings/recentSearches';
import { adoptEmail } from './adoptEmail';

test('an address that is told again, or twice at once, loses nothing that is kept by it', async () => {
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
