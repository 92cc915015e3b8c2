import { makeAutoObservable, runInAction } from 'mobx';
import { failureText } from '../../core/api/errorTexts';
import { refusalText } from '../../core/api/showRefusal';
import type { App } from '../../core/app';
import { approveOldSignIn, approveSignIn } from '../../core/auth/qrSignIn';
import { logLine } from '../../core/log/logLine';
import { translate } from '../../core/texts/translate';
import { type Turn, Turns } from '../../core/turns';
import { CameraRefusal } from '../../platform/cameraRefusal';

const returnTimeout = 5_000;

/** Scans another device's QR code, and signs that device in once the user has agreed. */
export class QrApproval {
  isBusy = false;
  isAllowed = false;
  error = '';
  private readonly turns = new Turns();

  constructor(
    private readonly app: Pick<App, 'platform' | 'foreground' | 'access' | 'newCabinet' | 'oldCabinet'>,
    private readonly confirmSignIn: () => Promise<boolean>,
    private readonly showCameraRefusal: () => Promise<void>,
  ) {
    makeAutoObservable<QrApproval, 'app' | 'confirmSignIn' | 'showCameraRefusal' | 'turns'>(this, {
      app: false,
      confirmSignIn: false,
      showCameraRefusal: false,
      turns: false,
    });
  }

  close(): void {
    this.turns.stop();
  }

  async scan(): Promise<void> {
    if (this.isBusy) return;
    const turn = this.turns.next();
    this.isBusy = true;
    this.isAllowed = false;
    this.error = '';
    const errorText = this.app.access.cabinet === 'old' ? refusalText : failureText;
    const outcome = await this.scanAndApprove(turn).catch((failure) => ({ error: errorText(failure) }));
    runInAction(() => Object.assign(this, { isBusy: false, ...outcome }));
  }

  private async scanAndApprove(turn: Turn): Promise<{ isAllowed?: boolean; error?: string }> {
    const { platform, foreground, access, newCabinet, oldCabinet } = this.app;
    const labels = { cancel: translate('Cancel'), flashOn: translate('Flash on'), flashOff: translate('Flash off') };
    let key: string;
    try {
      key = await platform.scanCode(labels);
    } catch (error) {
      logLine(`code scanner failed: ${error}`);
      if (error instanceof CameraRefusal && !turn.isOver) await this.showCameraRefusal();
      return { error: translate('Unable to open the scanner. Check camera permission.') };
    }
    if (turn.isOver || !key.trim() || !(await this.confirmSignIn()) || turn.isOver) return {};
    // The phone's scanner may still cover the app.
    await foreground.whenActive(returnTimeout).catch(() => undefined);
    if (turn.isOver) return {};
    if (access.cabinet === 'new') await approveSignIn(newCabinet, key);
    else await approveOldSignIn(oldCabinet, key);
    return { isAllowed: true };
  }
}
