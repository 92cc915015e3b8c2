export type BiometricKind = 'face' | 'fingerprint' | 'strong' | 'weak';

/** Recognises the phone's owner. */
export interface Biometrics {
  /** What the phone offers at this moment; empty when it can't or the owner hasn't set it up. */
  kinds(): Promise<BiometricKind[]>;
  /** Shows the phone's own prompt. False when the user wasn't recognised or left it. */
  ask(texts: { title: string; cancel: string }): Promise<boolean>;
}

export const noBiometrics: Biometrics = { kinds: async () => [], ask: async () => false };
