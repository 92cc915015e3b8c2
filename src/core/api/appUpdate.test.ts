import { expect, test } from 'vitest';
import { createCloud } from '../../../cloud/createCloud';
import { buildSettings } from '../../platform/buildSettings';
import { httpOver } from '../../platform/http';
import { AppUpdate, isNewerVersion } from './appUpdate';

test.for([
  ['2.10.0', '2.3.9', true],
  ['2.3.9', '2.10.0', false],
  ['2.3.0', '2.3', false],
  ['2.3.1', '2.3', true],
  ['1.2a', '1.1', false],
  ['2.0', '', false],
  ['', '2.0', false],
] as const)('%s over %s is newer: %s', ([one, other, isNewer]) => expect(isNewerVersion(one, other)).toBe(isNewer));

function updateOver({ hasStore = true } = {}) {
  const cloud = createCloud([]);
  const opened: string[] = [];
  const device = {
    http: httpOver(cloud.fetch),
    canOpen: async () => hasStore,
    openOutside: async (link: string) => opened.push(link) > 0,
  };
  return { cloud, opened, update: new AppUpdate(device, '2.3.9') };
}

test('a dismissed version stays so until a newer one is out, and a failed check changes nothing', async () => {
  const { cloud, update } = updateOver();
  cloud.appVersion = '2.10.0';
  await Promise.all([update.check(), update.check()]);
  expect(cloud.calls.filter((call) => JSON.stringify(call).includes('appVersion.txt'))).toHaveLength(1);
  expect(update.isAvailable).toBe(true);
  update.dismiss();
  await update.check();
  expect(update.isDismissed).toBe(true);
  // Such as the login page of a hotel's Wi-Fi.
  cloud.appVersion = '<a href="http://9.9.9.9">Sign in</a>';
  await update.check();
  expect([update.latestVersion, update.isDismissed]).toEqual(['2.10.0', true]);
  cloud.appVersion = '2.11.0';
  await update.check();
  expect(update.isDismissed).toBe(false);
});

test('without a store the update leads to the app as a file, and without a newer version nowhere', async () => {
  const { cloud, opened, update } = updateOver({ hasStore: false });
  cloud.appVersion = '2.3.9';
  await update.check();
  await update.open();
  cloud.appVersion = '2.4.0';
  await update.check();
  await update.open();
  expect(opened).toEqual([buildSettings.package]);
});
