import { observer } from 'mobx-react-lite';
import type { Confirmation } from '../frames/confirm';
import type { AppNavigator } from '../navigation/navigator';
import { DialogActions } from './DialogActions';
import styles from './dialogs.module.css';
import { type ConfirmationProps, useConfirmation } from './useConfirmation';

const ConfirmationAlert = observer(function ConfirmationAlert(props: ConfirmationProps) {
  const { wording, cancelAction, confirmAction, choose } = useConfirmation(props);
  return (
    <div className={`${styles.group} ${styles.alert}`}>
      {wording}
      <DialogActions actions={[cancelAction, confirmAction]} onChoose={choose} />
    </div>
  );
});

/** Like `confirm`, but asks in an alert in the middle of the screen, which a tap outside doesn't close. */
export async function confirmInAlert(navigator: AppNavigator, confirmation: Confirmation): Promise<boolean> {
  return (await navigator.dialog(ConfirmationAlert, confirmation, { dismissible: false })) ?? false;
}
