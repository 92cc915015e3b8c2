export type BiometricKind = 'face' | 'fingerprint' | 'strong' | 'weak';

/** Recognises the phone's owner. */
export interface Biometrics {
  /** The methods that can be used now; empty if the phone has none or the owner hasn't set them up. */
  kinds(): Promise<BiometricKind[]>;
  /** Shows the phone's own prompt. False if the user wasn't recognised or cancelled it. */
  authenticate(texts: { title: string; cancel: string }): Promise<boolean>;
}

export const noBiometrics: Biometrics = { kinds: async () => [], authenticate: async () => false };
