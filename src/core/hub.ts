import type { App } from './app';

/** The services of one sign-in. */
export class Hub {
  constructor(readonly app: App) {}
}
