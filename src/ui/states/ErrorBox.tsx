import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import styles from './ErrorBox.module.css';

interface ErrorBoxProps {
  text: string;
  onRetry?: () => void;
  retryId?: string;
}

/** A failure in place of what it has kept from coming. */
export const ErrorBox = observer(function ErrorBox({ text, onRetry, retryId }: ErrorBoxProps) {
  return (
    <div className={styles.box} role="alert">
      <p>{text}</p>
      {onRetry && <Button kind="plain" label={translate('Refresh')} onPress={onRetry} id={retryId} />}
    </div>
  );
});
