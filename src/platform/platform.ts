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
import type { Preferences } from './preferences';
import type { PhonePushes } from './pushes';
import type { ScannerLabels } from './scanner';
import type { ScreenState } from './screen';
import type { SecureStore } from './secureStore';
import type { ScreenWay } from './turning';
import type { PhoneWifi } from './wifi';

/** Everything the app takes from the phone or the browser, made once at the start. */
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
  /** Reads a file that the build ships, by the address that importing it with "?url" gives. */
  readAsset(url: string): Promise<string>;
  /** Takes away the picture that covers the start. */
  hideSplash(): void;
  /** Keeps the phone's clock readable above a light or a dark page; absent in a browser. */
  matchStatusBar?(isDark: boolean): void;
  /** Turns the phone's screen, and keeps it so. */
  turnScreen(way: ScreenWay): void;
  copyText(text: string): Promise<void>;
  /** Whether anything here can open the link. */
  canOpen(link: string): Promise<boolean>;
  /** Opens a page, a phone number or a mail address outside the app; false when nothing could. */
  openOutside(link: string): Promise<boolean>;
  /** Lets the user choose a file; undefined when they leave. `accept` is as in a page's own field. */
  pickFile(accept: string): Promise<File | undefined>;
  /** Lets the user keep a file, and gives its name; undefined when they leave. */
  saveFile(file: File): Promise<string | undefined>;
  /** Opens a mail in the user's own program; false when there is none. */
  composeMail(mail: Mail): Promise<boolean>;
  /** Shows a file outside the app; false when nothing could. */
  openFile(file: File): Promise<boolean>;
  /** Offers a link to other apps. A browser that can't copies it, and says so. */
  share(link: string): Promise<'copied' | void>;
  /** Reads a code with the camera; '' when the user leaves. Fails with a `CameraRefusal` if the app mayn't use it. */
  scanCode(labels: ScannerLabels): Promise<string>;
  /** What brings pushes to this device; undefined where nothing does. */
  pushes(): Promise<PhonePushes | undefined>;
  /** The widget on the phone's home screen; undefined where there is none. */
  homeWidget(): Promise<HomeWidget | undefined>;
  /** The phone's own Wi-Fi; absent where nothing tells of it. */
  wifi?: PhoneWifi;
  /** The native code for cameras that film; absent where there is none. */
  cameras?: PhoneCameras;
  /** Leaves the app; in a browser an empty page stays. */
  exit(): void;
}
