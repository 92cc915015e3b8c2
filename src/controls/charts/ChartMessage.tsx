import { Spinner } from '../../ui/basics/Spinner';
import { RetryButton } from '../../ui/states/RetryButton';
import styles from './ChartMessage.module.css';

interface ChartMessageProps {
  text: string;
  isLoading: boolean;
  /** For a failure. */
  onRetry?: () => void;
  /** Begins the names of text and button. */
  id: string;
}

/** Lies over what is drawn, which stays until something newer has come. */
export function ChartMessage({ text, isLoading, onRetry, id }: ChartMessageProps) {
  return (
    <div className={styles.message} role="status">
      <div className={styles.banner}>
        {isLoading && <Spinner />}
        <span data-testid={`${id}.message`}>{text}</span>
        {onRetry && <RetryButton kind="text" onRetry={onRetry} id={`${id}.retry`} />}
      </div>
    </div>
  );
}
