import { logLine } from '../../core/log/logLine';
import { translate } from '../../core/texts/translate';
import { CameraRefusal } from '../../platform/cameraRefusal';
import { showAlert } from '../../ui/dialogs/showAlert';
import type { Services } from '../../ui/services';

/**
 * The number on a label, as `read` finds it in the label's code; undefined when there is none, or the scanner fails. ''
 * when the user gives up, or doesn't let the app use the camera, which he is told.
 */
export async function scanLabel(
  { app, navigator }: Pick<Services, 'app' | 'navigator'>,
  read: (code: string) => string,
): Promise<string | undefined> {
  const { platform } = app;
  const labels = { cancel: translate('Cancel'), flashOn: translate('Flash on'), flashOff: translate('Flash off') };
  try {
    const code = await platform.scanCode(labels);
    return code && (read(code) || undefined);
  } catch (failure) {
    logLine(`code scanner failed: ${failure}`);
    if (!(failure instanceof CameraRefusal)) return undefined;
  }
  await tellCameraRefusal({ app, navigator });
  return '';
}

/** Leads to the app's settings, where the phone can open them. */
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
