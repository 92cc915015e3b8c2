import { catalogText } from '../../core/texts/catalogTexts';
import { showAlert } from '../../ui/dialogs/showAlert';
import type { AppNavigator } from '../../ui/navigation/navigator';

/** Asks the user to confirm a deletion. */
export async function confirmDeletion(navigator: AppNavigator, title: string, text: string): Promise<boolean> {
  const choice = await showAlert(navigator, {
    title,
    text,
    actions: [
      { id: 'analytics.delete.cancel', label: catalogText('global.cancel') },
      { id: 'analytics.delete.confirm', label: catalogText('global.delete'), isDestructive: true },
    ],
  });
  return choice === 'analytics.delete.confirm';
}
