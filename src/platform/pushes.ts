export interface PushMessage {
  /** Identifies the push among those on the phone's screen. */
  tag?: string;
  /** A push with neither title nor body isn't shown. */
  title?: string;
  body?: string;
  data: { [name: string]: string | number };
}

export interface PushService {
  /** Registers the phone for an account; false if the service isn't available. */
  open(account: string): Promise<boolean>;
  /** The phone's id at the service; it can arrive late, and change. Observable. */
  readonly id?: string;
  /** Stops all further pushes for the account. */
  close(): Promise<void>;
}

export interface PhonePushes {
  /** Delivers the new cabinet's pushes. */
  firebase: PushService;
  /** Delivers the old cabinet's pushes. */
  oneSignal: PushService;
  system: 'android' | 'ios';
  /** Whether pushes may appear on the phone's screen. */
  isAllowed(): Promise<boolean>;
  requestPermission(): Promise<boolean>;
  /** Passes on the pushes that arrive in the foreground, where the phone itself doesn't show them. */
  onMessage(listener: (push: PushMessage) => void): void;
  /** Passes on each push that the user taps, also the one that has started the app. */
  onTap(listener: (push: PushMessage) => void): void;
  show(push: PushMessage): Promise<void>;
  /** The pushes that are still on the phone's screen, without their data. */
  shown(): Promise<PushMessage[]>;
  /** Removes all pushes from the phone's screen. */
  clearScreen(): Promise<void>;
}
