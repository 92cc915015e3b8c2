import { observer } from 'mobx-react-lite';
import { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { type AccessTarget, isOwnTarget } from '../../core/model/old/trustedUser';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { translate } from '../../core/texts/translate';
import { Icon } from '../../ui/icons/Icon';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { showAccess } from './showAccess';

const sharedByUser = 3;

type AccessRowProps = { target: AccessTarget } | { holder: ObjectHolder };

/**
 * Opens the access rights of an object or project of the old cabinet. Names the owner if it is shared with the user.
 */
export const AccessRow = observer(function AccessRow(props: AccessRowProps) {
  const navigator = useNavigator();
  const target = 'holder' in props ? props.holder.record : props.target;
  const record = target instanceof ObjectRecord ? target : undefined;
  const isReceived = record && !isOwnTarget(record);
  const icon = isReceived
    ? 'assets/icons/share_icon_down.svg'
    : record?.shareStatus === sharedByUser && 'assets/icons/share_icon_up.svg';
  return (
    <Row
      title={translate('Access')}
      value={isReceived && record.ownerEmail}
      trailing={icon && <Icon name={icon} size={20} />}
      onPress={() => void showAccess(navigator, target)}
      id="object.access"
    />
  );
});
