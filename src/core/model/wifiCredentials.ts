import type { WifiCredentials } from '../../platform/wifi';

/** The limits of a controller's storage, in bytes. */
export const longestNetworkName = 32;
export const longestNetworkPassword = 64;
const shortestNetworkPassword = 8;

const bytesOf = (text: string) => new TextEncoder().encode(text).length;

export const isNetworkName = (text: string) => text !== '' && bytesOf(text) <= longestNetworkName;

/** The password of an open network is empty. */
export const isNetworkPassword = (text: string, { mayBeOpen = false } = {}) =>
  text === '' ? mayBeOpen : text.length >= shortestNetworkPassword && bytesOf(text) <= longestNetworkPassword;

/** Whether a controller can store a network's name and password. */
export const fitsController = ({ ssid, password }: WifiCredentials) =>
  isNetworkName(ssid) && isNetworkPassword(password, { mayBeOpen: true });
