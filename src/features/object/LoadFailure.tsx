import { observer } from 'mobx-react-lite';
import { failureCode, notFound } from '../../core/api/errors';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { EmptyState } from '../../ui/states/EmptyState';
import type { PageObject } from './pageObject';

/** Shown in place of an object that couldn't be loaded. */
export const LoadFailure = observer(function LoadFailure({ page }: { page: PageObject }) {
  const { access } = useApp();
  const isGone = failureCode(page.failure) === notFound;
  return (
    <div role="alert" data-testid="object.error">
      <EmptyState
        icon={isGone ? 'qci-cube' : 'qelvo-icon-cloud-slash'}
        title={translate('Error')}
        hint={isGone ? translate('object.isGone') : access.failureText(page.failure)}
        onRetry={isGone ? undefined : page.retry}
      />
    </div>
  );
});
