import { observer } from 'mobx-react-lite';
import { objectStatusText } from '../../core/catalog/binding/status';
import { useHub } from '../../ui/appContext';
import { lazy } from '../../ui/navigation/lazy';
import { useHolder, useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';

const ObjectPage = lazy(() => import('../object/ObjectPage'));

/** The account's devices, as the cloud reports them. */
export default observer(function DevicesPage() {
  const { lists } = useHub();
  const navigator = useNavigator();
  const list = useHolder(() => {
    const devices = lists.objects('devices');
    return { devices, open: () => void devices.refresh(), close: () => devices.close() };
  }).devices;
  return (
    <PageFrame>
      <Section>
        {list.items.map((device) => (
          <Row
            key={device.id}
            title={device.name}
            value={objectStatusText(device)}
            onPress={() => void navigator.push(ObjectPage, { id: device.id, kind: 1 }, { title: device.name })}
          />
        ))}
      </Section>
    </PageFrame>
  );
});
