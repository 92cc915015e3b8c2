import { makeAutoObservable, observableRef } from 'mobx';
import { FormatFailure, TimeoutFailure } from '../../core/api/errors';
import type { NewCabinetClient } from '../../core/api/newCabinet';
import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { parseCloudJson } from '../../core/json/order';
import { readJsonPath } from '../../core/json/read';
import { resultLimit } from '../../core/objects/settingRules';
import type { SystemCommands } from '../../core/objects/systemCommand';
import type { StreamEvent } from '../../core/realtime/eventParser';
import type { EventStream, Streams } from '../../core/realtime/eventStream';
import { inTime } from '../../core/turns';

/** A network that a controller sees, with 0 to 4 bars. */
export interface Network {
  ssid: string;
  bars: number;
}

export type JoinResult = 'connected' | 'wrongPassword' | 'failed' | 'noResult';

export interface WifiServices {
  streams: Streams;
  systemCommands: SystemCommands;
  newCabinet: Pick<NewCabinetClient, 'version'>;
}

const scan = 12;
const join = 31;

/** Has a controller look for Wi-Fi networks and join one of them. */
export class WifiLink {
  networks: readonly Network[] = [];
  isScanning = true;
  failure: unknown = undefined;
  isJoining = false;
  /** The network that is or was joined. */
  ssid = '';
  result: JoinResult | undefined = undefined;
  refusal: unknown = undefined;
  private isClosed = false;
  /** On a v3 server: the controller's answers come on it, and a command names it. */
  private stream: EventStream | undefined;
  private takeAnswer: ((code: Json | undefined) => void) | undefined;

  constructor(
    private readonly systemId: number,
    private readonly services: WifiServices,
  ) {
    makeAutoObservable<WifiLink, 'systemId' | 'services' | 'isClosed' | 'stream' | 'takeAnswer'>(this, {
      networks: observableRef,
      failure: observableRef,
      refusal: observableRef,
      systemId: false,
      services: false,
      isClosed: false,
      stream: false,
      takeAnswer: false,
    });
  }

  private get isV4(): boolean {
    return this.services.newCabinet.version === 'v4';
  }

  /** The controller's answer would arrive. */
  get canJoin(): boolean {
    return this.isV4 || this.stream?.hash !== undefined;
  }

  open(): void {
    if (this.isV4) void this.scanOnce();
    else this.follow();
  }

  close(): void {
    this.isClosed = true;
    this.stream?.stop();
  }

  /** Never rejects; `result` or `refusal` tells how it went. */
  async join(ssid: string, password: string): Promise<void> {
    this.ssid = ssid;
    this.isJoining = true;
    this.result = this.refusal = undefined;
    const data = { ssid, password };
    try {
      this.end(resultOf(this.isV4 ? (await this.send(join, data)).code : await this.joinByStream(data)));
    } catch (failure) {
      if (failure instanceof TimeoutFailure || failure instanceof FormatFailure) this.end('noResult');
      else this.end(undefined, failure);
    }
  }

  private end(result: JoinResult | undefined, refusal?: unknown): void {
    this.isJoining = false;
    this.result = result;
    this.refusal = refusal;
  }

  private take(list: Json | undefined): void {
    this.isScanning = false;
    this.networks = (Array.isArray(list) ? list : []).flatMap((item) => {
      const ssid = readJsonPath(['ssid'], item, 'text');
      const bars = Math.trunc(readJsonPath(['bars'], item, 'number') ?? 0);
      return ssid ? { ssid, bars: Math.min(Math.max(bars, 0), 4) } : [];
    });
  }

  private fail(failure: unknown): void {
    this.isScanning = false;
    this.failure = failure;
  }

  private async scanOnce(): Promise<void> {
    try {
      const { code, payload } = await this.send(scan);
      if (this.isClosed) return;
      if (code !== 0) throw new Error(`Wi-Fi scan failed: ${code}`);
      this.take(isJsonMap(payload) ? payload.list : payload);
    } catch (failure) {
      this.fail(failure);
    }
  }

  private follow(): void {
    this.stream = this.services.streams.open(`sse/commands/${this.systemId}/scan_wifi`);
    this.stream.follow({ event: (event) => this.hear(event), failure: (failure) => this.fail(failure) });
  }

  private hear({ type, data }: StreamEvent): void {
    this.failure = undefined;
    if (type !== 'create' && type !== 'state') return;
    const body = parseCloudJson(data);
    if (type === 'state') this.takeAnswer?.(readJsonPath(['code'], body, 'number'));
    else if (isJsonMap(body) && Array.isArray(body.list)) this.take(body.list);
  }

  /** The controller can answer before the cloud has accepted the command. */
  private async joinByStream(data: JsonMap): Promise<Json | undefined> {
    const answer = new Promise<Json | undefined>((resolve) => (this.takeAnswer = resolve));
    await this.send(join, data, { channel_name: this.stream?.hash ?? null });
    const limit = resultLimit(join);
    return inTime(
      () => answer,
      limit,
      () => new TimeoutFailure(limit),
    );
  }

  private send(code: number, data?: JsonMap, context?: JsonMap): Promise<JsonMap> {
    return this.services.systemCommands.sendSystemCommand(this.systemId, code, data, context);
  }
}

const resultOf = (code: Json | undefined): JoinResult =>
  code === 0 ? 'connected' : code === 2 ? 'wrongPassword' : typeof code === 'number' ? 'failed' : 'noResult';
