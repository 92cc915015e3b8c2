/*
 * Checks that opening an EnteredNetwork suggests the phone's current network as the name, but
 * leaves it empty when that network belongs to a controller.
 */
import { expect, test } from 'vitest';
import type { PhoneWifi } from '../../../platform/wifi';
import { EnteredNetwork } from './enteredNetwork';

test.each([
  ['Home', 'Home'],
  ['qelvoControl_v4.0_AB', ''],
])('in the network "%s", the phone suggests "%s" for the controller', async (ssid, suggestion) => {
  const entered = new EnteredNetwork({
    location: async () => 'granted',
    network: async () => ({ ssid }),
  } as object as PhoneWifi);
  await entered.open();
  expect(entered.ssid).toBe(suggestion);
});
