import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { EmptyState } from '../../ui/states/EmptyState';

/** In place of an object that couldn't be loaded. */
export const LoadFailure = observer(function LoadFailure({ failure }: { failure: unknown }) {
  const { access } = useApp();
  return (
    <div role="alert" data-testid="object.error">
      <EmptyState icon="qelvo-icon-cloud-slash" title={translate('Error')} hint={access.failureText(failure)} />
    </div>
  );
});
