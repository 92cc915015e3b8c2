import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { translate } from '../../core/texts/translate';
import { showAlert } from '../../ui/dialogs/showAlert';
import type { AppNavigator } from '../../ui/navigation/navigator';

/** Resets the faults of a boiler after a confirmation; it starts again unless they persist. */
export async function askToResetBoiler(navigator: AppNavigator, adapter: ObjectHolder): Promise<void> {
  const answer = await showAlert(navigator, {
    title: translate('Reset errors'),
    text: translate('Do you want to try to reset boiler errors?'),
    actions: [
      { id: 'cancel', label: translate('Cancel') },
      { id: 'reset', label: translate('Reset'), isDestructive: true },
    ],
  });
  if (answer === 'reset') void adapter.change({}, 'send_opentherm_program_3x_system', { reset_error: 1 });
}
