import type { WifiCredentials } from '../../platform/wifi';

/** What a controller has room for, in bytes. */
export const longestNetworkName = 32;
export const longestNetworkPassword = 64;
export const shortestNetworkPassword = 8;

export const bytesOf = (text: string) => new TextEncoder().encode(text).length;

export const isNetworkName = (text: string) => text !== '' && bytesOf(text) <= longestNetworkName;

/** An open network has no password. */
export const isNetworkPassword = (text: string, { mayBeOpen = false } = {}) =>
  text === '' ? mayBeOpen : text.length >= shortestNetworkPassword && bytesOf(text) <= longestNetworkPassword;

/** The last guard before anything is sent; pages apply the same limits to what is typed. */
export function checkCredentials({ ssid, password }: WifiCredentials): void {
  if (!isNetworkName(ssid) || !isNetworkPassword(password, { mayBeOpen: true }))
    throw new RangeError('Wi-Fi credentials violate firmware text limits');
}
