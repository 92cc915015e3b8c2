import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import styles from './ErrorBox.module.css';
import { RetryButton } from './RetryButton';

interface ErrorBoxProps {
  text: string;
  /** Loads the missing data; also called once a lost connection is back. */
  onRetry?: () => void;
  retryLabel?: string;
  retryId?: string;
  /** Retries only on a tap, since a reload would discard the user's changes. */
  isByHand?: boolean;
}

/** A box with an error message and, if possible, a button to retry. */
export const ErrorBox = observer(function ErrorBox(props: ErrorBoxProps) {
  const { text, onRetry, retryLabel = translate('Refresh'), retryId, isByHand } = props;
  const buttonProps = { kind: 'plain', label: retryLabel, id: retryId } as const;
  return (
    <div className={styles.box} role="alert">
      <p>{text}</p>
      {onRetry &&
        (isByHand ? <Button {...buttonProps} onPress={onRetry} /> : <RetryButton {...buttonProps} onRetry={onRetry} />)}
    </div>
  );
});
