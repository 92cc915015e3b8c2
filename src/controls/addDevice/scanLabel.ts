import { logLine } from '../../core/log/logLine';
import { translate } from '../../core/texts/translate';
import { showAlert } from '../../ui/dialogs/showAlert';
import type { Services } from '../../ui/services';

/** What the code on a label says; '' when the user gives up, or when there is no camera, which he is told. */
export async function scanLabel({ app, navigator }: Pick<Services, 'app' | 'navigator'>): Promise<string> {
  const { platform } = app;
  const labels = { cancel: translate('Cancel'), flashOn: translate('Flash on'), flashOff: translate('Flash off') };
  try {
    return (await platform.scanCode(labels)).trim();
  } catch (failure) {
    logLine(`code scanner failed: ${failure}`);
  }
  const { wifi } = platform;
  const settings = { id: 'scan.settings', label: translate('App settings') };
  const chosen = await showAlert(navigator, {
    title: translate('Camera usage'),
    text: translate('Permission denied. Allow camera usage in application settings'),
    actions: [{ id: 'scan.cancel', label: translate('Cancel'), isDefault: true }, ...(wifi ? [settings] : [])],
  });
  if (chosen === settings.id) wifi?.openSettings('app');
  return '';
}
