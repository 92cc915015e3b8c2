import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import type { LoginMessage } from '../../core/auth/loginMessage';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { intoSight } from '../../ui/motion/intoSight';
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
  const card = useRef<HTMLDivElement>(null);
  // On a low screen, the button below the form is pressed while the card is out of sight.
  useEffect(() => intoSight(card.current), [message]);
  return (
    <div ref={card} className={styles.card} role="alert" data-testid="login.error">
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
