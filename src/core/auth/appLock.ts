import { makeAutoObservable, runInAction } from 'mobx';
import type { BiometricKind, Biometrics } from '../../platform/biometrics';
import type { SecureStore } from '../../platform/secureStore';
import type { Foreground } from '../api/foreground';
import { logLine } from '../log/logLine';
import type { Settings } from '../settings/appSettings';
import { attempt } from '../settings/storing';
import { translate } from '../texts/translate';
import { withTimeout } from '../turns';

const codeKey = 'security_pass';
const promptLimit = 60_000;
const kindsLimit = 2_000;
const noAnswer = () => new Error('No answer');

export interface LockServices {
  settings: Settings;
  secureStore: SecureStore;
  biometrics: Biometrics;
  foreground: Pick<Foreground, 'keepActive'>;
}

/** The access code of this device. It is compared here and nowhere else, and never leaves the secure store. */
export class AppLock {
  /** A code that can't be read locks the app too. */
  private code: 'none' | 'stored' | 'unreadable' = 'none';

  constructor(private readonly services: LockServices) {
    makeAutoObservable<AppLock, 'services'>(this, { services: false });
  }

  get hasCode(): boolean {
    return this.code !== 'none';
  }

  get isOn(): boolean {
    return this.hasCode && !this.services.settings.current.lockDisabled;
  }

  /** Whether biometrics open the lock too. */
  get takesBiometrics(): boolean {
    return this.services.settings.current.biometricUnlock;
  }

  async load(): Promise<void> {
    await this.read();
  }

  /** Reads the stored code each time. If there is none after all, any code is right. */
  async isRight(code: string): Promise<boolean> {
    const stored = await this.read();
    return this.code === 'none' || stored === code;
  }

  async setCode(code: string): Promise<void> {
    await this.services.secureStore.write(codeKey, code);
    runInAction(() => (this.code = 'stored'));
    await this.services.settings.change({ lockDisabled: false });
  }

  async setBiometrics(areTaken: boolean): Promise<void> {
    await this.services.settings.change({ biometricUnlock: areTaken });
  }

  /** The user wants no lock. */
  disable(): Promise<void> {
    return this.remove(true);
  }

  /** Removes the lock at a sign-out. */
  clear(): Promise<void> {
    return this.remove(false);
  }

  /** The kinds of biometrics that this phone offers; undefined if it doesn't answer. */
  biometricKinds(): Promise<BiometricKind[] | undefined> {
    const { biometrics } = this.services;
    return attempt('biometric kinds unknown: ', () => withTimeout(() => biometrics.kinds(), kindsLimit, noAnswer));
  }

  /** Shows the phone's prompt, without pausing the app. Resolves to true only for the owner. */
  async askBiometrics(): Promise<boolean> {
    const { biometrics, foreground } = this.services;
    const endPrompt = foreground.keepActive();
    const texts = { title: translate('Access to application'), cancel: translate('Cancel') };
    const isOwner = await attempt('biometric prompt failed: ', () =>
      withTimeout(() => biometrics.ask(texts), promptLimit, noAnswer),
    );
    endPrompt();
    return isOwner ?? false;
  }

  private async remove(lockDisabled: boolean): Promise<void> {
    const { settings, secureStore } = this.services;
    await settings.change({ lockDisabled, biometricUnlock: false });
    await attempt('access code removal failed: ', async () => {
      await secureStore.remove(codeKey);
      runInAction(() => (this.code = 'none'));
    });
  }

  private async read(): Promise<string | undefined> {
    try {
      const stored = await this.services.secureStore.read(codeKey);
      runInAction(() => (this.code = stored ? 'stored' : 'none'));
      return stored;
    } catch (error) {
      logLine(`access code read failed: ${error}`);
      runInAction(() => (this.code = 'unreadable'));
      return undefined;
    }
  }
}
