import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import styles from './ErrorBox.module.css';
import { RetryButton } from './RetryButton';

interface ErrorBoxProps {
  text: string;
  /** Asks for it again, also by itself once a lost connection is back. */
  onRetry?: () => void;
  retryId?: string;
  /** Not by itself: the user would lose something by it. */
  isByHand?: boolean;
}

/** A failure in place of what it has kept from coming. */
export const ErrorBox = observer(function ErrorBox({ text, onRetry, retryId, isByHand }: ErrorBoxProps) {
  const look = { kind: 'plain', label: translate('Refresh'), id: retryId } as const;
  return (
    <div className={styles.box} role="alert">
      <p>{text}</p>
      {onRetry && (isByHand ? <Button {...look} onPress={onRetry} /> : <RetryButton {...look} onRetry={onRetry} />)}
    </div>
  );
});
