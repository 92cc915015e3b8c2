import type { Address } from './address';
import type { BackControl } from './back';
import type { Files } from './files';
import type { Http } from './http';
import type { Lifecycle } from './lifecycle';
import type { Preferences } from './preferences';
import type { ScreenState } from './screen';
import type { SecureStore } from './secureStore';

/** Everything the app takes from the phone or the browser, made once at the start. */
export interface Platform {
  preferences: Preferences;
  secureStore: SecureStore;
  files: Files;
  http: Http;
  lifecycle: Lifecycle;
  screen: ScreenState;
  address: Address;
  back: BackControl;
  /** The device's language, such as "en" or "uk". */
  language: string;
  /** Reads a file that the build ships, by the address that importing it with "?url" gives. */
  readAsset(url: string): Promise<string>;
}
