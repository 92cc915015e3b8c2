import { FormatFailure, isRefusal } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap } from '../json/json';
import { parseCloudJson } from '../json/order';
import { BackgroundFailure } from '../loading';
import { logLine } from '../log/logLine';
import { isFirstController, typeCode } from '../model/typeCode';
import type { StreamEvent } from '../realtime/eventParser';
import type { EventStream, Streams } from '../realtime/eventStream';
import type { CloudObject } from './cloudObject';
import { applyObjectEvent } from './objectEvents';

/** Keeps one open object current until it is stopped. */
export interface ObjectSubscription {
  /** Nothing could come for a minute. */
  readonly isLost: boolean;
  stop(): void;
}

const retryPause = 3_000;

/** One event stream for one object. The settings come by the same stream, but only when asked for. */
export class StreamSubscription implements ObjectSubscription {
  private stream!: EventStream;
  /** By which the present connection is known; empty once there is none. */
  private hash = '';

  constructor(
    private readonly object: CloudObject,
    private readonly withSettings: boolean,
    private readonly streams: Streams,
    private readonly newCabinet: Pick<NewCabinetClient, 'v3Call'>,
  ) {
    this.start();
  }

  get isLost(): boolean {
    return this.stream.isLost;
  }

  stop(): void {
    this.hash = '';
    this.stream.stop();
  }

  private get path(): string {
    const { type, id } = this.object;
    return `${typeCode(type).kind === 2 ? 'programs' : 'devices'}/${id}/`;
  }

  private start() {
    this.stream = this.streams.open(`sse/${this.path}`);
    this.stream.follow({ event: (event) => this.take(event), failure: () => (this.hash = '') });
  }

  private take({ type, data }: StreamEvent) {
    const { object } = this;
    if (!data) return object.changed();
    if (type === 'subscription-hash')
      return this.withSettings ? void this.askForSettings(data.replace(/\s/g, '')) : undefined;
    const body = parseCloudJson(data);
    if (!isJsonMap(body)) throw new FormatFailure('Expected a JSON object in event');
    const before = object.storedValueAt('state.status');
    applyObjectEvent(object, type, body);
    const now = object.storedValueAt('state.status');
    // After such a change the cloud describes a controller anew only to a new stream.
    const hasChanged = before !== undefined && now !== undefined && now !== before;
    if (type !== 'update' || !isFirstController(object.type) || !hasChanged) return;
    this.stop();
    this.start();
  }

  private async askForSettings(hash: string) {
    this.hash = hash;
    try {
      await this.newCabinet.v3Call(`${this.path}settings`, 'POST', { subscription_hash: hash });
    } catch (failure) {
      logLine(`--sse-- settings were not sent: ${failure}`);
      // A return opens another stream.
      if (isRefusal(failure) || failure instanceof BackgroundFailure) return;
      // The stream itself may live on, and would never bring them.
      setTimeout(() => hash === this.hash && void this.askForSettings(hash), retryPause);
    }
  }
}
