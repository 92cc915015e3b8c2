import { observer } from 'mobx-react-lite';
import type { PagedList } from '../../core/lists/pagedList';
import type { Loading } from '../../core/loading';
import type { TaskRunner } from '../../core/taskRunner';
import { useApp } from '../../ui/appContext';
import { ErrorBox } from '../../ui/states/ErrorBox';
import { ProgressLine } from '../../ui/states/ProgressLine';
import styles from './analytics.module.css';

type Source = Loading<unknown> | PagedList<unknown>;

export interface ProgressAndErrorsProps {
  source: Source;
  work: TaskRunner;
}

/** Describes the loading of a page and that of a list in the same terms. */
export function loadStateOf(source: Source) {
  if ('items' in source)
    return {
      isLoading: source.isLoading,
      // While its first page loads, a list shows a skeleton instead.
      hasProgressLine: source.isLoading && source.isLoaded,
      // A failed next page is shown at the end of the list.
      failure: source.isMoreMissing ? undefined : source.failure,
      retry: () => source.retry(),
    };
  const isLoading = source.state === 'loading';
  return {
    isLoading,
    hasProgressLine: isLoading,
    failure: source.state === 'failed' ? source.error : undefined,
    retry: () => source.load(),
  };
}

/** The progress of loading and changes, and the failure of the last change or else of the loading, above the content. */
export const ProgressAndErrors = observer(function ProgressAndErrors({
  source,
  work,
  onRetry,
}: ProgressAndErrorsProps & { onRetry?: () => void }) {
  const { access } = useApp();
  const { hasProgressLine, failure, retry } = loadStateOf(source);
  const textOf = (reason: unknown) => (reason ? access.failureText(reason) : '');
  const loadText = textOf(failure);
  const text = textOf(work.failure) || loadText;
  return (
    <>
      <div className={styles.progress}>
        <ProgressLine isBusy={hasProgressLine || work.isRunning} />
      </div>
      {!!text && (
        <div className={styles.errors}>
          <ErrorBox
            text={text}
            onRetry={loadText ? (onRetry ?? (() => void retry())) : undefined}
            retryId="analytics.retry"
          />
        </div>
      )}
    </>
  );
});
