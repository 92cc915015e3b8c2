/** What a push shows, and what it belongs to. */
export interface PushMessage {
  /** Tells it from others that lie on the phone's screen. */
  tag?: string;
  /** One with neither title nor text isn't shown. */
  title?: string;
  body?: string;
  data: { [name: string]: string | number };
}

/** One of the services that bring pushes to phones. */
export interface PushService {
  /** Makes the phone known there, for an account; false when the service can't be had. */
  open(account: string): Promise<boolean>;
  /** What the phone is called there; it can come late, and change. Observable. */
  readonly id?: string;
  /** From now on nothing comes for the account any more. */
  close(): Promise<void>;
}

export interface PhonePushes {
  /** Serves the new cabinet. */
  firebase: PushService;
  /** Serves the old one. */
  oneSignal: PushService;
  system: 'android' | 'ios';
  /** Whether pushes may appear on the phone's screen. */
  isAllowed(): Promise<boolean>;
  ask(): Promise<boolean>;
  /** Tells what comes while the app is in front; the phone itself doesn't show it then. */
  onMessage(take: (push: PushMessage) => void): void;
  /** Tells which push was tapped, also the one that has started the app. */
  onTap(take: (push: PushMessage) => void): void;
  show(push: PushMessage): Promise<void>;
  /** What still lies on the phone's screen; without its data. */
  shown(): Promise<PushMessage[]>;
  /** Takes all of them from there. */
  clearScreen(): Promise<void>;
}
