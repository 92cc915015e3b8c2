import { failureCode, FormatFailure, isNotFound, isRefusal, SessionFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap } from '../json/json';
import { parseCloudJson } from '../json/order';
import { BackgroundFailure } from '../loading';
import { logLine } from '../log/logLine';
import { isFirstController, programmeKind, typeCode } from '../model/typeCode';
import type { StreamEvent } from '../realtime/eventParser';
import type { EventStream, Streams } from '../realtime/eventStream';
import type { CloudObject } from './cloudObject';
import { applyObjectEvent } from './objectEvents';

/** Keeps one open object up to date until it is stopped. */
export interface ObjectSubscription {
  /** Whether there has been no connection for a minute. */
  readonly isLost: boolean;
  stop(): void;
}

const retryPause = 3_000;

/** An event stream for one object. It brings the settings only on request. */
export class StreamSubscription implements ObjectSubscription {
  private stream!: EventStream;
  /** The cloud's id for the present connection; empty if there is none. */
  private hash = '';

  constructor(
    private readonly object: CloudObject,
    private readonly withSettings: boolean,
    private readonly streams: Streams,
    private readonly newCabinet: Pick<NewCabinetClient, 'v3Call'>,
    private readonly onGone: () => void,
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
    return `${typeCode(type).kind === programmeKind ? 'programs' : 'devices'}/${id}/`;
  }

  private start() {
    this.stream = this.streams.open(`sse/${this.path}`);
    this.stream.follow({ event: (event) => this.applyEvent(event), failure: (failure) => this.handleFailure(failure) });
  }

  /** The cloud doesn't report the deletion of the object, but refuses the next connection. */
  private handleFailure(failure: unknown) {
    this.hash = '';
    // While a server restarts, its proxy may answer 404 without a code.
    if (isNotFound(failure) && failureCode(failure)) this.onGone();
  }

  private applyEvent({ type, data }: StreamEvent) {
    const { object } = this;
    if (!data) return object.reportChange();
    if (type === 'subscription-hash') {
      if (this.withSettings) void this.requestSettings(data.replace(/\s/g, ''));
      return;
    }
    const body = parseCloudJson(data);
    if (!isJsonMap(body)) throw new FormatFailure('Expected a JSON object in event');
    const statusBefore = object.storedValueAt('state.status');
    applyObjectEvent(object, type, body);
    const statusNow = object.storedValueAt('state.status');
    const hasChanged = statusBefore !== undefined && statusNow !== undefined && statusNow !== statusBefore;
    // After its status has changed, the cloud sends a controller's new data only to a new stream. The change can also
    // have closed the object.
    if (type === 'update' && hasChanged && isFirstController(object.type) && object.control) {
      this.stop();
      this.start();
    }
  }

  private async requestSettings(hash: string) {
    this.hash = hash;
    try {
      await this.newCabinet.v3Call(`${this.path}settings`, 'POST', { subscription_hash: hash });
    } catch (failure) {
      logLine(`--sse-- settings were not sent: ${failure}`);
      // When the app is back, it opens another stream.
      if (failure instanceof SessionFailure || failure instanceof BackgroundFailure) return;
      if (isRefusal(failure)) this.object.failSettings(failure);
      // The stream may still be open, but brings no settings without this request.
      setTimeout(() => hash === this.hash && void this.requestSettings(hash), retryPause);
    }
  }
}
