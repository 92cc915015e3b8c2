import type { App } from './app';
import { Streams } from './realtime/eventStream';

/** The services of one sign-in. */
export class Hub {
  readonly streams: Streams;

  constructor({ platform, newCabinet, access, operations }: App) {
    const { http, lifecycle } = platform;
    this.streams = new Streams({ http, newCabinet, access, lifecycle, operations });
  }

  close(): void {
    this.streams.stopAll();
  }
}
