import { makeAutoObservable, runInAction } from 'mobx';
import { logLine } from '../../../core/log/logLine';
import { isNetworkName, isNetworkPassword } from '../../../core/model/wifiCredentials';
import type { PhoneWifi, WifiCredentials } from '../../../platform/wifi';

/** A network that the user types in. The name is pre-filled with that of the phone's network. */
export class EnteredNetwork {
  ssid = '';
  password = '';
  private isTyped = false;
  private phone: { ssid: string; bssid?: string } | undefined;

  constructor(private readonly wifi: PhoneWifi) {
    makeAutoObservable<EnteredNetwork, 'wifi' | 'isTyped' | 'phone'>(this, {
      wifi: false,
      isTyped: false,
      phone: false,
    });
  }

  async open(): Promise<void> {
    try {
      await this.read();
      await this.wifi.location(true);
      await this.read();
    } catch (error) {
      logLine(`The phone doesn't tell its network: ${error}`);
    }
  }

  type(ssid: string): void {
    this.isTyped = true;
    this.ssid = ssid;
  }

  typePassword(password: string): void {
    this.password = password;
  }

  get isReady(): boolean {
    return isNetworkName(this.ssid) && isNetworkPassword(this.password);
  }

  get credentials(): WifiCredentials {
    const { ssid, password, phone } = this;
    return { ssid, password, ...(phone?.ssid === ssid && phone.bssid && { bssid: phone.bssid }) };
  }

  private async read(): Promise<void> {
    const network = await this.wifi.network();
    if (typeof network !== 'object') return;
    runInAction(() => {
      this.phone = network;
      if (!this.isTyped) this.ssid = network.ssid;
    });
  }
}
