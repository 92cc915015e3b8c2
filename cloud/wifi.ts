import { commandCodes, resultCodes } from './codes';
import type { Command } from './fixtures';

/** The passwords of the networks around every controller; an open network has none. */
export const wifiPasswords: Readonly<Record<string, string>> = {
  Home: 'warm-house-1',
  'Guest house': 'cold-guest-2',
  Garden: '',
};

export const visibleNetworks = Object.keys(wifiPasswords).map((ssid, at) => ({ ssid, bars: 4 - at }));

/** Result codes that only the command to join a network has. */
const unknownNetwork = 1;
const wrongPassword = 2;

/** The commands by which a controller looks for networks, and joins one. */
export const wifiCommands: Readonly<Record<number, Command>> = {
  [commandCodes.findNetworks]: () => ({ code: resultCodes.done, payload: { list: visibleNetworks } }),
  [commandCodes.joinNetwork]: (_, __, { ssid, password }) => {
    const correctPassword = wifiPasswords[String(ssid)];
    if (correctPassword === undefined) return { code: unknownNetwork };
    return { code: correctPassword === password ? resultCodes.done : wrongPassword };
  },
};
