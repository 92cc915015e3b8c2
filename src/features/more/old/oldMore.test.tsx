import { observable, runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { openHome } from '../../../../tests/home';
import type { PhonePushes } from '../../../platform/pushes';
import { press, step, texts, type } from '../../../ui/navigation/testStage';
import OldMorePage from './OldMorePage';
import ProfilePage from './ProfilePage';

const otto = { email: 'otto@home.test', password: 'warm-house-2' };

test('"More" of the old cabinet offers to allow refused pushes, and to install a newer version', async () => {
  const service = observable({ id: 'player-7', open: async () => true, close: async () => {} });
  let isAllowed = false;
  const phone: PhonePushes = {
    firebase: service,
    oneSignal: service,
    system: 'android',
    isAllowed: async () => isAllowed,
    requestPermission: async () => isAllowed,
    onMessage() {},
    onTap() {},
    show: async () => {},
    shown: async () => [],
    clearScreen: async () => {},
  };
  const { app, navigator } = await openHome(otto, { pushes: async () => phone });
  await step(() => void navigator.push(OldMorePage, {}));
  const ids = () => [...document.querySelectorAll('[data-testid]')].map((one) => one.getAttribute('data-testid'));
  expect(ids()).toContain('more.old-notifications');
  expect(ids()).not.toContain('more.allowPushes');
  expect(ids()).not.toContain('more.old-update');

  await step(() => void app.pushes.begin());
  await expect.poll(ids).toContain('more.allowPushes');
  isAllowed = true;
  await press('more.allowPushes');
  await expect.poll(ids).not.toContain('more.allowPushes');

  await step(() => runInAction(() => Object.assign(app.update, { latestVersion: '99.1', canOpenStore: true })));
  expect(ids()).toContain('more.old-update');
  expect(texts('div')).toContain('99.1');
});

test('a user who leaves the profile with an unsaved name is asked whether to save it', async () => {
  const { cloud, navigator } = await openHome(otto);
  await step(() => void navigator.push(ProfilePage, {}));
  const name = () => document.querySelector<HTMLInputElement>('[data-testid="profile.name"]');
  await expect.poll(name).toBeTruthy();
  await type(name()!, 'Otto B.');
  let arrive = () => {};
  cloud.fail('user/change_settings', { late: new Promise<void>((resolve) => (arrive = resolve)) });
  await press('nav.back');
  await press('unsaved.save');
  // Until it is saved, nothing more can be typed or saved, and going back again asks nothing.
  expect(name()!.closest('[inert]')).toBeTruthy();
  await press('editor.save');
  await press('nav.back');
  expect(navigator.entries).toHaveLength(0);
  arrive();
  const change = () => cloud.calls.find(({ path }) => path.endsWith('user/change_settings'));
  await expect.poll(() => change()?.params).toMatchObject({ name: 'Otto B.' });
});

test('an administrator who signs out from a user’s profile finds their own address in the sign-in form', async () => {
  const { app, navigator } = await openHome({ email: 'ada@home.test', password: 'warm-house-3' });
  await app.admin.useUserToken(101, 'otto@home.test');
  await step(() => void navigator.push(ProfilePage, {}));
  const email = () => document.querySelector<HTMLInputElement>('[data-testid="profile.email"]')?.value;
  await expect.poll(email).toBe('otto@home.test');
  await press('profile.exit');
  await press('Sign out');
  await expect.poll(() => app.login.fields.email).toBe('ada@home.test');
});
