import { translate } from '../../core/texts/translate';
import { Spinner } from '../basics/Spinner';
import type { Confirmation } from '../frames/confirm';
import { useBack } from '../navigation/page';
import { useTaskRunner } from '../useTaskRunner';
import { Wording } from './DialogActions';

export type ConfirmationProps = Confirmation & { close: (isDone?: boolean) => void };

/** The text and the two actions of a question that stays open until its work has succeeded. */
export function useConfirmation(props: ConfirmationProps) {
  const { title, message, confirmText, isDestructive, id = 'service', run, errorText, close } = props;
  const { isBusy, error, run: startWork } = useTaskRunner(errorText, confirmText);
  const cancel = () => {
    if (!isBusy) close(false);
  };
  useBack(cancel);
  const cancelAction = { id: `${id}.cancel`, label: translate('Cancel'), isDisabled: isBusy };
  const confirmAction = { id: `${id}.confirm`, label: confirmText, isDestructive, isDisabled: isBusy };
  const wording = (
    <Wording title={title} text={message}>
      {isBusy && (
        <p>
          <Spinner label={translate('Loading')} />
        </p>
      )}
      {error && <p role="alert">{error}</p>}
    </Wording>
  );
  const choose = (chosenId: string) => {
    if (chosenId === confirmAction.id) void startWork(run, () => close(true));
    else cancel();
  };
  return { wording, cancelAction, confirmAction, choose };
}
