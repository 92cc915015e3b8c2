import { observer } from 'mobx-react-lite';
import { failureCode, notFound } from '../../core/api/errors';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { EmptyState } from '../../ui/states/EmptyState';
import { useWhenConnected } from '../../ui/useWhenConnected';
import type { PageObject } from './pageObject';

/** Shown in place of an object that couldn't be loaded. Retries once the server can be reached again. */
export const LoadFailure = observer(function LoadFailure({ page }: { page: PageObject }) {
  const { access } = useApp();
  useWhenConnected(page.retry);
  const isGone = failureCode(page.failure) === notFound;
  return (
    <div role="alert" data-testid="object.error">
      <EmptyState
        icon={isGone ? 'qci-cube' : 'qelvo-icon-cloud-slash'}
        title={translate('Error')}
        hint={isGone ? translate('object.isGone') : access.failureText(page.failure)}
      />
    </div>
  );
});
