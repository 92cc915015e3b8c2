/*
 * Watches the phone's location right and current network, and judges whether a controller could
 * join that network. A reading replaces both values in one action, and the computed getters derive
 * the joined network, the home network and the readiness from them. The caller has to call the
 * function returned by start, or the polling goes on.
 */
import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { logLine } from '../../core/log/logLine';
import { isNetworkName } from '../../core/model/wifiCredentials';
import type { Lifecycle } from '../../platform/lifecycle';
import type { JoinedNetwork, LocationRight, PhoneNetwork, PhoneWifi } from '../../platform/wifi';
import { isSystemNetwork } from './accessPoint';

/** Controllers only support "2.4". */
export type Band = '2.4' | '5' | '6' | undefined;

/**
 * A missing frequency counts as 0 and gives undefined, meaning that the band is unknown. For
 * example, 2437 gives "2.4", 5180 gives "5" and 5925 already gives "6".
 */
export function bandOf({ megahertz = 0 }: JoinedNetwork): Band {
  if (megahertz >= 2400 && megahertz < 2500) return '2.4';
  if (megahertz >= 4900 && megahertz < 5925) return '5';
  return megahertz >= 5925 && megahertz <= 7125 ? '6' : undefined;
}

/** The state of the phone's Wi-Fi, polled while a page shows it. */
export class PhoneWatch {
  location: LocationRight | undefined = undefined;
  network: PhoneNetwork | undefined = undefined;
  /** Whether the user has confirmed 2.4 GHz for a network whose band the phone doesn't report. */
  isBandConfirmed = false;
  /**
   * Keeps readings from overlapping when the phone takes longer to answer than the interval.
   */
  private isBusy = false;

  constructor(
    private readonly wifi: PhoneWifi,
    private readonly lifecycle: Lifecycle,
    private readonly interval = 2000,
  ) {
    makeAutoObservable<PhoneWatch, 'isBusy' | 'wifi' | 'lifecycle' | 'interval'>(this, {
      network: observableRef,
      isBusy: false,
      wifi: false,
      lifecycle: false,
      interval: false,
    });
  }

  /** Polls until the returned function is called. */
  start(): () => void {
    // Errors are caught inside the reading, so its promise can be ignored here.
    const poll = () => void this.poll();
    // At once, and when the user returns from the phone's settings.
    const stop = reaction(() => this.lifecycle.isActive, poll, { fireImmediately: true });
    const timer = setInterval(poll, this.interval);
    // This ends further polls, but a reading that is already under way still stores its result.
    return () => {
      stop();
      clearInterval(timer);
    };
  }

  async askForLocation(): Promise<void> {
    const location = await this.wifi.location(true);
    // Stored before polling, because the poll returns at once if another one is running.
    runInAction(() => (this.location = location));
    await this.poll();
  }

  confirmBand(isConfirmed: boolean): void {
    this.isBandConfirmed = isConfirmed;
  }

  get joinedNetwork(): JoinedNetwork | undefined {
    // The network can also be undefined or a word such as "none" or "hidden", and neither has a
    // name to work with.
    return typeof this.network === 'object' ? this.network : undefined;
  }

  /** The phone's network, unless it is a controller's own. */
  get homeNetwork(): JoinedNetwork | undefined {
    return this.joinedNetwork && !isSystemNetwork(this.joinedNetwork.ssid) ? this.joinedNetwork : undefined;
  }

  get isReady(): boolean {
    const { homeNetwork, location } = this;
    if (!homeNetwork || (location !== 'granted' && location !== 'notRequired')) return false;
    const band = bandOf(homeNetwork);
    // A reported band decides alone, so the user's confirmation can't override 5 GHz. The
    // confirmation counts only if the band is unknown.
    const isBandSupported = band ? band === '2.4' : this.isBandConfirmed;
    return isBandSupported && isNetworkName(homeNetwork.ssid);
  }

  private async poll(): Promise<void> {
    if (this.isBusy) return;
    this.isBusy = true;
    try {
      // Both answers are awaited before anything is stored. If either call fails, the previous
      // state stays as it was.
      const location = await this.wifi.location();
      const network = await this.wifi.network();
      runInAction(() => {
        // Has to be read before the network is replaced, as the getter follows it.
        const lastSsid = this.joinedNetwork?.ssid;
        this.location = location;
        this.network = network;
        // A confirmation holds for one network: moving from "Attic" straight to "Cellar" withdraws
        // it, while another reading of "Attic" keeps it.
        if (lastSsid !== undefined && this.joinedNetwork && this.joinedNetwork.ssid !== lastSsid)
          this.isBandConfirmed = false;
      });
    } catch (error) {
      logLine(`The phone doesn't tell of its Wi-Fi: ${error}`);
    } finally {
      // Also reached after an error, since otherwise no later poll would run.
      this.isBusy = false;
    }
  }
}
