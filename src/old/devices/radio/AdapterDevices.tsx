import { observer } from 'mobx-react-lite';
import { askToRemove } from '../../../controls/old/askToRemove';
import { type HolderProps, showRecord } from '../../../controls/old/showRecord';
import { logLine } from '../../../core/log/logLine';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { linkedRecords } from '../../../core/model/old/records/parse';
import { holderOf } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { Icon } from '../../../ui/icons/Icon';
import { SwipeRow } from '../../../ui/lists/SwipeRow';
import { lazy } from '../../../ui/navigation/lazy';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { RadioRow } from './RadioRow';

const PortGuidePage = lazy(() => import('../adding/PortGuidePage'));

/** The devices in range of a LoRa adapter. */
export const AdapterDevices = observer(function AdapterDevices({ holder }: HolderProps) {
  const services = useServices();
  const devices = linkedRecords(holder.record, 'lk', 'devices') ?? [];
  const remove = async (device: ObjectRecord) => {
    if (!(await askToRemove(services, holderOf(services.hub.objects, device)))) return;
    await holder.reload().catch((failure: unknown) => logLine(`Adapter not reloaded: ${failure}`));
  };
  const add = (
    <Row
      leading={<Icon name="plus" size={22} />}
      title={translate('Add device')}
      onPress={() => void services.navigator.push(PortGuidePage, { port: 'adapter', record: holder.record })}
      id="adapter.add"
    />
  );
  return (
    <Section title={translate('Устройства в зоне доступа адаптера')} look="card">
      {devices.length > 0 && add}
      {devices.map((device) => (
        <SwipeRow
          key={device.id}
          actions={[
            {
              label: translate('Remove'),
              icon: 'qelvo-icon-trash-can',
              isDestructive: true,
              onPress: () => void remove(device),
              id: `radio.${device.id}.remove`,
            },
          ]}
        >
          <RadioRow record={device} isLora onPress={() => void showRecord(services.navigator, device)} />
        </SwipeRow>
      ))}
      {add}
    </Section>
  );
});
