import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { catalogIfLoaded } from '../../core/catalog/catalog';
import type { EventObject } from '../../core/model/journalEvent';
import { typeCode } from '../../core/model/typeCode';
import { Icon } from '../../ui/icons/Icon';
import { useNavigator } from '../../ui/navigation/page';
import { showObject } from '../showObject';
import styles from './journal.module.css';

interface EventObjectLinkProps {
  object: EventObject;
  iconSize: number;
}

/** A link to the object that an event concerns. */
export const EventObjectLink = observer(function EventObjectLink({ object, iconSize }: EventObjectLinkProps) {
  const navigator = useNavigator();
  const { id, type, name } = object;
  const icon = type ? catalogIfLoaded()?.iconOf(type) : undefined;
  const kind = type ? typeCode(type).kind : undefined;
  return (
    <Button className={styles.link!} onPress={() => void showObject(navigator, { id, kind })}>
      {icon && <Icon name={icon} size={iconSize} />}
      <span>{name}</span>
      <Icon name="forward" size={16} />
    </Button>
  );
});
