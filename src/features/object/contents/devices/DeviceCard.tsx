/*
 * Draws one card with a row for each device, or a text if there are none. The caller decides which
 * devices and details appear; a press hands the device to showObject together with the page's
 * navigator.
 */
import { observer } from 'mobx-react-lite';
import { ObjectLine } from '../../../../controls/ObjectLine';
import { ObjectLines } from '../../../../controls/ObjectLines';
import { showObject } from '../../../../controls/showObject';
import { useNavigator } from '../../../../ui/navigation/page';
import { Section } from '../../../../ui/rows/Section';
import type { ConnectedDevice } from './connectedDevices';
import styles from './ConnectedDevices.module.css';

interface DeviceCardProps {
  /**
   * The device ids serve as React keys, so a device should appear once per card.
   */
  devices: readonly ConnectedDevice[];
  emptyText: string;
}

/** Devices with their details. A tap opens one. */
export const DeviceCard = observer(function DeviceCard({ devices, emptyText }: DeviceCardProps) {
  // Taken here because a hook cannot be called inside the press handlers.
  const navigator = useNavigator();
  return (
    <ObjectLines>
      <div className={styles.card}>
        <Section look="card">
          {devices.map(({ device, details }) => (
            <ObjectLine
              key={device.id}
              object={device}
              details={details}
              onPress={() => void showObject(navigator, device)}
            />
          ))}
          {!devices.length && <p className={styles.empty}>{emptyText}</p>}
        </Section>
      </div>
    </ObjectLines>
  );
});
