import { browserPlatform } from './browserPlatform';
import type { Platform } from './platform';

/** The native shell announces itself to the page that it shows. */
interface Shell {
  Capacitor?: { isNativePlatform(): boolean };
}

/** The phone in the native shell, else the browser. */
export async function devicePlatform(): Promise<Platform> {
  if (!(globalThis as Shell).Capacitor?.isNativePlatform()) return browserPlatform();
  const { phonePlatform } = await import('./phonePlatform');
  return phonePlatform();
}
