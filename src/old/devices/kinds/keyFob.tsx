import { observer } from 'mobx-react-lite';
import { pickRecord } from '../../../controls/old/pickRecord';
import type { HolderProps } from '../../../controls/old/showRecord';
import { idOrDelete } from '../../../core/api/old/commands';
import type { JsonMap } from '../../../core/json/json';
import { sensorReactionType } from '../../../core/model/old/kinds';
import { linkedRecord } from '../../../core/model/old/records/parse';
import { translate } from '../../../core/texts/translate';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { DeviceFacts } from '../parts/DeviceFacts';
import { General } from '../parts/General';
import { ObjectHead } from '../parts/ObjectHead';
import { StateHead } from '../parts/StateHead';

/** A key fob, whose third button can switch an output. */
export default observer(function KeyFob({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const { record } = holder;
  const switchedDevice = linkedRecord(record, 'config', 'device');
  const title = translate('Third button handle');

  const pickDevice = async () => {
    const pickedDevices = await pickRecord(navigator, {
      list: 'list_3x_automatic_device_objects',
      params: { id_system: String(record.systemId), for_object_type: String(sensorReactionType) },
      title,
      chosen: switchedDevice && [switchedDevice],
      clearLabel: switchedDevice && translate('Free the button'),
    });
    if (!pickedDevices) return;
    const [device] = pickedDevices;
    const params: JsonMap = { trinket_id_object: record.id, device_id_object: idOrDelete(device) };
    await holder.changeBy({ 'config.device': device?.json ?? null }, () =>
      app.oldCabinet.legacyRequest('task/set_id_device_to_trinket_3x_system', { params }),
    );
  };
  return (
    <>
      <StateHead holder={holder} id="keyFob.state" />
      <ObjectHead holder={holder} hidesState />
      <General holder={holder} />
      <Section title={translate('Handle')} look="card">
        <Row
          title={title}
          value={switchedDevice?.name ?? translate('Select')}
          onPress={() => void pickDevice()}
          needsConnection
          id="keyFob.device"
        />
      </Section>
      <DeviceFacts holder={holder} />
    </>
  );
});
