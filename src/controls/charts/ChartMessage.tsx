import { Spinner } from '../../ui/basics/Spinner';
import { RetryButton } from '../../ui/states/RetryButton';
import styles from './ChartMessage.module.css';

interface ChartMessageProps {
  text: string;
  isLoading: boolean;
  onRetry?: () => void;
  /** Prefix of the test ids. */
  id: string;
}

/** A message over a chart, which keeps its old data until new data has loaded. */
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
