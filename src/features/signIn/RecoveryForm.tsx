import { observer } from 'mobx-react-lite';
import { beginsWithEmail } from '../../core/auth/credentials';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { EmailField, Form, LinkRow, Submit } from './Form';
import { TextLink } from './TextLink';

/** Requests an e-mail with a link to set a new password. */
export const RecoveryForm = observer(function RecoveryForm() {
  const { login } = useApp();
  const submit = () => {
    if (beginsWithEmail(login.fields.email)) void login.recover();
    else login.show('recovery', { title: translate('email.unfit') });
  };
  return (
    <Form>
      <EmailField id="recovery.email" onDone={submit} />
      <LinkRow>
        <TextLink id="recovery.to_login" onPress={() => login.show('login')}>
          {translate('Login')}
        </TextLink>
        <TextLink id="recovery.to_registration" onPress={() => login.show('registration')}>
          {translate('Registration')}
        </TextLink>
      </LinkRow>
      <Submit id="recovery.submit" label={translate('Passwrod recovery')} onPress={submit} />
    </Form>
  );
});
