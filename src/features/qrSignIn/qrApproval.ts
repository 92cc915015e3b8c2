import { makeAutoObservable, runInAction } from 'mobx';
import { tellCameraRefusal } from '../../controls/addDevice/scanLabel';
import { failureText } from '../../core/api/errorTexts';
import { refusalText } from '../../core/api/showRefusal';
import { approveOldSignIn, approveSignIn } from '../../core/auth/qrSignIn';
import { logLine } from '../../core/log/logLine';
import { translate } from '../../core/texts/translate';
import { type Turn, Turns } from '../../core/turns';
import { CameraRefusal } from '../../platform/cameraRefusal';
import { showAlert } from '../../ui/dialogs/showAlert';
import type { AppNavigator } from '../../ui/navigation/navigator';
import type { Services } from '../../ui/services';

const returnTimeout = 5_000;

/** Scans another device's QR code, and signs that device in once the user has agreed. */
export class QrApproval {
  isBusy = false;
  isAllowed = false;
  error = '';
  private readonly turns = new Turns();

  constructor(private readonly services: Pick<Services, 'app' | 'navigator'>) {
    makeAutoObservable<QrApproval, 'services' | 'turns'>(this, { services: false, turns: false });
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
    const errorText = this.services.app.access.cabinet === 'old' ? refusalText : failureText;
    const outcome = await this.scanAndApprove(turn).catch((failure) => ({ error: errorText(failure) }));
    runInAction(() => Object.assign(this, { isBusy: false, ...outcome }));
  }

  private async scanAndApprove(turn: Turn): Promise<{ isAllowed?: boolean; error?: string }> {
    const { platform, foreground, access, newCabinet, oldCabinet } = this.services.app;
    const labels = { cancel: translate('Cancel'), flashOn: translate('Flash on'), flashOff: translate('Flash off') };
    let key: string;
    try {
      key = await platform.scanCode(labels);
    } catch (error) {
      logLine(`code scanner failed: ${error}`);
      if (error instanceof CameraRefusal && !turn.isOver) await tellCameraRefusal(this.services);
      return { error: translate('Unable to open the scanner. Check camera permission.') };
    }
    if (turn.isOver || !key.trim() || !(await confirmSignIn(this.services.navigator)) || turn.isOver) return {};
    // The phone's scanner may still cover the app.
    await foreground.whenActive(returnTimeout).catch(() => undefined);
    if (turn.isOver) return {};
    if (access.cabinet === 'new') await approveSignIn(newCabinet, key);
    else await approveOldSignIn(oldCabinet, key);
    return { isAllowed: true };
  }
}

/** Asks before another device is signed in to this account. */
async function confirmSignIn(navigator: AppNavigator): Promise<boolean> {
  const choice = await showAlert(navigator, {
    title: translate('Allow sign-in on another device?'),
    text: translate('Only confirm a QR code displayed on a device you trust.'),
    actions: [
      { id: 'cancel', label: translate('Cancel') },
      { id: 'allow', label: translate('Allow sign-in'), isDefault: true },
    ],
  });
  return choice === 'allow';
}
