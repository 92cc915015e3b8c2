/*
 * Draws a card with a heading for each group of devices that connectedDevices finds.
 */
import { observer } from 'mobx-react-lite';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { translate } from '../../../../core/texts/translate';
import { Skeleton } from '../../../../ui/states/Skeleton';
import { areChildrenLoading, connectedDevices } from './connectedDevices';
import styles from './ConnectedDevices.module.css';
import { DeviceCard } from './DeviceCard';

/** The devices connected to an object, in groups. */
export const ConnectedDevices = observer(function ConnectedDevices({ object }: { object: CloudObject }) {
  const groups = connectedDevices(object);
  // Groups already known are shown at once, even while other devices load. With no groups and
  // nothing left to load, the single empty group below still draws a heading and a card with the
  // empty text.
  if (!groups.length && areChildrenLoading(object)) return <Skeleton kind="list" />;
  return (
    <div className={styles.groups}>
      {(groups.length ? groups : [[]]).map((devices, at) => (
        <div key={at}>
          <h2 className={styles.heading}>{translate('Connected devices')}</h2>
          <DeviceCard devices={devices} emptyText={translate('No connected devices')} />
        </div>
      ))}
    </div>
  );
});
