import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { deviceAddressLabel } from '../../core/model/old/deviceAddress';
import { isKind, kindName, objectIcon } from '../../core/model/old/kinds';
import { DeviceRecord } from '../../core/model/old/records/devices';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { PhoneUserRecord } from '../../core/model/old/records/programmes';
import { SystemRecord } from '../../core/model/old/records/systems';
import { translate } from '../../core/texts/translate';
import { Icon } from '../../ui/icons/Icon';
import { CheckRow } from '../../ui/rows/CheckRow';
import { Row } from '../../ui/rows/Row';
import styles from './RecordRow.module.css';
import { StateName } from './StateName';

interface RecordRowProps {
  record: ObjectRecord;
  /** The floor sensor of a thermostat that measures both air and floor. */
  floor?: ObjectRecord;
  /** Whether the check box is ticked; if undefined, there is none. */
  isChosen?: boolean;
  /** Whether the row is the list's current choice. */
  isSelected?: boolean;
  /** Draws the line from the controller above; "end" for its last row. */
  branch?: 'on' | 'end';
  /** The name of the object's controller, shown after the object's own. */
  controller?: string;
  trailing?: ReactNode;
  onPress?: () => void;
}

/** An object of the old cabinet in a list: its name, connection and state. */
export const RecordRow = observer(function RecordRow(props: RecordRowProps) {
  const { record, floor, isChosen, isSelected, branch, controller, onPress } = props;
  const id = `object.${record.id}`;
  if (record instanceof PhoneUserRecord)
    return <Row title={record.name} value={record.phone} onPress={onPress} id={id} />;
  const isInCloud = record.id >= 0;
  // A programme's state often changes. The number is beside the name, so that a longer state doesn't make the row higher.
  const isProgramme = isKind(record, 'programme');
  const port = record instanceof DeviceRecord && (
    <code className={styles.port}>{deviceAddressLabel(record) ?? kindName(record)}</code>
  );
  const ident = <code className={styles.ident}>{identOf(record)}</code>;
  const content = {
    title: (
      <>
        <ShareMark record={record} />
        {record.name}
        {controller && <span className={styles.system}> · {controller}</span>}
      </>
    ),
    value: isInCloud && (isProgramme ? ident : port),
    // A record that the cloud doesn't know is only a name.
    description: isInCloud && (
      <span className={styles.state}>
        {floor ? <Climate air={record} floor={floor} /> : <StateName record={record} />}
        {!isProgramme && ident}
      </span>
    ),
  };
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
  return (
    <div className={styles.row} data-selected={isChosen || isSelected || undefined}>
      {isChosen === undefined ? (
        <Row {...content} {...{ trailing, isSelected, onPress, id }} leading={icon} />
      ) : (
        <CheckRow {...content} icon={objectIcon(record)} isChecked={isChosen} onChange={() => onPress?.()} id={id} />
      )}
    </div>
  );
});

/** Interface groups whose devices differ only by their terminal. */
const groupsWithoutIdent = [0, 3, 4, 5];

/** The number that distinguishes objects of the same name; for a programme, that of its controller. */
function identOf(record: ObjectRecord): string | undefined {
  if (isKind(record, 'programme')) return record.systemIdent;
  if (record instanceof SystemRecord) return record.ident ?? record.systemIdent;
  if (!(record instanceof DeviceRecord)) return kindName(record);
  return groupsWithoutIdent.includes(record.interfaceGroup ?? -1) ? undefined : record.ident;
}

const shareIcons: Readonly<Record<number, string>> = { 2: 'share_icon_down', 3: 'share_icon_up' };

/** Marks an object that the user shares, or that is shared with him. */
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
