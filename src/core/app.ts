import type { Platform } from '../platform/platform';
import { Access } from './api/access';
import { Notices } from './notices';

/** The services that live as long as the app. */
export class App {
  readonly notices = new Notices();
  readonly access = new Access();

  constructor(readonly platform: Platform) {}
}
