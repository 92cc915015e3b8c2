import { inTime } from '../../core/turns';
import { logLine } from '../../core/log/logLine';
import { checkCredentials } from '../../core/model/wifiCredentials';
import type { PhoneWifi, WifiCredentials } from '../../platform/wifi';
import { readFrame, type Register, registerIds, registerText, writeFrame } from './registers';

/** The controller is silent, or has kept another network. */
export class AccessPointFailure extends Error {
  override readonly name = 'AccessPointFailure';
  constructor(readonly kind: 'noAnswer' | 'notApplied') {
    super(kind);
  }
}

const exchangeLimit = 20_000;
const systemNetwork = 'qelvocontrol';

/** Whether a network is a controller's own. */
export const isSystemNetwork = (ssid: string) => ssid.toLowerCase().startsWith(systemNetwork);

/** What a controller has told of itself after it was given a network. */
export interface HandedOver {
  serial?: string;
  ssid?: string;
  password?: string;
}

/**
 * Gives a network to the controller whose access point the phone has joined, and reads back what it has kept. Fails with
 * an `AccessPointFailure`.
 */
export async function handOver(wifi: PhoneWifi, credentials: WifiCredentials): Promise<HandedOver> {
  checkCredentials(credentials);
  const isWifiOnly = await wifi.useWifiOnly(true).catch(() => false);
  try {
    await exchange(wifi, '/set', writeFrame(settingsOf(credentials)));
    const registers = await exchange(wifi, '/get', Uint8Array.of(1, 2));
    if (!registers) throw new AccessPointFailure('noAnswer');
    const ssid = registerText(registers, registerIds.ssid);
    if (ssid !== undefined && ssid !== credentials.ssid) throw new AccessPointFailure('notApplied');
    return {
      ssid,
      serial: registerText(registers, registerIds.serial) ?? registerText(registers, registerIds.otherSerial),
      password: registerText(registers, registerIds.password),
    };
  } finally {
    if (isWifiOnly) await wifi.useWifiOnly(false).catch(() => false);
  }
}

function settingsOf({ ssid, password }: WifiCredentials): Register[] {
  const encoder = new TextEncoder();
  return [
    { id: registerIds.marker, data: Uint8Array.of(1) },
    { id: registerIds.ssid, data: encoder.encode(ssid) },
    { id: registerIds.password, data: encoder.encode(password) },
  ];
}

async function exchange(wifi: PhoneWifi, path: string, body: Uint8Array): Promise<Register[] | undefined> {
  try {
    const answer = await inTime(() => wifi.post(path, body), exchangeLimit, new AccessPointFailure('noAnswer'));
    return answer && readFrame(answer);
  } catch (error) {
    logLine(`Access point ${path}: ${error}`);
    throw new AccessPointFailure('noAnswer');
  }
}
