import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { Icon } from '../../ui/icons/Icon';
import { useBack } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import styles from './SignInRequired.module.css';

/** Covers the app when the cloud no longer accepts the token. */
export default observer(function SignInRequired() {
  const { session } = useApp();
  useBack(() => {});
  return (
    <PageFrame>
      <div className={styles.page}>
        <Icon name="assets/icons/Avatar.svg" size={54} />
        <h1>{translate('Требуется авторизация')}</h1>
        <Button id="login.again" label={translate('Login again')} onPress={() => session.signInAgain()} />
      </div>
    </PageFrame>
  );
});
