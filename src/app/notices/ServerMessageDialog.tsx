import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { ServerMessage, ServerMessages } from '../../core/auth/messages';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { Icon } from '../../ui/icons/Icon';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useBack } from '../../ui/navigation/page';
import styles from './ServerMessageDialog.module.css';

const icons = { info: 'info', warning: 'qci-warning-triangle', blocking: 'alert' };

interface ServerMessageDialogProps {
  message: ServerMessage;
  close: (byButton?: true) => void;
}

const ServerMessageDialog = observer(function ServerMessageDialog({ message, close }: ServerMessageDialogProps) {
  const { kind, title, text, button } = message;
  const mayLeave = kind !== 'blocking';
  useBack(() => mayLeave && close());
  return (
    <div className={styles.dialog} data-kind={kind} data-testid="server_message">
      <Icon name={icons[kind]} size={44} />
      <h2>{title}</h2>
      <p>{text}</p>
      {button && <Button id="server_message.button" label={button} onPress={() => close(true)} />}
      {mayLeave && (
        <Button
          kind={button ? 'text' : 'main'}
          id="server_message.close"
          label={translate('Close')}
          onPress={() => close()}
        />
      )}
    </div>
  );
});

/** Shows the messages one by one above all pages. A message stays open when the account changes. */
export function showServerMessages(messages: ServerMessages, navigator: AppNavigator): void {
  reaction(
    () => messages.current,
    (current) => {
      if (!current) return;
      const { message } = current;
      const options = { dismissible: message.kind !== 'blocking', stays: true };
      void navigator.dialog(ServerMessageDialog, { message }, options).then((byButton) => current.close(!!byButton));
    },
    { fireImmediately: true },
  );
}
