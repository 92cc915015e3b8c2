/** What a controller needs to join a network; an open one has no password. */
export interface WifiCredentials {
  ssid: string;
  bssid?: string;
  password: string;
}

/** Whether the app may know where the phone is, and so the name of its network. */
export type LocationRight = 'granted' | 'notRequired' | 'denied' | 'blocked' | 'off';

export interface JoinedNetwork {
  ssid: string;
  bssid?: string;
  megahertz?: number;
}

/** Wi-Fi is off, or on without a network, or the phone keeps the network's name to itself. */
export type PhoneNetwork = 'off' | 'none' | 'hidden' | JoinedNetwork;

/** The two ways in which controllers hear of a network through the air. */
export type BroadcastProtocol = 'v1' | 'v2';

export interface BroadcastListener {
  answer(ip?: string): void;
  failure(error: unknown): void;
}

/** The phone's own Wi-Fi, as the set-up of a controller needs it. */
export interface PhoneWifi {
  /** `ask` has the phone ask the user for the right first. */
  location(ask?: boolean): Promise<LocationRight>;
  network(): Promise<PhoneNetwork>;
  openSettings(page: 'wifi' | 'location' | 'app'): void;
  /** Keeps the app's requests off the mobile network; false when the phone can't. */
  useWifiOnly(isOn: boolean): Promise<boolean>;
  /** Tells controllers that listen how to join a network. The result ends it, and nothing is told after that. */
  broadcast(credentials: WifiCredentials, protocol: BroadcastProtocol, on: BroadcastListener): () => void;
  /** Asks the controller whose access point the phone has joined; undefined when the answer has no readable body. */
  post(path: string, body: Uint8Array): Promise<Uint8Array | undefined>;
}

/** The phone's Wi-Fi, loaded when it is first asked something. */
export function wifiWhenUsed(load: () => Promise<PhoneWifi>): PhoneWifi {
  return {
    location: async (ask) => (await load()).location(ask),
    network: async () => (await load()).network(),
    openSettings: (page) => void load().then((wifi) => wifi.openSettings(page)),
    useWifiOnly: async (isOn) => (await load()).useWifiOnly(isOn),
    broadcast(credentials, protocol, on) {
      let isOver = false;
      let stop = () => {};
      load().then(
        (wifi) => {
          if (!isOver) stop = wifi.broadcast(credentials, protocol, on);
        },
        (error: unknown) => isOver || on.failure(error),
      );
      return () => {
        isOver = true;
        stop();
      };
    },
    post: async (path, body) => (await load()).post(path, body),
  };
}
