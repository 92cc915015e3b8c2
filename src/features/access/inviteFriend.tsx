import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { isEmail } from '../../core/auth/credentials';
import { commandFailureText } from '../../core/objects/commandResults';
import type { Sharing } from '../../core/sharing/sharing';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { limitText } from '../../ui/fields/inputFilters';
import { TextArea } from '../../ui/fields/TextArea';
import { TextField } from '../../ui/fields/TextField';
import { TitleBar } from '../../ui/frames/TitleBar';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useBack } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { useTaskRunner } from '../../ui/useTaskRunner';
import styles from './access.module.css';

const aliasFilter = limitText({ characters: 64 });

/** Moves the focus to the next field. */
function focusNext(input: HTMLInputElement) {
  const fields = [...(input.form?.elements ?? [])] as HTMLElement[];
  fields[fields.indexOf(input) + 1]?.focus();
}

interface InvitationProps {
  sharing: Pick<Sharing, 'invite'>;
  close: (isSent?: boolean) => void;
}

const Invitation = observer(function Invitation({ sharing, close }: InvitationProps) {
  const [fields, setFields] = useState({ email: '', alias: '', message: '' });
  const [hasTypedEmail, setHasTypedEmail] = useState(false);
  const { isBusy, error, run, forget } = useTaskRunner(
    (failure) => `${translate('Friends save failed')} ${commandFailureText(failure)}`,
  );
  const { email, alias, message } = fields;
  const changeField = (name: keyof typeof fields) => (text: string) => {
    setFields({ ...fields, [name]: text });
    if (name === 'email') setHasTypedEmail(true);
    forget();
  };
  const cancel = () => {
    if (!isBusy) close();
  };
  useBack(cancel);

  const send = async () => {
    if (isBusy || !isEmail(email)) return;
    (document.activeElement as HTMLElement | null)?.blur();
    await run(
      () => sharing.invite(fields),
      () => close(true),
    );
  };

  const cancelButton = (kind: 'round' | 'plain', id: string) => (
    <Button kind={kind} icon="close" label={translate('Cancel')} isDisabled={isBusy} onPress={cancel} id={id} />
  );
  return (
    <PageFrame
      bar={<TitleBar title={translate('Friends invite')} leading={cancelButton('round', 'access.invite.close')} />}
    >
      <form
        className={styles.form}
        onSubmit={(event) => {
          event.preventDefault();
          void send();
        }}
      >
        <TextField
          kind="email"
          label={translate('Friends email')}
          value={email}
          onChange={changeField('email')}
          error={hasTypedEmail && !isEmail(email) ? translate('Friends invalid email') : undefined}
          isDisabled={isBusy}
          autoComplete="email"
          enterKeyHint="next"
          onEnter={focusNext}
          id="access.invite.email"
        />
        <TextField
          label={`${translate('Friends alias')}\n${translate('Friends alias hint')}`}
          value={alias}
          onChange={changeField('alias')}
          filter={aliasFilter}
          isDisabled={isBusy}
          autoComplete="off"
          enterKeyHint="next"
          onEnter={focusNext}
          id="access.invite.alias"
        />
        <TextArea
          label={translate('Friends message')}
          value={message}
          onChange={changeField('message')}
          maxLength={512}
          isDisabled={isBusy}
          id="access.invite.message"
        />
        {error && (
          <p className={styles.error} role="alert" data-testid="access.invite.error">
            {error}
          </p>
        )}
        <div className={styles.answers}>
          {cancelButton('plain', 'access.invite.cancel')}
          <Button
            label={translate('Friends send')}
            icon="assets/icons/send.svg"
            isSubmit
            isBusy={isBusy}
            isDisabled={!email.trim()}
            id="access.invite.submit"
          />
        </div>
      </form>
    </PageFrame>
  );
});

/** Invites a friend by e-mail. Returns whether the invitation was sent. */
export async function inviteFriend(navigator: AppNavigator, sharing: InvitationProps['sharing']): Promise<boolean> {
  return (await navigator.push(Invitation, { sharing })) ?? false;
}
