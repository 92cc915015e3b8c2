import { makeAutoObservable, runInAction } from 'mobx';
import type { SecureStore } from '../../platform/secureStore';
import { logLine } from '../log/logLine';
import type { Settings } from '../settings/appSettings';

const codeKey = 'security_pass';

/** The access code of this device. It is compared here and nowhere else, and never leaves the secure store. */
export class AppLock {
  /** A code that can't be read locks as one that can. */
  private code: 'none' | 'stored' | 'unreadable' = 'none';

  constructor(
    private readonly settings: Settings,
    private readonly secureStore: SecureStore,
  ) {
    makeAutoObservable<AppLock, 'settings' | 'secureStore'>(this, { settings: false, secureStore: false });
  }

  get hasCode(): boolean {
    return this.code !== 'none';
  }

  get isOn(): boolean {
    return this.hasCode && !this.settings.current.lockDisabled;
  }

  async load(): Promise<void> {
    await this.read();
  }

  /** Reads anew at every try. If no code is stored after all, any code opens. */
  async isRight(code: string): Promise<boolean> {
    const stored = await this.read();
    return this.code === 'none' || stored === code;
  }

  async setCode(code: string): Promise<void> {
    await this.secureStore.write(codeKey, code);
    runInAction(() => (this.code = 'stored'));
    await this.settings.change({ lockDisabled: false });
  }

  /** The user wants no lock. */
  async disable(): Promise<void> {
    await this.settings.change({ lockDisabled: true, biometricUnlock: false });
    await this.forgetCode();
  }

  /** Part of a sign-out: nothing of the lock stays. */
  async clear(): Promise<void> {
    await this.settings.change({ lockDisabled: false, biometricUnlock: false });
    await this.forgetCode();
  }

  private async forgetCode() {
    await this.secureStore.remove(codeKey);
    runInAction(() => (this.code = 'none'));
  }

  private async read(): Promise<string | undefined> {
    try {
      const stored = await this.secureStore.read(codeKey);
      runInAction(() => (this.code = stored ? 'stored' : 'none'));
      return stored;
    } catch (error) {
      logLine(`access code read failed: ${error}`);
      runInAction(() => (this.code = 'unreadable'));
      return undefined;
    }
  }
}
