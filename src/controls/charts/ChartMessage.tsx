import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { Spinner } from '../../ui/basics/Spinner';
import { useWhenConnected } from '../../ui/useWhenConnected';
import styles from './ChartMessage.module.css';

interface ChartMessageProps {
  text: string;
  isLoading: boolean;
  /** For a failure; called too once a lost connection is back. */
  onRetry?: () => void;
  /** Begins the names of text and button. */
  id: string;
}

/** Lies over what is drawn, which stays until something newer has come. */
export function ChartMessage({ text, isLoading, onRetry, id }: ChartMessageProps) {
  useWhenConnected(() => onRetry?.());
  return (
    <div className={styles.message} role="status">
      <div className={styles.banner}>
        {isLoading && <Spinner />}
        <span data-testid={`${id}.message`}>{text}</span>
        {onRetry && <Button kind="text" label={translate('Retry')} onPress={onRetry} id={`${id}.retry`} />}
      </div>
    </div>
  );
}
