import type { JsonMap } from '../src/core/json/json';
import { readFrame, type Register, registerIds, registerTypes, writeFrame } from './accessPointFrames';
import page from './phone.html?raw';
import { Unreachable } from './troubles';
import { wifiPasswords } from './wifi';

/** Faults of the controller that a test can order. */
export interface AccessPointFaults {
  /** The network name that the controller always stores. */
  keeps?: string;
  breaksChecksum?: boolean;
  /** Whether the controller ignores broadcasts of the first protocol. */
  isV2Only?: boolean;
}

const ownNetwork = 'qelvoControl_v4.0_AB';
const serialNumber = 'AB1234567QC4';
/** The networks that the phone can join, by name. */
const networks: Readonly<Record<string, { bssid: string; megahertz: number }>> = {
  Home: { bssid: '2c:4d:54:9a:1e:70', megahertz: 2437 },
  Home_5G: { bssid: '2c:4d:54:9a:1e:74', megahertz: 5180 },
  [ownNetwork]: { bssid: 'a0:20:a6:5:c:ab', megahertz: 2462 },
};
const locations = ['granted', 'denied', 'off'];

const responseDelay = 3000;

/**
 * A controller that waits for its Wi-Fi settings, and the Wi-Fi of the phone that sends them. GET "/phone" returns the
 * phone's {location, network}, or a settings page; POST "/phone" changes them. POST "/set" and "/get" work while the
 * phone is in the controller's network, POST "/broadcast" while it is in another one of 2.4 GHz.
 */
export class AccessPoint {
  faults: AccessPointFaults = {};
  private joinedNetwork: string | null = 'Home';
  private location = 'granted';
  private storedSsid = '';
  private storedPassword = '';

  /** Returns a string if something is wrong with the request. */
  async handle(request: Request): Promise<Response | string> {
    const { pathname } = new URL(request.url);
    switch (`${request.method} ${pathname}`) {
      case 'GET /phone':
        return request.headers.get('accept')?.includes('text/html')
          ? new Response(page, { headers: { 'content-type': 'text/html; charset=utf-8' } })
          : Response.json({ location: this.location, network: this.networkInfo() });
      case 'GET /phone/settings':
        return this.phoneSettings();
      case 'POST /phone':
        return this.changePhone((await request.json()) as JsonMap);
      case 'POST /broadcast':
        return this.receiveBroadcast(request, (await request.json()) as JsonMap);
      case 'POST /set':
      case 'POST /get': {
        if (this.joinedNetwork !== ownNetwork) return neverRespond(request);
        const body = new Uint8Array(await request.arrayBuffer());
        if (request.headers.get('content-type') !== 'application/octet-stream') return 'The frame has another type';
        return pathname === '/set' ? this.storeNetwork(body) : this.readRegisters(body);
      }
      default:
        return 'No such request';
    }
  }

  /** Android and iOS reveal the network's name only with the location permission. */
  private networkInfo() {
    if (this.joinedNetwork === null) return null;
    const { bssid, megahertz } = networks[this.joinedNetwork]!;
    return this.location === 'granted'
      ? { ssid: this.joinedNetwork, bssid, megahertz }
      : { ssid: '<unknown ssid>', bssid: '02:00:00:00:00:00', megahertz };
  }

  private phoneSettings = () =>
    Response.json({ ssid: this.joinedNetwork, location: this.location, networks: Object.keys(networks) });

  private changePhone({ ssid = this.joinedNetwork, location = this.location, ...unknownSettings }: JsonMap) {
    const isKnown = ssid === null || (typeof ssid === 'string' && Object.hasOwn(networks, ssid));
    if (!isKnown || !locations.includes(String(location)) || Object.keys(unknownSettings).length)
      return 'The phone has no such network or setting';
    this.joinedNetwork = ssid;
    this.location = String(location);
    return this.phoneSettings();
  }

  /** Controllers hear only 2.4 GHz, and join a network only with the right password. */
  private async receiveBroadcast(request: Request, { protocol, ssid, password, ...unknownParams }: JsonMap) {
    const isValid =
      (protocol === 'v1' || protocol === 'v2') && typeof ssid === 'string' && typeof password === 'string';
    if (!isValid || Object.keys(unknownParams).length) return 'A broadcast has a protocol, an ssid and a password';
    const isHeard =
      this.joinedNetwork !== null &&
      this.joinedNetwork !== ownNetwork &&
      networks[this.joinedNetwork]!.megahertz < 3000;
    const isUnderstood = protocol === 'v2' || !this.faults.isV2Only;
    if (!isHeard || !isUnderstood || wifiPasswords[ssid] !== password) return neverRespond(request);
    await new Promise((resolve) => setTimeout(resolve, responseDelay));
    this.storedSsid = ssid;
    this.storedPassword = password;
    return Response.json({ ip: '192.168.1.57' });
  }

  private storeNetwork(body: Uint8Array) {
    const registers = readFrame(body);
    if (typeof registers === 'string') return registers;
    const [marker, ssid, password, ...extraRegisters] = registers;
    const isInOrder =
      marker?.id === registerIds.marker && ssid?.id === registerIds.ssid && password?.id === registerIds.password;
    if (!isInOrder || extraRegisters.length || registers.some(({ type }) => type !== registerTypes.text))
      return 'Other registers belong here';
    if (marker.data.length !== 1 || marker.data[0] !== 1) return 'The first register holds a 1';
    const name = new TextDecoder().decode(ssid.data);
    if (!name || ssid.data.length > 32 || password.data.length > 64)
      return 'The controller has no room for these texts';
    this.storedSsid = this.faults.keeps ?? name;
    this.storedPassword = new TextDecoder().decode(password.data);
    return this.sendFrame([]);
  }

  private readRegisters(body: Uint8Array) {
    if (body.join() !== '1,2') return 'Only the bytes 1 and 2 ask for the registers';
    const textAt = (id: number, value: string) => ({
      id,
      type: registerTypes.text,
      data: new TextEncoder().encode(value),
    });
    return this.sendFrame([
      { id: registerIds.firmware, type: registerTypes.uint24, data: new Uint8Array([4, 0, 12]) },
      textAt(registerIds.serial, serialNumber),
      textAt(registerIds.ssid, this.storedSsid),
      textAt(registerIds.password, this.storedPassword),
    ]);
  }

  private sendFrame(registers: Register[]) {
    const frame = writeFrame(registers);
    if (this.faults.breaksChecksum) frame.set(frame.slice(-2).toReversed(), frame.length - 2);
    const headers = { 'content-type': 'application/octet-stream', 'content-length': String(frame.length) };
    return new Response(frame, { headers });
  }
}

/** Never answers, like a controller that is out of reach, until the phone gives up. */
function neverRespond({ signal }: Request): Promise<never> {
  return new Promise((_, reject) => {
    const end = () => reject(new Unreachable('Nobody answers'));
    if (signal.aborted) end();
    signal.addEventListener('abort', end);
  });
}
