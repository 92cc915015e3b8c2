import { observer } from 'mobx-react-lite';
import { objectIcon } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { Icon } from '../../../ui/icons/Icon';
import { useHeading } from '../../../ui/navigation/page';
import styles from './ObjectTitle.module.css';

interface ObjectTitleProps {
  record: ObjectRecord;
  name: string;
}

/** An object's icon and name, for the bar of its page. */
export const ObjectTitle = observer(function ObjectTitle({ record, name }: ObjectTitleProps) {
  useHeading(name);
  const icon = objectIcon(record);
  return (
    <h1 className={styles.title}>
      {icon && <Icon name={icon} size={25} />}
      <span>{name}</span>
    </h1>
  );
});
