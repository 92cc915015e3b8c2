import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useHub } from '../../ui/appContext';
import { Badge } from '../../ui/basics/Badge';

/** A dot while a request from a friend or technician is pending. */
export const IncomingMark = observer(function IncomingMark() {
  const { friends = 0, technicians = 0 } = useHub().accountFeed.access;
  if (friends + technicians === 0) return null;
  return (
    <span role="img" aria-label={translate('Access incoming requests')}>
      <Badge id="settings.trusted-users.notification" />
    </span>
  );
});
