import { expect, test, vi } from 'vitest';
import { phonePushes } from './phonePushes';

const iphone = vi.hoisted(() => ({ isRegistered: false }));
vi.mock('./buildSettings', () => ({ buildSettings: { pushes: { oneSignalApp: 'home' } } }));
vi.mock('@capacitor/core', () => ({
  Capacitor: { getPlatform: () => 'ios' },
  registerPlugin: () => ({ delete: async () => {} }),
}));
vi.mock('@capacitor/local-notifications', () => ({}));
vi.mock('@capacitor/push-notifications', () => ({
  PushNotifications: {
    register: async () => void (iphone.isRegistered = true),
    unregister: async () => void (iphone.isRegistered = false),
  },
}));
vi.mock('@onesignal/capacitor-plugin', () => ({
  default: {
    initialize: async () => void (iphone.isRegistered = true),
    login: async () => {},
    logout: async () => {},
    User: { pushSubscription: { addEventListener: () => {}, getIdAsync: async () => 'player-1' } },
  },
}));

test('an iPhone gets the old cabinet’s pushes also for an account that signs in after another', async () => {
  const { firebase, oneSignal } = phonePushes();
  await oneSignal.open('otto@home.test');
  await Promise.all([firebase.close(), oneSignal.close()]);
  expect(iphone.isRegistered).toBe(false);
  await oneSignal.open('ann@home.test');
  expect(iphone.isRegistered).toBe(true);
});
