import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { RetryButton } from '../../ui/states/RetryButton';
import type { Relation } from './relation';

/** Beside an error message: loads the friend or technician again, if that has failed. */
export const ReloadButton = observer(function ReloadButton({ relation, id }: { relation: Relation; id: string }) {
  const { work, loading } = relation;
  if (loading.state !== 'failed') return null;
  // "Retry" would seem to repeat an answer that has failed.
  const label = work.failure === undefined ? undefined : translate('Refresh');
  return <RetryButton kind="plain" label={label} onRetry={() => void relation.reload()} id={id} />;
});
