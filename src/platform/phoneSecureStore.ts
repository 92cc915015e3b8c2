import { KeychainAccess, SecureStorage } from '@aparajita/capacitor-secure-storage';
import type { SecureStore } from './secureStore';

const convertsDates = false;
/** Whether iCloud copies an entry to the user's other devices. */
const isSynced = false;

/** The phone's keychain or keystore: on this device only, readable once the phone has been unlocked. */
export function phoneSecureStore(): SecureStore {
  return {
    async read(key) {
      const text = await SecureStorage.get(key, convertsDates, isSynced);
      if (typeof text === 'string') return text;
      // The plug-in also returns null when the phone refuses to open an entry.
      if ((await SecureStorage.keys(isSynced)).includes(key)) throw new Error(`"${key}" can't be read`);
      return undefined;
    },
    write: (key, text) =>
      SecureStorage.set(key, text, convertsDates, isSynced, KeychainAccess.afterFirstUnlockThisDeviceOnly),
    async remove(key) {
      await SecureStorage.remove(key, isSynced);
    },
  };
}
