import { logLine } from '../../core/log/logLine';
import { translate } from '../../core/texts/translate';
import { CameraRefusal } from '../../platform/cameraRefusal';
import { showAlert } from '../../ui/dialogs/showAlert';
import type { Services } from '../../ui/services';

/**
 * Scans a label for the number that `findNumber` finds in its code. Resolves to undefined if there is none or the
 * scanner fails, and to '' if the user cancels or has denied access to the camera, which an alert explains.
 */
export async function scanLabel(
  { app, navigator }: Pick<Services, 'app' | 'navigator'>,
  findNumber: (code: string) => string,
): Promise<string | undefined> {
  const { platform } = app;
  const labels = { cancel: translate('Cancel'), flashOn: translate('Flash on'), flashOff: translate('Flash off') };
  try {
    const code = await platform.scanCode(labels);
    return code && (findNumber(code) || undefined);
  } catch (failure) {
    logLine(`code scanner failed: ${failure}`);
    if (!(failure instanceof CameraRefusal)) return undefined;
  }
  await tellCameraRefusal({ app, navigator });
  return '';
}

/** Tells the user that access to the camera is denied, with a link to the app's settings if possible. */
export async function tellCameraRefusal({ app, navigator }: Pick<Services, 'app' | 'navigator'>): Promise<void> {
  const { wifi } = app.platform;
  const settings = { id: 'scan.settings', label: translate('App settings') };
  const chosen = await showAlert(navigator, {
    title: translate('Camera usage'),
    text: translate('Permission denied. Allow camera usage in application settings'),
    actions: [{ id: 'scan.cancel', label: translate('Cancel'), isDefault: true }, ...(wifi ? [settings] : [])],
  });
  if (chosen === settings.id) wifi?.openSettings('app');
}
