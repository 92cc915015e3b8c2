import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Spinner } from '../basics/Spinner';
import type { Confirmation } from '../frames/confirm';
import { intoSight } from '../motion/intoSight';
import type { AppNavigator } from '../navigation/navigator';
import { useBack } from '../navigation/page';
import { useTaskRunner } from '../useTaskRunner';
import { type Action, DialogActions, Wording } from './DialogActions';
import styles from './dialogs.module.css';

interface ConfirmationViewProps extends Confirmation {
  isSheet?: boolean;
  close: (isDone?: boolean) => void;
}

/** A question that stays open until its work has succeeded. */
const ConfirmationView = observer(function ConfirmationView(props: ConfirmationViewProps) {
  const { title, message, confirmText, isDestructive, id = 'service', run, errorText, isSheet, close } = props;
  const { isBusy, error, run: startWork } = useTaskRunner(errorText, confirmText);
  const cancel = () => {
    if (!isBusy) close(false);
  };
  useBack(cancel);
  const cancelAction = { id: `${id}.cancel`, label: translate('Cancel'), isDefault: isSheet, isDisabled: isBusy };
  const confirmAction = { id: `${id}.confirm`, label: confirmText, isDestructive, isDisabled: isBusy };
  const choose = (chosenId: string) => {
    if (chosenId === confirmAction.id) void startWork(run, () => close(true));
    else cancel();
  };
  const question = (actions: Action[]) => (
    <>
      <Wording title={title} text={message}>
        {isBusy && (
          <p className={styles.progress} ref={intoSight}>
            <Spinner label={translate('Loading')} />
          </p>
        )}
        {error && (
          <p role="alert" ref={intoSight}>
            {error}
          </p>
        )}
      </Wording>
      <DialogActions actions={actions} onChoose={choose} />
    </>
  );
  if (!isSheet)
    return <div className={`${styles.group} ${styles.alert}`}>{question([cancelAction, confirmAction])}</div>;
  return (
    <div className={styles.sheet}>
      <div className={styles.group}>{question([confirmAction])}</div>
      <div className={styles.group}>
        <DialogActions actions={[cancelAction]} onChoose={choose} />
      </div>
    </div>
  );
});

/** Like `confirm`, but asks in an alert in the middle of the screen, which a tap outside doesn't close. */
export async function confirmInAlert(navigator: AppNavigator, confirmation: Confirmation): Promise<boolean> {
  return (await navigator.dialog(ConfirmationView, confirmation, { dismissible: false })) ?? false;
}

/** Like `confirm`, but asks in an action sheet. */
export async function confirmInSheet(navigator: AppNavigator, confirmation: Confirmation): Promise<boolean> {
  const options = { title: confirmation.title, handle: false };
  return (await navigator.sheet(ConfirmationView, { ...confirmation, isSheet: true }, options)) ?? false;
}
