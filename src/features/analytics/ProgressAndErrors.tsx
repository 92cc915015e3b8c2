import { observer } from 'mobx-react-lite';
import type { PagedList } from '../../core/lists/pagedList';
import type { Loading } from '../../core/loading';
import type { TaskRunner } from '../../core/taskRunner';
import { useApp } from '../../ui/appContext';
import { ErrorBox } from '../../ui/states/ErrorBox';
import { ProgressLine } from '../../ui/states/ProgressLine';
import styles from './analytics.module.css';

export interface ProgressAndErrorsProps {
  source: Loading<unknown> | PagedList<unknown>;
  work: TaskRunner;
}

export const isLoading = (source: ProgressAndErrorsProps['source']) =>
  'items' in source ? source.isLoading : source.state === 'loading';

/** The progress and the failures of loading and changes, above the content. */
export const ProgressAndErrors = observer(function ProgressAndErrors({
  source,
  work,
  onRetry,
}: ProgressAndErrorsProps & { onRetry?: () => void }) {
  const { access } = useApp();
  const isList = 'items' in source;
  // A failed next page is shown at the end of the list.
  const loadFailure = isList ? !source.isMoreMissing && source.failure : source.state === 'failed' && source.error;
  // While its first page loads, a list shows a skeleton instead.
  const isBusy = isLoading(source) && (!isList || source.isLoaded);
  const load = onRetry ?? (() => void (isList ? source.retry() : source.load()));
  const textOf = (failure: unknown) => (failure ? access.failureText(failure) : '');
  const [workText, loadText] = [textOf(work.failure), textOf(loadFailure)];
  return (
    <>
      <ProgressLine isBusy={isBusy || work.isRunning} />
      {(!!workText || !!loadText) && (
        <div className={styles.errors}>
          {!!workText && workText !== loadText && <ErrorBox text={workText} />}
          {!!loadText && <ErrorBox text={loadText} onRetry={load} retryId="analytics.retry" />}
        </div>
      )}
    </>
  );
});
