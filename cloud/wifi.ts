import type { JsonMap } from '../src/core/json/json';

/** The networks around every controller; an open one has no password. */
const passwords: Readonly<Record<string, string>> = { Home: 'warm-house-1', 'Guest house': 'cold-guest-2', Garden: '' };

export const networksSeen = Object.keys(passwords).map((ssid, at) => ({ ssid, bars: 4 - at }));

const search = 12;
const join = 31;

/** What a controller answers when it is to look for networks, or to join one. */
export function answerOnWifi(
  command: number,
  { ssid, password }: JsonMap,
): { code: number; payload?: JsonMap } | undefined {
  if (command === search) return { code: 0, payload: { list: networksSeen } };
  if (command !== join) return undefined;
  const known = passwords[String(ssid)];
  return { code: known === undefined ? 1 : known === password ? 0 : 2 };
}
