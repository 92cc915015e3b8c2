import { observer } from 'mobx-react-lite';
import type { Confirmation } from '../frames/confirm';
import type { AppNavigator } from '../navigation/navigator';
import { DialogActions } from './DialogActions';
import styles from './dialogs.module.css';
import { type ConfirmationProps, useConfirmation } from './useConfirmation';

const ConfirmationActions = observer(function ConfirmationActions(props: ConfirmationProps) {
  const { wording, cancelAction, confirmAction, choose } = useConfirmation(props);
  return (
    <div className={styles.sheet}>
      <div className={styles.group}>
        {wording}
        <DialogActions actions={[confirmAction]} onChoose={choose} />
      </div>
      <div className={styles.group}>
        <DialogActions actions={[{ ...cancelAction, isDefault: true }]} onChoose={choose} />
      </div>
    </div>
  );
});

/** Like `confirm`, but asks in an action sheet. */
export async function confirmInSheet(navigator: AppNavigator, confirmation: Confirmation): Promise<boolean> {
  const options = { title: confirmation.title, handle: false };
  return (await navigator.sheet(ConfirmationActions, confirmation, options)) ?? false;
}
