import { makeAutoObservable, observableRef } from 'mobx';
import { FormatFailure, TimeoutFailure } from '../../core/api/errors';
import type { NewCabinetClient } from '../../core/api/newCabinet';
import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { parseCloudJson } from '../../core/json/order';
import { readJsonPath } from '../../core/json/read';
import { retryInForeground, NoAnswer } from '../../core/loading';
import { resultLimit } from '../../core/objects/commandLimits';
import { resultNotice } from '../../core/objects/commandResults';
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

const scanCommand = 12;
const joinCommand = 31;

/** Result codes of these commands; any other code means a failure, too. */
const successCode = 0;
const wrongPasswordCode = 2;

/** Makes a controller search for Wi-Fi networks and join one. */
export class WifiLink {
  networks: readonly Network[] = [];
  isScanning = true;
  scanFailure: unknown = undefined;
  isJoining = false;
  /** The network of the current or last attempt to join. */
  ssid = '';
  result: JoinResult | undefined = undefined;
  joinFailure: unknown = undefined;
  private readonly turns = new Turns();
  /** Only on a v3 server: brings the controller's answers, and a command names it. */
  private stream: EventStream | undefined;
  private resolveAnswer: ((answer: JsonMap | undefined) => void) | undefined;
  /** Whether the server has taken the stream's name back. */
  private isNameless = false;

  constructor(
    private readonly systemId: number,
    private readonly services: WifiServices,
  ) {
    makeAutoObservable<WifiLink, 'systemId' | 'services' | 'turns' | 'stream' | 'resolveAnswer'>(this, {
      networks: observableRef,
      scanFailure: observableRef,
      joinFailure: observableRef,
      systemId: false,
      services: false,
      turns: false,
      stream: false,
      resolveAnswer: false,
    });
  }

  private get isV4(): boolean {
    return this.services.newCabinet.version === 'v4';
  }

  /** Whether the controller's answer would arrive. */
  get canJoin(): boolean {
    return this.isV4 || (this.stream?.hash !== undefined && !this.isNameless);
  }

  open(): void {
    if (this.isV4) void this.scanOnce();
    else this.followStream();
  }

  close(): void {
    this.turns.stop();
    this.stream?.stop();
  }

  /** Never rejects: sets `result` or `joinFailure`, or neither if the answer was missed in the background. */
  async join(ssid: string, password: string): Promise<void> {
    this.ssid = ssid;
    this.isJoining = true;
    this.result = this.joinFailure = undefined;
    const data = { ssid, password };
    const { foreground } = this.services.newCabinet;
    try {
      const answer = this.isV4 ? this.send(joinCommand, data) : foreground.markFailure(this.joinByStream(data));
      this.endJoining(resultOf((await answer).code));
    } catch (failure) {
      if (failure instanceof NoAnswer && failure.whenActive) this.endJoining(undefined);
      else if (failure instanceof TimeoutFailure || failure instanceof FormatFailure) this.endJoining('noResult');
      else this.endJoining(undefined, failure);
    }
  }

  private endJoining(result: JoinResult | undefined, failure?: unknown): void {
    this.isJoining = false;
    this.result = result;
    this.joinFailure = failure;
  }

  private setNetworks(list: Json | undefined): void {
    this.isScanning = false;
    this.networks = (Array.isArray(list) ? list : []).flatMap((item) => {
      const ssid = readJsonPath(['ssid'], item, 'text');
      const bars = Math.trunc(readJsonPath(['bars'], item, 'number') ?? 0);
      return ssid ? { ssid, bars: Math.min(Math.max(bars, 0), 4) } : [];
    });
  }

  private failScan(failure: unknown): void {
    this.isScanning = false;
    this.scanFailure = failure;
  }

  private async scanOnce(): Promise<void> {
    const turn = this.turns.next();
    try {
      const result = await retryInForeground(() => this.send(scanCommand), turn);
      if (turn.isOver) return;
      const refusal = resultNotice(scanCommand, '', result);
      if (refusal) throw new Error(refusal.title);
      const { payload } = result;
      this.setNetworks(isJsonMap(payload) ? payload.list : payload);
    } catch (failure) {
      this.failScan(failure);
    }
  }

  private followStream(): void {
    this.stream = this.services.streams.open(`sse/commands/${this.systemId}/scan_wifi`);
    this.stream.follow({ event: (event) => this.onEvent(event), failure: (failure) => this.failScan(failure) });
  }

  private onEvent({ type, data }: StreamEvent): void {
    this.scanFailure = undefined;
    if (type === 'subscription-hash') {
      this.isNameless = !data.trim();
      // A new stream: the answer would have come on the previous one.
      this.resolveAnswer?.(undefined);
    }
    if (type === 'state') this.resolveAnswer?.({ code: codeIn(data) });
    if (type !== 'create') return;
    const body = parseCloudJson(data);
    if (isJsonMap(body) && Array.isArray(body.list)) this.setNetworks(body.list);
  }

  /** Listens first: the controller can answer before the cloud has accepted the command. */
  private async joinByStream(data: JsonMap): Promise<JsonMap> {
    const answer = new Promise<JsonMap | undefined>((resolve) => (this.resolveAnswer = resolve));
    await this.send(joinCommand, data, { channel_name: this.stream?.hash ?? null });
    const timeout = resultLimit(joinCommand);
    const stopWaiting = this.services.newCabinet.foreground.limit(timeout, () => this.resolveAnswer?.(undefined));
    const response = await answer;
    stopWaiting();
    if (!response) throw new TimeoutFailure(timeout);
    return response;
  }

  private send(code: number, data?: JsonMap, context?: JsonMap): Promise<JsonMap> {
    return this.services.systemCommands.sendSystemCommand(this.systemId, code, data, context);
  }
}

/** The result code of the controller's answer; null if it has none or is unreadable. */
function codeIn(answer: string): number | null {
  try {
    return readJsonPath(['code'], parseCloudJson(answer), 'number') ?? null;
  } catch {
    return null;
  }
}

function resultOf(code: Json | undefined): JoinResult {
  if (code === successCode) return 'connected';
  if (code === wrongPasswordCode) return 'wrongPassword';
  return typeof code === 'number' ? 'failed' : 'noResult';
}
