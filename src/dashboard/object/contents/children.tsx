import { observer } from 'mobx-react-lite';
import { translate } from '../../../core/texts/translate';
import { EmptyState } from '../../../ui/states/EmptyState';
import type { TabProps } from '../contents';
import { childrenOf } from '../tabs';
import styles from './children.module.css';
import { Circuits } from './circuits/Circuits';
import { connectedDevices } from './devices/connectedDevices';
import { DeviceCard } from './devices/DeviceCard';

/** What belongs to an object: the circuits of a heating system, else its devices. */
export default observer(function Children({ object }: TabProps) {
  if (childrenOf(object.type) === 'circuits') return <Circuits object={object} />;
  const groups = connectedDevices(object);
  if (!groups.length) return <EmptyState icon="qci-equipment" title={translate('No connected devices')} />;
  return (
    <div className={styles.groups}>
      {groups.map((devices, at) => (
        <DeviceCard key={at} devices={devices} />
      ))}
    </div>
  );
});
