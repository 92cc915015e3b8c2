/** Lets a controller join a network; an open network has an empty password. */
export interface WifiCredentials {
  ssid: string;
  bssid?: string;
  password: string;
}

/** Whether the app may read the phone's location, and with it the network's name. */
export type LocationRight = 'granted' | 'notRequired' | 'denied' | 'blocked' | 'off';

export interface JoinedNetwork {
  ssid: string;
  bssid?: string;
  megahertz?: number;
}

/** Wi-Fi is off, or on without a network, or the phone hides the network's name. */
export type PhoneNetwork = 'off' | 'none' | 'hidden' | JoinedNetwork;

/** The two protocols by which controllers receive a network's credentials over the air. */
export type BroadcastProtocol = 'v1' | 'v2';

export interface BroadcastListener {
  answer(ip?: string): void;
  failure(error: unknown): void;
}

/** The phone's Wi-Fi, as used to set up a controller. */
export interface PhoneWifi {
  /** With `ask`, the phone asks the user for permission first. */
  location(ask?: boolean): Promise<LocationRight>;
  network(): Promise<PhoneNetwork>;
  openSettings(page: 'wifi' | 'location' | 'app'): void;
  /** Keeps the app's requests off the mobile network; false when the phone can't. */
  useWifiOnly(isOn: boolean): Promise<boolean>;
  /** Broadcasts credentials to listening controllers. The returned function stops it, and all calls of `listener`. */
  broadcast(credentials: WifiCredentials, protocol: BroadcastProtocol, listener: BroadcastListener): () => void;
  /** Posts to the controller whose access point the phone has joined; undefined if the response is unreadable. */
  post(path: string, body: Uint8Array): Promise<Uint8Array | undefined>;
}

/** Lazy-loads the phone's Wi-Fi on its first use. */
export function wifiWhenUsed(load: () => Promise<PhoneWifi>): PhoneWifi {
  return {
    location: async (ask) => (await load()).location(ask),
    network: async () => (await load()).network(),
    openSettings: (page) => void load().then((wifi) => wifi.openSettings(page)),
    useWifiOnly: async (isOn) => (await load()).useWifiOnly(isOn),
    broadcast(credentials, protocol, listener) {
      let isStopped = false;
      let stop = () => {};
      load().then(
        (wifi) => {
          if (!isStopped) stop = wifi.broadcast(credentials, protocol, listener);
        },
        (error: unknown) => isStopped || listener.failure(error),
      );
      return () => {
        isStopped = true;
        stop();
      };
    },
    post: async (path, body) => (await load()).post(path, body),
  };
}
