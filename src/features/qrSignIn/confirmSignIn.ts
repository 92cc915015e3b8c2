import { translate } from '../../core/texts/translate';
import { showAlert } from '../../ui/dialogs/showAlert';
import type { AppNavigator } from '../../ui/navigation/navigator';

/** Asks before another device is signed in to this account. */
export async function confirmSignIn(navigator: AppNavigator): Promise<boolean> {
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
