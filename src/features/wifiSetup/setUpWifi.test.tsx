/*
 * Drives the whole set-up through its buttons, with a fake phone and fake timers. The helper opens
 * the first step and returns records of the broadcasts along with functions to move time and enter
 * a password. The tests cover the order of broadcasts, going back with changed input, and the
 * conditions for leaving the first step.
 */
import { act } from 'react';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import type { App } from '../../core/app';
import { setTexts } from '../../core/texts/translate';
import type { BroadcastListener, LocationRight, PhoneNetwork, PhoneWifi } from '../../platform/wifi';
import { drawNavigator, press, step, texts, type } from '../../ui/navigation/testStage';
import { setUpWifi } from './setUpWifi';

beforeAll(() => {
  setTexts('en', {});
  // Silences the log lines about missing texts.
  vi.spyOn(console, 'debug').mockImplementation(() => {});
});

const home = { ssid: 'Home', bssid: '2c:4d:54:9a:1e:70', megahertz: 2437 };

/** Opens the set-up on a phone that records its broadcasts. The test answers them. */
async function begin(network: PhoneNetwork = home, location: LocationRight = 'granted') {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const sent: string[] = [];
  const stations: (string | undefined)[] = [];
  const running = new Set<BroadcastListener>();
  // The network sits in an object that is read at each call, so a test can move the phone
  // elsewhere during the set-up.
  const phone = { network };
  const wifi = {
    location: async () => location,
    network: async () => phone.network,
    useWifiOnly: async () => false,
    broadcast({ password, bssid }, protocol, on) {
      sent.push(`${protocol} ${password}`);
      stations.push(bssid);
      running.add(on);
      // Stopping a broadcast removes its listener, so the size of the set tells how many are still
      // active.
      return () => running.delete(on);
    },
  } as Partial<PhoneWifi> as PhoneWifi;
  const app = { platform: { wifi, lifecycle: { isActive: true } } } as App;
  const navigator = await drawNavigator(app);
  let result: Promise<boolean>;
  await step(() => (result = setUpWifi(navigator, app)));
  const wait = (seconds: number) => act(async () => void (await vi.advanceTimersByTimeAsync(seconds * 1000)));
  // Lets the first reading of the phone's network arrive before a test looks at the page.
  await wait(0);
  const send = async (password: string) => {
    await type(document.querySelector('input')!, password);
    // The first press leaves the password step and the second confirms the instruction to hold the
    // button, after which the broadcast starts.
    await press('wifi.continue');
    await press('wifi.continue');
  };
  // The promise is returned inside an object, because returning it directly would make the caller
  // wait for the end of the set-up.
  return { phone, sent, stations, running, wait, send, result: result! };
}
const canContinue = () => !document.querySelector<HTMLButtonElement>('[data-testid="wifi.continue"]')!.disabled;

test('both protocols are tried in turn, always with the current password, and nothing outlives the page', async () => {
  const { sent, running, wait, send, result } = await begin();
  await press('wifi.continue');
  await send('first-try');
  // Long enough for a third broadcast, which shows that the protocols alternate. Only one is
  // active at a time.
  await wait(31);
  expect(sent).toEqual(['v1 first-try', 'v2 first-try', 'v1 first-try']);
  expect(running.size).toBe(1);
  // Leaves the sending step, which must stop its broadcast. The next press returns to the
  // password.
  await press('decision.back');
  expect(running.size).toBe(0);
  await press('decision.back');
  await send('second-try');
  // The new password starts again with v1, although v2 would have been next in the earlier
  // sequence.
  expect(sent.slice(3)).toEqual(['v1 second-try']);
  // By now the step has given up, so nothing is active and the user gets the choices for what to
  // do next.
  await wait(60);
  expect([running.size, texts('button').slice(-3)]).toEqual([
    0,
    ['Try again', 'Wi-Fi setup heard beeps', 'Setup manually'],
  ]);
  await press('Try again');
  await step(() => running.forEach((on) => on.answer('192.168.1.57')));
  expect(texts('p').at(-1)).toBe('IP: 192.168.1.57 · EspTouch v1');
  await press('wifi.done');
  expect([await result, running.size]).toEqual([true, 0]);
});

test('a user who goes back to join another access point of the same network sends that one', async () => {
  const { phone, stations, wait, send } = await begin();
  await press('wifi.continue');
  await send('first-try');
  // Goes back from sending over the instruction and the password to the check of the phone.
  for (let steps = 3; steps > 0; steps--) await press('decision.back');
  phone.network = { ...home, bssid: '2c:4d:54:9a:1e:71' };
  // PhoneWatch polls every 2000 ms by default, so the new access point is noticed within this
  // time.
  await wait(2);
  await press('wifi.continue');
  // The password isn't typed again, since its step has kept it.
  await press('wifi.continue');
  await press('wifi.continue');
  expect(stations).toEqual([home.bssid, '2c:4d:54:9a:1e:71']);
});

// The name of 17 Cyrillic letters takes 34 bytes, more than the 32 that a network name may have.
// The frequency 5180 lies in the 5 GHz band.
test.each<[string, PhoneNetwork, boolean, LocationRight?]>([
  ['the phone is offline', 'none', false],
  ['the name is hidden', 'hidden', false],
  ['the network is a controller’s own', { ssid: 'QelvoControl_abc', megahertz: 2437 }, false],
  ['controllers can’t store the name', { ssid: 'Д'.repeat(17), megahertz: 2437 }, false],
  ['controllers can’t hear the band', { ssid: 'Home_5G', megahertz: 5180 }, false],
  ['all is well', home, true],
  ['the phone needs no right to the location', home, true, 'notRequired'],
  ['the user refuses that right', home, false, 'denied'],
])('whether the set-up goes on when %s', async (_, network, goesOn, location) => {
  await begin(network, location);
  expect(canContinue()).toBe(goesOn);
});

test('a band that the phone doesn’t report has to be confirmed by the user, for each network', async () => {
  // Without a frequency the band is unknown, which keeps the button disabled until the user
  // confirms.
  const { phone, wait } = await begin({ ssid: 'Attic' });
  expect(canContinue()).toBe(false);
  await press('wifi.band');
  expect(canContinue()).toBe(true);
  phone.network = { ssid: 'Cellar' };
  await wait(2);
  expect(canContinue()).toBe(false);
});
