import type { ObjectHolder } from '../../core/objects/objectHolder';
import { translate } from '../../core/texts/translate';
import { showAlert } from '../../ui/dialogs/showAlert';
import type { AppNavigator } from '../../ui/navigation/navigator';

/**
 * Asks, then lets the boiler of an adapter forget its faults. It begins again unless they are still there. True once
 * the command is on its way.
 */
export async function askToResetBoiler(navigator: AppNavigator, adapter: ObjectHolder): Promise<boolean> {
  const answer = await showAlert(navigator, {
    title: translate('Reset errors'),
    text: translate('Do you want to try to reset boiler errors?'),
    actions: [
      { id: 'cancel', label: translate('Cancel') },
      { id: 'reset', label: translate('Reset'), isDestructive: true },
    ],
  });
  return answer === 'reset' && adapter.change({}, 'send_opentherm_program_3x_system', { reset_error: 1 });
}
