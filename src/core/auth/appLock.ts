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
  private codeState: 'none' | 'stored' | 'unreadable' = 'none';

  constructor(private readonly services: LockServices) {
    makeAutoObservable<AppLock, 'services'>(this, { services: false });
  }

  get hasCode(): boolean {
    return this.codeState !== 'none';
  }

  get isOn(): boolean {
    return this.hasCode && !this.services.settings.current.lockDisabled;
  }

  /** Whether biometrics open the lock too. */
  get takesBiometrics(): boolean {
    return this.services.settings.current.biometricUnlock;
  }

  async load(): Promise<void> {
    await this.readCode();
  }

  /** Reads the stored code each time. If there is none after all, any code is right. */
  async isRight(code: string): Promise<boolean> {
    const storedCode = await this.readCode();
    return this.codeState === 'none' || storedCode === code;
  }

  async setCode(code: string): Promise<void> {
    await this.services.secureStore.write(codeKey, code);
    runInAction(() => (this.codeState = 'stored'));
    await this.services.settings.change({ lockDisabled: false });
  }

  async setBiometrics(isEnabled: boolean): Promise<void> {
    await this.services.settings.change({ biometricUnlock: isEnabled });
  }

  /** The user wants no lock. */
  disable(): Promise<void> {
    return this.removeLock(true);
  }

  /** Removes the lock at a sign-out. */
  clear(): Promise<void> {
    return this.removeLock(false);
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
      withTimeout(() => biometrics.authenticate(texts), promptLimit, noAnswer),
    );
    endPrompt();
    return isOwner ?? false;
  }

  private async removeLock(lockDisabled: boolean): Promise<void> {
    const { settings, secureStore } = this.services;
    await settings.change({ lockDisabled, biometricUnlock: false });
    await attempt('access code removal failed: ', async () => {
      await secureStore.remove(codeKey);
      runInAction(() => (this.codeState = 'none'));
    });
  }

  private async readCode(): Promise<string | undefined> {
    try {
      const storedCode = await this.services.secureStore.read(codeKey);
      runInAction(() => (this.codeState = storedCode ? 'stored' : 'none'));
      return storedCode;
    } catch (error) {
      logLine(`access code read failed: ${error}`);
      runInAction(() => (this.codeState = 'unreadable'));
      return undefined;
    }
  }
}
