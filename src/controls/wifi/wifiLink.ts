import { makeAutoObservable, observableRef } from 'mobx';
import { FormatFailure, TimeoutFailure } from '../../core/api/errors';
import type { NewCabinetClient } from '../../core/api/newCabinet';
import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { parseCloudJson } from '../../core/json/order';
import { readJsonPath } from '../../core/json/read';
import { retryInForeground, NoAnswer } from '../../core/loading';
import { resultLimit } from '../../core/objects/settingRules';
import type { SystemCommands } from '../../core/objects/systemCommand';
import type { StreamEvent } from '../../core/realtime/eventParser';
import type { EventStream, Streams } from '../../core/realtime/eventStream';
import { Turns } from '../../core/turns';

/** A network in a controller's range, with 0 to 4 bars. */
export interface Network {
  ssid: string;
  bars: number;
}

export type JoinResult = 'connected' | 'wrongPassword' | 'failed' | 'noResult';

export interface WifiServices {
  streams: Streams;
  systemCommands: SystemCommands;
  newCabinet: Pick<NewCabinetClient, 'version' | 'foreground'>;
}

const scan = 12;
const join = 31;

/** Makes a controller search for Wi-Fi networks and join one. */
export class WifiLink {
  networks: readonly Network[] = [];
  isScanning = true;
  failure: unknown = undefined;
  isJoining = false;
  /** The network of the current or last attempt to join. */
  ssid = '';
  result: JoinResult | undefined = undefined;
  refusal: unknown = undefined;
  private readonly turns = new Turns();
  /** Only on a v3 server: brings the controller's answers, and a command names it. */
  private stream: EventStream | undefined;
  private takeAnswer: ((answer: JsonMap | undefined) => void) | undefined;

  constructor(
    private readonly systemId: number,
    private readonly services: WifiServices,
  ) {
    makeAutoObservable<WifiLink, 'systemId' | 'services' | 'turns' | 'stream' | 'takeAnswer'>(this, {
      networks: observableRef,
      failure: observableRef,
      refusal: observableRef,
      systemId: false,
      services: false,
      turns: false,
      stream: false,
      takeAnswer: false,
    });
  }

  private get isV4(): boolean {
    return this.services.newCabinet.version === 'v4';
  }

  /** Whether the controller's answer would arrive. */
  get canJoin(): boolean {
    return this.isV4 || this.stream?.hash !== undefined;
  }

  open(): void {
    if (this.isV4) void this.scanOnce();
    else this.follow();
  }

  close(): void {
    this.turns.stop();
    this.stream?.stop();
  }

  /** Never rejects: sets `result` or `refusal`, or neither if the answer was missed in the background. */
  async join(ssid: string, password: string): Promise<void> {
    this.ssid = ssid;
    this.isJoining = true;
    this.result = this.refusal = undefined;
    const data = { ssid, password };
    const { foreground } = this.services.newCabinet;
    try {
      const answer = this.isV4 ? this.send(join, data) : foreground.wait(this.joinByStream(data));
      this.end(resultOf((await answer).code));
    } catch (failure) {
      if (failure instanceof NoAnswer && failure.whenActive) this.end(undefined);
      else if (failure instanceof TimeoutFailure || failure instanceof FormatFailure) this.end('noResult');
      else this.end(undefined, failure);
    }
  }

  private end(result: JoinResult | undefined, refusal?: unknown): void {
    this.isJoining = false;
    this.result = result;
    this.refusal = refusal;
  }

  private setNetworks(list: Json | undefined): void {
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
    const turn = this.turns.next();
    try {
      const { code, payload } = await retryInForeground(() => this.send(scan), turn);
      if (turn.isOver) return;
      if (code !== 0) throw new Error(`Wi-Fi scan failed: ${code}`);
      this.setNetworks(isJsonMap(payload) ? payload.list : payload);
    } catch (failure) {
      this.fail(failure);
    }
  }

  private follow(): void {
    this.stream = this.services.streams.open(`sse/commands/${this.systemId}/scan_wifi`);
    this.stream.follow({ event: (event) => this.onEvent(event), failure: (failure) => this.fail(failure) });
  }

  private onEvent({ type, data }: StreamEvent): void {
    this.failure = undefined;
    // A new stream: the answer would have come on the previous one.
    if (type === 'subscription-hash') this.takeAnswer?.(undefined);
    if (type !== 'create' && type !== 'state') return;
    const body = parseCloudJson(data);
    if (type === 'state') this.takeAnswer?.({ code: readJsonPath(['code'], body, 'number') ?? null });
    else if (isJsonMap(body) && Array.isArray(body.list)) this.setNetworks(body.list);
  }

  /** Listens first: the controller can answer before the cloud has accepted the command. */
  private async joinByStream(data: JsonMap): Promise<JsonMap> {
    const answer = new Promise<JsonMap | undefined>((resolve) => (this.takeAnswer = resolve));
    await this.send(join, data, { channel_name: this.stream?.hash ?? null });
    const limit = resultLimit(join);
    const stopWaiting = this.services.newCabinet.foreground.limit(limit, () => this.takeAnswer?.(undefined));
    const found = await answer;
    stopWaiting();
    if (!found) throw new TimeoutFailure(limit);
    return found;
  }

  private send(code: number, data?: JsonMap, context?: JsonMap): Promise<JsonMap> {
    return this.services.systemCommands.sendSystemCommand(this.systemId, code, data, context);
  }
}

function resultOf(code: Json | undefined): JoinResult {
  if (code === 0) return 'connected';
  if (code === 2) return 'wrongPassword';
  return typeof code === 'number' ? 'failed' : 'noResult';
}
