import type { App } from './app';
import { Lists } from './lists/lists';
import { Streams } from './realtime/eventStream';

/** The services of one sign-in. */
export class Hub {
  readonly streams: Streams;
  readonly lists: Lists;

  constructor({ platform, newCabinet, access, operations }: App) {
    const { http, lifecycle } = platform;
    this.streams = new Streams({ http, newCabinet, access, lifecycle, operations });
    this.lists = new Lists(this.streams);
  }

  close(): void {
    this.streams.stopAll();
  }
}
