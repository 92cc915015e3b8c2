/*
 * Checks what can be derived from a controller's serial number: the name and password of its own
 * network, and whether it hears broadcasts. Each row feeds one controller to all three helpers.
 */
import { expect, test } from 'vitest';
import { setTexts } from '../../../core/texts/translate';
import { networkHelp, passwordHelp, receivesBroadcasts } from './controller';

// The bare placeholders let the derived values through unchanged, so the rows compare them
// directly.
setTexts('en', {
  'wifiGuide.network': '{}',
  'wifiGuide.password': '{}',
  'wifiGuide.serialStart': 'XX',
  'wifiGuide.serialPassword': '{}XXXX',
});

// The length decides first: 12 characters are a serial number, 15 are an IMEI, and 13 give empty
// lines. The IMEI ending in 2357 puts 57 into the name and 2357 into the password.
test.each([
  ['AB1234567QC4', false, 'qelvoControl_v4.0_AB', '4071AB12', true],
  ['AB1234567QC3', false, 'qelvoControl_v3.3_AB', '4071AB12', true],
  ['123456789012357', false, 'QelvoControl_v3.2_57', '40712357', false],
  ['123456789QC4', true, 'qelvoControl_v4.0_XX', '4071XXXX', true],
  ['1234567890123', false, '', '', false],
  [undefined, false, '', '', false],
])('the own network of %s (sample: %s)', (serial, isSample, network, password, hears) => {
  const controller = { serial, isSample, line: '' as const };
  expect([networkHelp(controller), passwordHelp(controller), receivesBroadcasts(controller)]).toEqual([
    network,
    password,
    hears,
  ]);
});
