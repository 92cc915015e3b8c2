import { observer } from 'mobx-react-lite';
import { beginsWithEmail } from '../../core/auth/credentials';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { EmailField, Ends, Form, Submit } from './Form';
import { TextLink } from './TextLink';

/** Asks for a link by e-mail, which leads to a new password. */
export const RecoveryForm = observer(function RecoveryForm() {
  const { login } = useApp();
  const submit = () => {
    if (beginsWithEmail(login.fields.email)) void login.recover();
    else login.show('recovery', { title: translate('email.unfit') });
  };
  return (
    <Form>
      <EmailField id="recovery.email" onDone={submit} />
      <Ends>
        <TextLink id="recovery.to_login" onPress={() => login.show('login')}>
          {translate('Login')}
        </TextLink>
        <TextLink id="recovery.to_registration" onPress={() => login.show('registration')}>
          {translate('Registration')}
        </TextLink>
      </Ends>
      <Submit id="recovery.submit" label={translate('Passwrod recovery')} onPress={submit} />
    </Form>
  );
});
