import type { App } from '../../core/app';
import { translate } from '../../core/texts/translate';
import { showActions } from '../../ui/dialogs/showActions';
import type { AppNavigator } from '../../ui/navigation/navigator';

/** Signs the user out after a confirmation. */
export async function confirmSignOut(navigator: AppNavigator, { session }: App): Promise<void> {
  const choice = await showActions(navigator, {
    title: translate('Exit account'),
    text: translate('Do you want to exit curren account?'),
    actions: [{ id: 'exit', label: translate('Exit'), isDestructive: true }],
    cancelLabel: translate('Cancel'),
  });
  if (choice) await session.signOut('user');
}
