import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { deviceFault } from '../../../core/model/old/deviceFault';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { writeDecimal } from '../../../ui/fields/number';
import { Icon } from '../../../ui/icons/Icon';
import { Section } from '../../../ui/rows/Section';
import styles from './DeviceState.module.css';
import { type Reading, Readings } from './Readings';

interface DeviceStateProps extends HolderProps {
  values: readonly Reading[];
}

/** The current readings of an adapter or a mixer, and whether it has a fault. */
export const DeviceState = observer(function DeviceState({ holder, values }: DeviceStateProps) {
  const fault = deviceFault(holder.record);
  const noFault = fault && !fault.isFault ? [{ label: fault.text, value: <Icon name="check" size={30} /> }] : [];
  return (
    <Section look="card">
      <div className={styles.live}>
        <Readings values={[...values, ...noFault]} isDense={!fault?.isFault} />
      </div>
      {fault?.isFault && <p className={styles.fault}>{fault.text}</p>}
    </Section>
  );
});

/** Writes a number from a device's state, or "--" while it isn't reported. */
export function reportedNumber({ json }: ObjectRecord, key: string): string {
  const value = readJsonPath(['state', key], json, 'number');
  return value === undefined ? '--' : writeDecimal(value);
}
