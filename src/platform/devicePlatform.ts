import { browserPlatform } from './browserPlatform';
import type { Platform } from './platform';

/** The native shell announces itself to the page that it shows. */
interface Shell {
  Capacitor?: { isNativePlatform(): boolean; nativePromise(plugin: string, method: string): Promise<unknown> };
}

/** The phone in the native shell, else the browser. */
export async function devicePlatform(): Promise<Platform> {
  const shell = (globalThis as Shell).Capacitor;
  if (!shell?.isNativePlatform()) return browserPlatform();
  try {
    const { phonePlatform } = await import('./phonePlatform');
    return phonePlatform();
  } catch (error) {
    // Nobody else can take the launch picture away then, and why the app doesn't start stands below it.
    void shell.nativePromise('SplashScreen', 'hide');
    throw error;
  }
}
