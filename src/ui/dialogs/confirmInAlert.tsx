import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Spinner } from '../basics/Spinner';
import type { Confirmation } from '../frames/confirm';
import type { AppNavigator } from '../navigation/navigator';
import { useBack } from '../navigation/page';
import { useTaskRunner } from '../useTaskRunner';
import { DialogActions, Wording } from './DialogActions';
import styles from './dialogs.module.css';

const ConfirmationAlert = observer(function ConfirmationAlert(
  props: Confirmation & { close: (isDone?: boolean) => void },
) {
  const { title, message, confirmText, isDestructive, id = 'service', run, errorText, close } = props;
  const { isBusy, error, run: startWork } = useTaskRunner(errorText, confirmText);
  const cancel = () => {
    if (!isBusy) close(false);
  };
  useBack(cancel);
  const cancelAction = { id: `${id}.cancel`, label: translate('Cancel'), isDisabled: isBusy };
  const confirmAction = { id: `${id}.confirm`, label: confirmText, isDestructive, isDisabled: isBusy };
  return (
    <div className={`${styles.group} ${styles.alert}`}>
      <Wording title={title} text={message}>
        {isBusy && (
          <p>
            <Spinner label={translate('Loading')} />
          </p>
        )}
        {error && <p role="alert">{error}</p>}
      </Wording>
      <DialogActions
        actions={[cancelAction, confirmAction]}
        onChoose={(chosenId) => {
          if (chosenId === confirmAction.id) void startWork(run, () => close(true));
          else cancel();
        }}
      />
    </div>
  );
});

/** Like `confirm`, but asks in an alert in the middle of the screen. */
export async function confirmInAlert(navigator: AppNavigator, confirmation: Confirmation): Promise<boolean> {
  return (await navigator.dialog(ConfirmationAlert, confirmation)) ?? false;
}
