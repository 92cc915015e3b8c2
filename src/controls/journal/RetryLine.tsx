import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import styles from './journal.module.css';

interface RetryLineProps {
  text: string;
  onRetry: () => void;
  id?: string;
}

/** Stands where rows are missing. */
export function RetryLine({ text, onRetry, id = 'journal.retry' }: RetryLineProps) {
  return (
    <div className={styles.failure} role="alert">
      <p>
        {translate('Error')}
        <span>{text}</span>
      </p>
      <Button kind="pill" label={translate('Retry')} onPress={onRetry} id={id} />
    </div>
  );
}
