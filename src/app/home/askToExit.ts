import { translate } from '../../core/texts/translate';
import { showActions } from '../../ui/dialogs/showActions';
import type { Services } from '../../ui/services';

export async function askToExit({ app, navigator }: Services): Promise<void> {
  const choice = await showActions(navigator, {
    title: translate('Exit app?'),
    actions: [{ id: 'close', label: translate('Close') }],
    cancelLabel: translate('Cancel'),
  });
  if (choice) app.platform.exit();
}
