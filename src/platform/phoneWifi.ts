import { registerPlugin } from '@capacitor/core';
import type { GeolocationPlugin } from '@capacitor/geolocation';
import type { NetworkPlugin } from '@capacitor/network';
import type { CapacitorWifiConnectPlugin } from '@falconeta/capacitor-wifi-connect';
import type { NativeSettingsPlugin } from 'capacitor-native-settings';
import type { TcpSocketPlugin } from 'capacitor-tcp-socket';
import { joinedNetwork } from './joinedNetwork';
import { postRaw } from './rawHttp';
import type { BroadcastProtocol, LocationRight, PhoneWifi, WifiCredentials } from './wifi';

/** The app's own plug-in. Without it, there is no broadcast, and the frequency band is unknown. */
interface WifiSetupPlugin {
  station(): Promise<{ isOff?: boolean; bssid?: string; megahertz?: number }>;
  useWifiOnly(options: { isOn: boolean }): Promise<{ isDone: boolean }>;
  /** Calls `onAnswer` for each controller that has received the credentials. */
  broadcast(
    options: WifiCredentials & { protocol: BroadcastProtocol },
    onAnswer: (answer: { ip?: string } | null, error?: unknown) => void,
  ): Promise<string>;
  stopBroadcast(options: { id: string }): Promise<void>;
}

// The packages' own entries would bundle their code for browsers.
const wifiSetup = registerPlugin<WifiSetupPlugin>('WifiSetup');
const wifiConnect = registerPlugin<CapacitorWifiConnectPlugin>('CapacitorWifiConnect');
const networkStatus = registerPlugin<NetworkPlugin>('Network');
const geolocation = registerPlugin<GeolocationPlugin>('Geolocation');
const nativeSettings = registerPlugin<NativeSettingsPlugin>('NativeSettings');
const sockets = registerPlugin<TcpSocketPlugin>('TcpSocket');

const locationOffCode = 'OS-PLUG-GLOC-0007';
const httpPort = 80;
const connectionTimeout = 8000;
const readTimeoutSeconds = 20;
const readSize = 4096;

export function phoneWifi(host: string): PhoneWifi {
  return {
    location,
    async network() {
      const { connected, connectionType } = await networkStatus.getStatus();
      const right = await location();
      // Without the permission, reading the name would make the phone ask the user for it.
      const name = right === 'granted' ? await wifiConnect.getDeviceSSID().catch(() => undefined) : undefined;
      const station = await wifiSetup.station().catch(() => undefined);
      if (station?.isOff) return 'off';
      const network = joinedNetwork(name?.value, station?.bssid, station?.megahertz);
      // On an access point without internet, a phone may report that it is offline, or on the mobile network.
      return network === 'hidden' && !(connected && connectionType === 'wifi') ? 'none' : network;
    },
    openSettings(page) {
      const open = async (options: object) => {
        const { status } = await nativeSettings.open(options as Parameters<NativeSettingsPlugin['open']>[0]);
        if (!status) throw new Error('The phone keeps its settings closed');
      };
      const settingsPage = {
        wifi: { optionAndroid: 'wifi', optionIOS: 'wifi' },
        location: { optionAndroid: 'location', optionIOS: 'locationServices' },
        app: { optionAndroid: 'application_details', optionIOS: 'app' },
      }[page];
      // Some phones don't let an app open some of these pages.
      void open(settingsPage).catch(() => open({ optionAndroid: 'settings', optionIOS: 'app' }));
    },
    useWifiOnly: async (isOn) => (await wifiSetup.useWifiOnly({ isOn }).catch(() => undefined))?.isDone === true,
    broadcast(credentials, protocol, listener) {
      let isStopped = false;
      const broadcastStart = wifiSetup.broadcast({ ...credentials, protocol }, (answer, error) => {
        if (isStopped) return;
        if (answer) listener.answer(answer.ip);
        else listener.failure(error);
      });
      broadcastStart.catch((error: unknown) => isStopped || listener.failure(error));
      return () => {
        isStopped = true;
        broadcastStart.then((id) => wifiSetup.stopBroadcast({ id })).catch(() => {});
      };
    },
    post: (path, body) => withSocket(host, (socketId) => postRaw(socketOf(socketId), host, path, body)),
  };
}

async function location(ask?: boolean): Promise<LocationRight> {
  try {
    const { location: state } = ask
      ? await geolocation.requestPermissions({ permissions: ['location'] })
      : await geolocation.checkPermissions();
    if (state === 'granted') return 'granted';
    return state === 'denied' ? 'blocked' : 'denied';
  } catch (error) {
    if ((error as { code?: string }).code === locationOffCode) return 'off';
    throw error;
  }
}

async function withSocket<T>(host: string, exchange: (socketId: number) => Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const opening = sockets.connect({ ipAddress: host, port: httpPort });
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('No connection to the controller')), connectionTimeout);
  });
  try {
    const { client: socketId } = await Promise.race([opening, timeout]);
    clearTimeout(timer);
    return await exchange(socketId);
  } finally {
    // Also a socket that opens after the time limit.
    opening.then(({ client: socketId }) => sockets.disconnect({ client: socketId })).catch(() => {});
  }
}

const encoding = 'base64' as never;

const socketOf = (socketId: number) => ({
  send: (bytes: Uint8Array) => sockets.send({ client: socketId, encoding, data: btoa(String.fromCharCode(...bytes)) }),
  async read() {
    const { result } = await sockets.read({
      client: socketId,
      expectLen: readSize,
      timeout: readTimeoutSeconds,
      encoding,
    });
    return Uint8Array.from(atob(result ?? ''), (letter) => letter.charCodeAt(0));
  },
});
