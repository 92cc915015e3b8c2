import { observer } from 'mobx-react-lite';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { translate } from '../../../../core/texts/translate';
import { EmptyState } from '../../../../ui/states/EmptyState';
import { Skeleton } from '../../../../ui/states/Skeleton';
import { areChildrenLoading, connectedDevices } from './connectedDevices';
import styles from './ConnectedDevices.module.css';
import { DeviceCard } from './DeviceCard';

/** The devices connected to an object, in groups. */
export const ConnectedDevices = observer(function ConnectedDevices({ object }: { object: CloudObject }) {
  const groups = connectedDevices(object);
  if (!groups.length && areChildrenLoading(object)) return <Skeleton kind="list" />;
  if (!groups.length) return <EmptyState icon="qci-equipment" title={translate('No connected devices')} />;
  return (
    <div className={styles.groups}>
      {groups.map((devices, at) => (
        <DeviceCard key={at} devices={devices} />
      ))}
    </div>
  );
});
