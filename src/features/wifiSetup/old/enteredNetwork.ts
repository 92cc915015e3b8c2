/*
 * Holds the entered name and password, checks them, and turns them into credentials. Opening it
 * reads the phone's network up to twice, and each reading may fill in the name until the user
 * types one. The last network read is also remembered, so that its access point can be added to
 * the credentials.
 */
import { makeAutoObservable, runInAction } from 'mobx';
import { logLine } from '../../../core/log/logLine';
import { isNetworkName, isNetworkPassword } from '../../../core/model/wifiCredentials';
import type { PhoneWifi, WifiCredentials } from '../../../platform/wifi';
import { isSystemNetwork } from '../accessPoint';

/**
 * A network that the user types in. The name is pre-filled with that of the phone's network, unless the phone is still in
 * a controller's own network after an earlier attempt.
 */
export class EnteredNetwork {
  ssid = '';
  password = '';
  /**
   * Set by the first edit and never reset, so a late reading can't overwrite the user's text, even
   * if it was cleared.
   */
  private isNameTyped = false;
  private phoneNetwork: { ssid: string; bssid?: string } | undefined;

  constructor(private readonly wifi: PhoneWifi) {
    makeAutoObservable<EnteredNetwork, 'wifi' | 'isNameTyped' | 'phoneNetwork'>(this, {
      wifi: false,
      isNameTyped: false,
      phoneNetwork: false,
    });
  }

  async open(): Promise<void> {
    try {
      // The first reading can suggest a name before the user has answered the request for the
      // location. The second one picks up a name that became readable through that answer.
      await this.readPhoneNetwork();
      await this.wifi.location(true);
      await this.readPhoneNetwork();
    } catch (error) {
      logLine(`The phone doesn't tell its network: ${error}`);
    }
  }

  typeName(ssid: string): void {
    this.isNameTyped = true;
    this.ssid = ssid;
  }

  typePassword(password: string): void {
    this.password = password;
  }

  get isReady(): boolean {
    return isNetworkName(this.ssid) && isNetworkPassword(this.password);
  }

  get credentials(): WifiCredentials {
    const { ssid, password, phoneNetwork } = this;
    // The access point belongs to the phone's network only. If the phone is in "Home" and the user
    // types "Attic", the bssid is left out.
    return { ssid, password, ...(phoneNetwork?.ssid === ssid && phoneNetwork.bssid && { bssid: phoneNetwork.bssid }) };
  }

  private async readPhoneNetwork(): Promise<void> {
    const network = await this.wifi.network();
    if (typeof network !== 'object') return;
    runInAction(() => {
      this.phoneNetwork = network;
      if (!this.isNameTyped && !isSystemNetwork(network.ssid)) this.ssid = network.ssid;
    });
  }
}
