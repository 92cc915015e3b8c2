/*
 * Plays through the fallback from broadcasting to the manual set-up, with a phone that hides its
 * network's name and can't reach a controller. It covers going back from the manual page and the
 * message after a failed transfer.
 */
import { act } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { App } from '../../../core/app';
import { Notices } from '../../../core/notices';
import { setTexts } from '../../../core/texts/translate';
import type { PhoneWifi } from '../../../platform/wifi';
import { drawNavigator, press, step, texts } from '../../../ui/navigation/testStage';
import BroadcastPage from './BroadcastPage';

test('the manual set-up is still offered after going back, and asks the user to join the controller’s network', async () => {
  // These texts make the derived name and password visible. For a sample serial number without a
  // model line, networkHelp puts "…" in place of the version, unless the number ends with QC4.
  setTexts('en', { 'wifiGuide.network': '{}', 'wifiGuide.serialStart': 'XX', 'wifiGuide.serialPassword': '{}XXXX' });
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  vi.useFakeTimers();
  // Registered at once, so that the real timers return even if the test fails.
  onTestFinished(() => void vi.useRealTimers());
  const broadcast = vi.fn(() => () => {});
  const wifi = {
    broadcast,
    location: async () => 'granted',
    network: async () => 'hidden',
    useWifiOnly: async () => true,
    // Each attempt to send the network to the controller fails.
    post: () => Promise.reject(new Error('No connection')),
  } as Partial<PhoneWifi> as PhoneWifi;
  const notices = new Notices();
  const app = { notices, platform: { wifi, lifecycle: { isActive: true } } } as App;
  const navigator = await drawNavigator(app);
  const wait = (seconds: number) => act(async () => void (await vi.advanceTimersByTimeAsync(seconds * 1000)));
  const credentials = { ssid: 'Home', password: 'warm-house' };
  await step(() => void navigator.push(BroadcastPage, { credentials, controller: { line: '' } }));
  await wait(26);
  // Taken before leaving the page, to show that coming back doesn't start another broadcast.
  const count = broadcast.mock.calls.length;
  await press('wifi.manual');
  await step(() => navigator.back());
  await wait(1);
  expect(broadcast).toHaveBeenCalledTimes(count);

  await press('wifi.manual');
  // The controller's serial number is unknown, so the page explains how to derive the name and the password from it.
  expect(texts('li p').slice(2, 4)).toEqual(['qelvoControl_v…_XX', '4071XXXX']);
  await press('wifi.continue');
  // Longer than the 500 ms that AccessPointRun waits before it sends.
  await wait(1);
  expect(texts('strong')).toEqual(['wifiGuide.notJoined']);
  // The failure is shown on the page itself, not as a notice.
  expect(notices.current).toBeUndefined();
});
