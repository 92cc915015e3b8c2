import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { showRefusal } from '../../core/api/showRefusal';
import { isEmail } from '../../core/auth/credentials';
import { OldSharing } from '../../core/sharing/old/oldSharing';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TextArea } from '../../ui/fields/TextArea';
import { TextField } from '../../ui/fields/TextField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Section } from '../../ui/rows/Section';
import { useTaskRunner } from '../../ui/useTaskRunner';
import styles from './trustedUsers.module.css';

/** Lets the user invite somebody, who must already have an account, to become a trusted user. */
export default observer(function InviteUserPage({ close }: { close: () => void }) {
  const { notices, oldCabinet } = useApp();
  const [email, setEmail] = useState('');
  const [message, setMessage] = useState('');
  const { isBusy, run } = useTaskRunner((failure) => showRefusal(notices, failure));
  const send = async () => {
    if (!isEmail(email)) {
      notices.show({ title: translate('Необходимо указать Email пользователя'), tone: 'error' });
      return;
    }
    (document.activeElement as HTMLElement | null)?.blur();
    await run(async () => {
      await new OldSharing(oldCabinet).invite(email, message);
      notices.show({ title: translate('Приглашение отправлено.'), tone: 'success' });
      close();
    });
  };
  const action = (
    <Button
      kind="text"
      label={translate('Invite.')}
      isBusy={isBusy}
      onPress={() => void send()}
      id="trustedUsers.invite.send"
    />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Invitation')} action={action} />}>
      <div className={styles.page}>
        <Section
          title={translate('User')}
          footer={translate(
            'Для того, чтобы пригласить пользователя, необходимо, чтобы он предварительно прошел регистрацию в приложении или личном кабинете. Для приглашения доступны только зарегистрированные в личном кабинете пользователи',
          )}
          look="card"
        >
          <TextField
            look="row"
            kind="email"
            label={translate('User email')}
            placeholder={translate('User email')}
            value={email}
            onChange={setEmail}
            isDisabled={isBusy}
            autoComplete="email"
            enterKeyHint="done"
            onEnter={(input) => input.blur()}
            id="trustedUsers.invite.email"
          />
          <TextArea
            look="row"
            label={translate('Message to user')}
            placeholder={translate('Message to user')}
            value={message}
            onChange={setMessage}
            isDisabled={isBusy}
            id="trustedUsers.invite.message"
          />
        </Section>
      </div>
    </PageFrame>
  );
});
