import type { Address } from './address';
import type { BackControl } from './back';
import type { Biometrics } from './biometrics';
import type { Branding } from './branding';
import type { PhoneCameras } from './cameras';
import type { Files } from './files';
import type { HomeWidget } from './homeWidget';
import type { Http } from './http';
import type { Lifecycle } from './lifecycle';
import type { Links } from './links';
import type { Mail } from './mail';
import type { Network } from './network';
import type { OldDatabase } from './oldDatabase';
import type { Orientation } from './orientationLock';
import type { Preferences } from './preferences';
import type { PhonePushes } from './pushes';
import type { ScannerLabels } from './scanner';
import type { ScreenState } from './screen';
import type { SecureStore } from './secureStore';
import type { PhoneWifi } from './wifi';

/** Everything that the app uses of the phone or the browser; created once, at the start. */
export interface Platform {
  preferences: Preferences;
  secureStore: SecureStore;
  files: Files;
  oldDatabase: OldDatabase;
  http: Http;
  network: Network;
  lifecycle: Lifecycle;
  screen: ScreenState;
  address: Address;
  back: BackControl;
  links: Links;
  biometrics: Biometrics;
  branding: Branding;
  /** The device's language, such as "en" or "uk". */
  language: string;
  /** Reads a file of the build by the URL that importing it with "?url" gives. */
  readAsset(url: string): Promise<string>;
  hideSplash(): void;
  /** Makes the status bar readable above a dark or a light page; absent in a browser. */
  matchStatusBar?(isDark: boolean): void;
  /** Locks the orientation. Each request for landscape is undone by one for portrait. */
  requestOrientation(orientation: Orientation): void;
  copyText(text: string): Promise<void>;
  /** Whether the device can open the link. */
  canOpen(link: string): Promise<boolean>;
  /** Opens a web page, phone number or mail address outside the app; false if nothing can open it. */
  openOutside(link: string): Promise<boolean>;
  /** Lets the user choose a file; undefined if they cancel. `accept` is that of `<input type="file">`. */
  pickFile(accept: string): Promise<File | undefined>;
  /** Lets the user save a file, and returns its name; undefined if they cancel. */
  saveFile(file: File): Promise<string | undefined>;
  /** Opens a prepared mail in the user's mail program; false if there is none. */
  composeMail(mail: Mail): Promise<boolean>;
  /** Opens a file outside the app; false if nothing can open it. */
  openFile(file: File): Promise<boolean>;
  /** Shares a link with other apps, or copies it if the browser can't. */
  share(link: string): Promise<'copied' | void>;
  /** Scans a code; '' if the user cancels. Fails with a `CameraRefusal` if the app may not use the camera. */
  scanCode(labels: ScannerLabels): Promise<string>;
  /** The device's push services; undefined if it has none. */
  pushes(): Promise<PhonePushes | undefined>;
  /** The widget on the phone's home screen; undefined where there is none. */
  homeWidget(): Promise<HomeWidget | undefined>;
  /** The phone's Wi-Fi; absent if the app has no access to it. */
  wifi?: PhoneWifi;
  /** The native code for video cameras; absent if there is none. */
  cameras?: PhoneCameras;
  /** Reports a failed request to the statistics, if the shell has native code for them; absent in a browser. */
  countFailure?(message: string, email?: string): void;
  /** Closes the app; a browser shows an empty page instead. */
  exit(): void;
}
