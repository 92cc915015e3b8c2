import { observer } from 'mobx-react-lite';
import type { LoginMessage } from '../../core/auth/loginMessage';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import styles from './ErrorCard.module.css';
import { TextLink } from './TextLink';

interface ErrorCardProps {
  message: LoginMessage;
  showsDetails: boolean;
  onDetails: () => void;
}

/** Shows why a form was refused. */
export const ErrorCard = observer(function ErrorCard({ message, showsDetails, onDetails }: ErrorCardProps) {
  const { login } = useApp();
  const { title, details, offersRecovery } = message;
  return (
    <div className={styles.card} role="alert" data-testid="login.error">
      <p>{title}</p>
      {details && showsDetails && <p className={styles.details}>{details}</p>}
      {details && !showsDetails && !offersRecovery && (
        <TextLink id="login.error.details" onPress={onDetails}>
          {translate('more...')}
        </TextLink>
      )}
      {offersRecovery && (
        <TextLink id="login.error.to_recovery" onPress={() => login.show('recovery')}>
          {translate('Forgot password?')}
        </TextLink>
      )}
    </div>
  );
});
