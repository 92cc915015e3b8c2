import type { PhoneNetwork } from './wifi';

/** What a phone says of its network, without the placeholders that it gives in place of what it hides. */
export function joinedNetwork(
  ssid: string | undefined,
  bssid: string | undefined,
  megahertz: number | undefined,
): PhoneNetwork {
  const name = ssid?.trim();
  if (!name || name === '<unknown ssid>') return 'hidden';
  const station = stationOf(bssid);
  return { ssid: name, ...(station && { bssid: station }), ...(megahertz && { megahertz }) };
}

const nobody = ['02:00:00:00:00:00', '00:00:00:00:00:00'];

/** In the form "aa:0b:cc:0d:0e:ff". */
function stationOf(bssid = ''): string | undefined {
  const parts = bssid.trim().split(':');
  if (parts.length !== 6 || !parts.every((part) => /^[0-9a-f]{1,2}$/i.test(part))) return undefined;
  const station = parts.map((part) => part.padStart(2, '0').toLowerCase()).join(':');
  return nobody.includes(station) ? undefined : station;
}
