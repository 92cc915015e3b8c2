import type { Command } from './furniture';

/** The passwords of the networks around every controller; an open network has none. */
export const wifiPasswords: Readonly<Record<string, string>> = {
  Home: 'warm-house-1',
  'Guest house': 'cold-guest-2',
  Garden: '',
};

export const networksSeen = Object.keys(wifiPasswords).map((ssid, at) => ({ ssid, bars: 4 - at }));

/** The commands by which a controller looks for networks, and joins one. */
export const wifiCommands: Readonly<Record<number, Command>> = {
  12: () => ({ code: 0, payload: { list: networksSeen } }),
  31: (_, __, { ssid, password }) => {
    const known = wifiPasswords[String(ssid)];
    return { code: known === undefined ? 1 : known === password ? 0 : 2 };
  },
};
