import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { logLine } from '../../core/log/logLine';
import { fitsController } from '../../core/model/wifiCredentials';
import { withTimeout } from '../../core/turns';
import type { PhoneWifi, WifiCredentials } from '../../platform/wifi';
import { readFrame, type Register, registerIds, registerText, buildFrame } from './registers';

/** The controller doesn't answer, or has kept another network. */
export class AccessPointFailure extends Error {
  override readonly name = 'AccessPointFailure';
  constructor(readonly kind: 'noAnswer' | 'notApplied') {
    super(kind);
  }
}

const exchangeTimeout = 20_000;
const systemNetwork = 'qelvocontrol';
/** The request for all registers of a controller. */
const readRequest = [1, 2];

/** Whether a network is the access point of a controller. */
export const isSystemNetwork = (ssid: string) => ssid.toLowerCase().startsWith(systemNetwork);

/** The settings that a controller reports after it has received a network. */
export interface ReportedSettings {
  serial?: string;
  ssid?: string;
  password?: string;
}

/**
 * Sends a network to the controller whose access point the phone has joined, and reads back what it has stored. Rejects
 * with an `AccessPointFailure`; the signal aborts it.
 */
export async function sendNetwork(
  wifi: PhoneWifi,
  credentials: WifiCredentials,
  signal?: AbortSignal,
): Promise<ReportedSettings> {
  if (!fitsController(credentials)) throw new RangeError('Wi-Fi credentials violate firmware text limits');
  const isWifiOnly = await wifi.useWifiOnly(true).catch(() => false);
  try {
    await exchange(wifi, '/set', buildFrame(settingsOf(credentials)), signal);
    const registers = await exchange(wifi, '/get', Uint8Array.from(readRequest), signal);
    if (!registers) throw new AccessPointFailure('noAnswer');
    const ssid = registerText(registers, registerIds.ssid);
    // Texts from a controller are trimmed.
    if (ssid !== undefined && ssid !== credentials.ssid.trim()) throw new AccessPointFailure('notApplied');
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

async function exchange(
  wifi: PhoneWifi,
  path: string,
  body: Uint8Array,
  signal = new AbortController().signal,
): Promise<Register[] | undefined> {
  signal.throwIfAborted();
  const aborted = new Promise<never>((_, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason as Error), { once: true });
  });
  try {
    const answer = withTimeout(
      () => wifi.post(path, body),
      exchangeTimeout,
      () => new AccessPointFailure('noAnswer'),
    );
    const bytes = await Promise.race([answer, aborted]);
    return bytes && readFrame(bytes);
  } catch (error) {
    logLine(`Access point ${path}: ${error}`);
    throw new AccessPointFailure('noAnswer');
  }
}

/** Runs `sendNetwork` for a page, again if need be, and keeps the outcome. */
export class NetworkTransfer {
  result: ReportedSettings | undefined = undefined;
  failure: AccessPointFailure['kind'] | undefined = undefined;
  private currentRun: AbortController | undefined;

  constructor(
    private readonly wifi: PhoneWifi,
    private readonly credentials: WifiCredentials,
  ) {
    makeAutoObservable<NetworkTransfer, 'currentRun' | 'wifi' | 'credentials'>(this, {
      result: observableRef,
      currentRun: false,
      wifi: false,
      credentials: false,
    });
  }

  /** Aborts an earlier run. */
  async start(): Promise<void> {
    this.stop();
    const { signal } = (this.currentRun = new AbortController());
    this.result = undefined;
    try {
      const result = await sendNetwork(this.wifi, this.credentials, signal);
      if (!signal.aborted) runInAction(() => (this.result = result));
    } catch (error) {
      const kind = error instanceof AccessPointFailure ? error.kind : 'noAnswer';
      if (!signal.aborted) runInAction(() => (this.failure = kind));
    }
  }

  stop(): void {
    this.currentRun?.abort();
    this.failure = undefined;
  }
}
