import { observer } from 'mobx-react-lite';
import { ObjectRow } from '../../../../controls/ObjectRow';
import { showObject } from '../../../../controls/showObject';
import { useNavigator } from '../../../../ui/navigation/page';
import { Section } from '../../../../ui/rows/Section';
import type { ConnectedDevice } from './connectedDevices';

/** Devices with what is said of each; a tap opens one. */
export const DeviceCard = observer(function DeviceCard({ devices }: { devices: readonly ConnectedDevice[] }) {
  const navigator = useNavigator();
  return (
    <Section look="card">
      {devices.map(({ device, details }) => (
        <ObjectRow
          key={device.id}
          object={device}
          description={details}
          onPress={() => void showObject(navigator, device)}
        />
      ))}
    </Section>
  );
});
