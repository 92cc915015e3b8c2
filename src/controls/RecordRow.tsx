import { observer } from 'mobx-react-lite';
import { deviceAddressLabel } from '../core/model/deviceAddress';
import { kindName, objectIcon } from '../core/model/kinds';
import type { ObjectRecord } from '../core/model/records/objectRecord';
import { PhoneUserRecord } from '../core/model/records/programmes';
import { Icon } from '../ui/icons/Icon';
import { CheckRow } from '../ui/rows/CheckRow';
import { Row } from '../ui/rows/Row';

interface RecordRowProps {
  record: ObjectRecord;
  /** Makes it a row to tick. */
  isChosen?: boolean;
  /** Hangs it on the line from the controller above, or ends that line. */
  branch?: 'on' | 'end';
  /** Shows the name with all that tells the object from others. */
  hasLongName?: boolean;
  onPress?: () => void;
}

/** An object of the old cabinet in a list: what it is, and where it is connected. */
export const RecordRow = observer(function RecordRow({ record, isChosen, onPress }: RecordRowProps) {
  const id = `object.${record.id}`;
  if (record instanceof PhoneUserRecord)
    return <Row title={record.name} value={record.phone} onPress={onPress} id={id} />;
  // A record that no cloud knows is nothing but its name.
  const content = { title: record.name, value: record.id < 0 ? '' : (deviceAddressLabel(record) ?? kindName(record)) };
  if (isChosen !== undefined)
    return <CheckRow {...content} isChecked={isChosen} onChange={() => onPress?.()} id={id} />;
  return <Row {...content} leading={<Icon name={objectIcon(record) ?? ''} />} onPress={onPress} id={id} />;
});
