import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { deviceAddressLabel } from '../../core/model/deviceAddress';
import { isKind, kindName, objectIcon } from '../../core/model/kinds';
import { DeviceRecord } from '../../core/model/records/devices';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import { PhoneUserRecord } from '../../core/model/records/programmes';
import { SystemRecord } from '../../core/model/records/systems';
import { translate } from '../../core/texts/translate';
import { Icon } from '../../ui/icons/Icon';
import { CheckRow } from '../../ui/rows/CheckRow';
import { Row } from '../../ui/rows/Row';
import styles from './RecordRow.module.css';
import { StateName } from './StateName';

interface RecordRowProps {
  record: ObjectRecord;
  /** Of a thermostat that measures air and floor: what measures the floor. */
  floor?: ObjectRecord;
  /** Makes it a row to tick. */
  isChosen?: boolean;
  /** Marks it as the one that is chosen among others. */
  isSelected?: boolean;
  /** Hangs it on the line from the controller above, or ends that line. */
  branch?: 'on' | 'end';
  /** Stands behind the name: the controller that the object belongs to. */
  controller?: string;
  trailing?: ReactNode;
  onPress?: () => void;
}

/** An object of the old cabinet in a list: what it is, where it is connected, and how it is. */
export const RecordRow = observer(function RecordRow(props: RecordRowProps) {
  const { record, floor, isChosen, isSelected, branch, controller, onPress } = props;
  const id = `object.${record.id}`;
  if (record instanceof PhoneUserRecord)
    return <Row title={record.name} value={record.phone} onPress={onPress} id={id} />;
  const isKnown = record.id >= 0;
  const content = {
    title: (
      <>
        <ShareMark record={record} />
        {record.name}
        {controller && <span className={styles.system}> · {controller}</span>}
      </>
    ),
    // A record that no cloud knows is nothing but its name.
    value: isKnown && (floor ? <Climate air={record} floor={floor} /> : <StateName record={record} />),
    description: isKnown && detailsOf(record),
  };
  if (isChosen !== undefined)
    return <CheckRow {...content} isChecked={isChosen} onChange={() => onPress?.()} id={id} />;
  const icon = (
    <span className={styles.icon} data-branch={branch}>
      <Icon name={objectIcon(record) ?? ''} />
    </span>
  );
  const trailing = isSelected ? (
    <span className={styles.check}>
      <Icon name="check" size={20} />
    </span>
  ) : (
    props.trailing
  );
  return <Row {...content} {...{ trailing, isSelected, onPress, id }} leading={icon} />;
});

/** Where nothing but the terminal tells a device from others. */
const groupsWithoutIdent = [0, 3, 4, 5];

/** What tells an object from others of its name. */
function detailsOf(record: ObjectRecord): string {
  if (record instanceof DeviceRecord) {
    const ident = groupsWithoutIdent.includes(record.interfaceGroup ?? -1) ? undefined : record.ident;
    return [deviceAddressLabel(record) ?? kindName(record), ident].filter(Boolean).join(' · ');
  }
  if (record instanceof SystemRecord) return record.ident ?? record.systemIdent ?? '';
  return [kindName(record), isKind(record, 'programme') && record.systemIdent].filter(Boolean).join(' · ');
}

const shareIcons: Readonly<Record<number, string>> = { 2: 'share_icon_down', 3: 'share_icon_up' };

/** Whether others use the object, or another owns it. */
function ShareMark({ record: { shareStatus } }: { record: ObjectRecord }) {
  const icon = shareIcons[shareStatus ?? 0];
  return (
    icon && (
      <span className={styles.share}>
        <Icon name={`assets/icons/${icon}.svg`} size={14} />
      </span>
    )
  );
}

function Climate({ air, floor }: { air: ObjectRecord; floor: ObjectRecord }) {
  return (
    <span className={styles.climate}>
      <span>
        {translate('Возд: ')}
        <StateName record={air} />
      </span>
      <span>
        {translate('Пол: ')}
        {floor.stateName.trim() ? <StateName record={floor} /> : '--'}
      </span>
    </span>
  );
}
