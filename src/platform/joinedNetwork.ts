import type { PhoneNetwork } from './wifi';

/** The network that the phone reports, without the placeholders that stand for hidden values. */
export function joinedNetwork(
  ssid: string | undefined,
  bssid: string | undefined,
  megahertz: number | undefined,
): PhoneNetwork {
  const name = ssid?.trim();
  if (!name || name === '<unknown ssid>') return 'hidden';
  return { ssid: name, bssid: parseBssid(bssid), megahertz: megahertz || undefined };
}

const placeholderBssids = ['02:00:00:00:00:00', '00:00:00:00:00:00'];

/** Gives a BSSID the form "aa:0b:cc:0d:0e:ff"; undefined for a placeholder or an invalid text. */
function parseBssid(bssid = ''): string | undefined {
  const parts = bssid.trim().split(':');
  if (parts.length !== 6 || !parts.every((part) => /^[0-9a-f]{1,2}$/i.test(part))) return undefined;
  const fullBssid = parts.map((part) => part.padStart(2, '0').toLowerCase()).join(':');
  return placeholderBssids.includes(fullBssid) ? undefined : fullBssid;
}
