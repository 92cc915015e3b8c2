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
const setup = registerPlugin<WifiSetupPlugin>('WifiSetup');
const connection = registerPlugin<CapacitorWifiConnectPlugin>('CapacitorWifiConnect');
const networks = registerPlugin<NetworkPlugin>('Network');
const geolocation = registerPlugin<GeolocationPlugin>('Geolocation');
const nativeSettings = registerPlugin<NativeSettingsPlugin>('NativeSettings');
const sockets = registerPlugin<TcpSocketPlugin>('TcpSocket');

const locationIsOff = 'OS-PLUG-GLOC-0007';
const httpPort = 80;
const connectionLimit = 8000;
const readSeconds = 20;

export function phoneWifi(host: string): PhoneWifi {
  return {
    location,
    async network() {
      const { connected, connectionType } = await networks.getStatus();
      const right = await location();
      // Without the permission, reading the name would make the phone ask the user for it.
      const name = right === 'granted' ? await connection.getDeviceSSID().catch(() => undefined) : undefined;
      const station = await setup.station().catch(() => undefined);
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
      const wanted = {
        wifi: { optionAndroid: 'wifi', optionIOS: 'wifi' },
        location: { optionAndroid: 'location', optionIOS: 'locationServices' },
        app: { optionAndroid: 'application_details', optionIOS: 'app' },
      }[page];
      // Some phones don't let an app open some of these pages.
      void open(wanted).catch(() => open({ optionAndroid: 'settings', optionIOS: 'app' }));
    },
    useWifiOnly: async (isOn) => (await setup.useWifiOnly({ isOn }).catch(() => undefined))?.isDone === true,
    broadcast(credentials, protocol, on) {
      let isOver = false;
      const begun = setup.broadcast({ ...credentials, protocol }, (answer, error) => {
        if (isOver) return;
        if (answer) on.answer(answer.ip);
        else on.failure(error);
      });
      begun.catch((error: unknown) => isOver || on.failure(error));
      return () => {
        isOver = true;
        begun.then((id) => setup.stopBroadcast({ id })).catch(() => {});
      };
    },
    post: (path, body) => withSocket(host, (client) => postRaw(socketOf(client), host, path, body)),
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
    if ((error as { code?: string }).code === locationIsOff) return 'off';
    throw error;
  }
}

async function withSocket<T>(host: string, work: (client: number) => Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const opened = sockets.connect({ ipAddress: host, port: httpPort });
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('No connection to the controller')), connectionLimit);
  });
  try {
    const { client } = await Promise.race([opened, late]);
    clearTimeout(timer);
    return await work(client);
  } finally {
    // Also a socket that opens after the time limit.
    opened.then(({ client }) => sockets.disconnect({ client })).catch(() => {});
  }
}

const encoding = 'base64' as never;

const socketOf = (client: number) => ({
  send: (bytes: Uint8Array) => sockets.send({ client, encoding, data: btoa(String.fromCharCode(...bytes)) }),
  async read() {
    const { result } = await sockets.read({ client, expectLen: 4096, timeout: readSeconds, encoding });
    return Uint8Array.from(atob(result ?? ''), (letter) => letter.charCodeAt(0));
  },
});
