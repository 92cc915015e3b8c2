/*
 * Simulates the phone and the controller with requests to one server. The phone's state is fetched
 * anew on each call and not kept here, so a change at the server counts from the next call on.
 */
import { joinedNetwork } from './joinedNetwork';
import { maxResponseSize } from './rawHttp';
import type { PhoneWifi } from './wifi';

/**
 * In milliseconds, and for `post` only; a broadcast runs until it is answered, fails or is
 * stopped.
 */
const timeLimit = 20_000;

interface SimulatedPhone {
  location: 'granted' | 'denied' | 'off';
  network: { ssid: string; bssid: string; megahertz: number } | null;
}

/** A phone's Wi-Fi with a controller nearby, as the stand-in cloud simulates them. */
export function standInWifi(address: string): PhoneWifi {
  const fetchPhone = async () => (await fetch(`${address}/phone`)).json() as Promise<SimulatedPhone>;
  const send = (path: string, body: object, signal?: AbortSignal) =>
    fetch(address + path, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
      signal: signal ?? null,
    });
  return {
    async location(ask) {
      const { location } = await fetchPhone();
      // Asking changes only 'denied'; 'off' comes back as it is, since permission doesn't switch
      // location on.
      if (!ask || location !== 'denied') return location;
      await send('/phone', { location: 'granted' });
      return 'granted';
    },
    async network() {
      const { network } = await fetchPhone();
      return network ? joinedNetwork(network.ssid, network.bssid, network.megahertz) : 'none';
    },
    openSettings: () => void window.open(`${address}/phone`, '_blank'),
    useWifiOnly: async () => true,
    broadcast({ ssid, password }, protocol, listener) {
      const request = new AbortController();
      const { signal } = request;
      send('/broadcast', { protocol, ssid, password }, signal)
        .then(async (response) => {
          const { ip } = (await response.json()) as { ip?: string };
          // The caller may have stopped the broadcast while the reply was being read, and the
          // listener must hear nothing after that.
          if (signal.aborted) return;
          if (response.ok) listener.answer(ip);
          else listener.failure(new Error(`The broadcast was refused: ${response.status}`));
        })
        .catch((error: unknown) => signal.aborted || listener.failure(error));
      // Aborting makes the pending request fail; the `catch` above sees the aborted signal and
      // keeps that error from the listener.
      return () => request.abort();
    },
    async post(path, body) {
      const response = await fetch(address + path, {
        method: 'POST',
        headers: { 'content-type': 'application/octet-stream' },
        body: new Uint8Array(body),
        signal: AbortSignal.timeout(timeLimit),
      });
      const bytes = new Uint8Array(await response.arrayBuffer());
      // A body of exactly `maxResponseSize` bytes is still accepted. An error status or a longer
      // body gives undefined, whereas a timeout or lost connection rejects.
      return response.ok && bytes.length <= maxResponseSize ? bytes : undefined;
    },
  };
}
