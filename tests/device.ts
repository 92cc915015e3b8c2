import { expect, onTestFinished } from 'vitest';
import { createCloud } from '../cloud/createCloud';
import { App } from '../src/core/app';
import { httpOver } from '../src/platform/http';
import { memoryPlatform } from '../src/platform/memoryPlatform';
import type { Platform } from '../src/platform/platform';
import type { Theme } from '../src/ui/theme/theme';

export const ann = { email: 'ann@home.test', password: 'warm-house-1' };

/**
 * For tests without a browser: a device with the app's services, and a cloud that fails the test if it misses a call.
 * @param fixtures the files of "cloud/fixtures" that fill its homes
 */
export function makeDevice(parts?: Partial<Platform>, fixtures: readonly string[] = []) {
  const cloud = createCloud(fixtures);
  onTestFinished(() => expect(cloud.missed).toEqual([]));
  const platform = memoryPlatform({ http: httpOver(cloud.fetch), ...parts });
  const { preferences, secureStore } = platform;

  async function start(): Promise<App> {
    const app = new App(platform, {} as Theme);
    await app.settings.load();
    await app.session.restore();
    return app;
  }

  /** Signs in, up to the home or to the prompt for an access code. */
  async function signIn({ login }: App, { email, password } = ann): Promise<void> {
    login.setField('email', email);
    login.setField('password', password);
    await login.signIn();
  }

  const stored = async () => ({
    account: JSON.parse((await preferences.readText('qelvo_user_v1')) ?? 'null'),
    settings: JSON.parse((await preferences.readText('qelvo_setup_v1')) ?? '{}'),
    token: await secureStore.read('user_token'),
    code: await secureStore.read('security_pass'),
  });

  /** The requests since the last call of this function, as "host path". */
  const sent = () => cloud.calls.splice(0).map(({ host, path }) => `${host} ${path.replace(/^\/api\/(v\d\/)?/, '')}`);

  return { cloud, platform, start, signIn, stored, sent };
}
