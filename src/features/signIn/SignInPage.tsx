import { observer } from 'mobx-react-lite';
import { useEffect, useState, type FormEvent } from 'react';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Logo, LogoName } from '../../ui/theme/Logo';
import { ErrorCard } from './ErrorCard';
import styles from './signIn.module.css';

export default observer(function SignInPage() {
  const { login, session, theme } = useApp();
  const [email, setEmail] = useState(session.refusal?.email ?? '');
  const [password, setPassword] = useState('');

  useEffect(() => {
    if (login.phase !== 'authenticated') return;
    login.finish();
    session.open();
  }, [login, login.phase, session]);

  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (email && password) void login.signIn({ email, password });
    else login.say({ title: translate('login_andPass_fields_error_hint') });
  };

  return (
    <PageFrame>
      <form className={styles.page} onSubmit={submit}>
        <div className={styles.brand}>
          <Logo brand={theme.brand} width={126} height={112} />
          <LogoName brand={theme.brand} />
        </div>
        {login.message !== undefined && <ErrorCard message={login.message} />}
        <input
          className={styles.field}
          data-testid="login.email"
          type="email"
          autoComplete="email"
          placeholder={translate('login')}
          aria-label={translate('login')}
          value={email}
          onChange={(event) => setEmail(event.target.value)}
        />
        <input
          className={styles.field}
          data-testid="login.password"
          type="password"
          autoComplete="current-password"
          placeholder={translate('password')}
          aria-label={translate('password')}
          value={password}
          onChange={(event) => setPassword(event.target.value)}
        />
        <Button id="login.submit" label={translate('Login')} isSubmit isBusy={login.phase === 'loading'} />
      </form>
    </PageFrame>
  );
});
