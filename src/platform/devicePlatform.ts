import { browserPlatform } from './browserPlatform';
import type { Platform } from './platform';

/** The global object that the native shell adds to its page. */
interface Shell {
  Capacitor?: { isNativePlatform(): boolean; nativePromise(plugin: string, method: string): Promise<unknown> };
}

/** The native shell's platform, otherwise the browser's. */
export async function devicePlatform(): Promise<Platform> {
  const shell = (globalThis as Shell).Capacitor;
  if (!shell?.isNativePlatform()) return browserPlatform();
  try {
    const { phonePlatform } = await import('./phonePlatform');
    return phonePlatform();
  } catch (error) {
    // Otherwise the splash screen would stay, and cover the message that says why the app doesn't start.
    void shell.nativePromise('SplashScreen', 'hide');
    throw error;
  }
}
