import { BiometricAuth, BiometryError, BiometryType } from '@aparajita/capacitor-biometric-auth';
import type { BiometricKind, Biometrics } from './biometrics';

const kindOf: Record<BiometryType, BiometricKind | undefined> = {
  [BiometryType.none]: undefined,
  [BiometryType.touchId]: 'fingerprint',
  [BiometryType.faceId]: 'face',
  [BiometryType.fingerprintAuthentication]: 'fingerprint',
  [BiometryType.faceAuthentication]: 'face',
  [BiometryType.irisAuthentication]: 'strong',
};

export function phoneBiometrics(): Biometrics {
  return {
    async kinds() {
      const { isAvailable, biometryTypes } = await BiometricAuth.checkBiometry();
      return isAvailable ? biometryTypes.flatMap((type) => kindOf[type] ?? []) : [];
    },
    async authenticate({ title, cancel }) {
      try {
        // A user who isn't recognised can still enter the phone's own PIN or pattern.
        const options = { androidTitle: title, cancelTitle: cancel, allowDeviceCredential: true };
        await BiometricAuth.authenticate({ reason: ' ', ...options });
        return true;
      } catch (error) {
        if (error instanceof BiometryError) return false;
        throw error;
      }
    },
  };
}
