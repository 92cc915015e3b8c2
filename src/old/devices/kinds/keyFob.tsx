import { observer } from 'mobx-react-lite';
import { pickRecord } from '../../../controls/old/pickRecord';
import type { HolderProps } from '../../../controls/showRecord';
import { idOrDelete } from '../../../core/api/commands';
import type { JsonMap } from '../../../core/json/json';
import { linkedRecord } from '../../../core/model/records/parse';
import { translate } from '../../../core/texts/translate';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { DeviceFacts } from '../parts/DeviceFacts';
import { General } from '../parts/General';
import { ObjectHead } from '../parts/ObjectHead';

/** The kind of programme whose outputs are offered for the button. */
const sensorReaction = '32771';

/** A key fob, whose third button can switch an output. */
export default observer(function KeyFob({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const { record } = holder;
  const driven = linkedRecord(record, 'config', 'device');
  const title = translate('Third button handle');

  const choose = async () => {
    const chosen = await pickRecord(navigator, {
      list: 'list_3x_automatic_device_objects',
      params: { id_system: String(record.systemId), for_object_type: sensorReaction },
      title,
      chosen: driven && [driven],
      clear: driven && translate('Free the button'),
    });
    if (!chosen) return;
    const [device] = chosen;
    const params: JsonMap = { trinket_id_object: record.id, device_id_object: idOrDelete(device) };
    await holder.changeBy({ 'config.device': device?.json ?? null }, () =>
      app.oldCabinet.legacyRequest('task/set_id_device_to_trinket_3x_system', { params }),
    );
  };
  return (
    <>
      <ObjectHead holder={holder} />
      <General holder={holder} />
      <Section title={translate('Handle')} look="card">
        <Row
          title={title}
          value={driven?.name ?? translate('Select')}
          onPress={() => void choose()}
          needsConnection
          id="keyFob.device"
        />
      </Section>
      <DeviceFacts holder={holder} />
    </>
  );
});
