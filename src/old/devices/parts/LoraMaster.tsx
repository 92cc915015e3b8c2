import { observer } from 'mobx-react-lite';
import { type HolderProps, showRecord } from '../../../controls/old/showRecord';
import { bind } from '../../../core/bound';
import type { Json } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import { isKind, objectIcon } from '../../../core/model/old/kinds';
import { DeviceRecord, interfaceGroups } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { linkedRecords } from '../../../core/model/old/records/parse';
import { translate } from '../../../core/texts/translate';
import { pickOption } from '../../../ui/choices/pickOption';
import { useNavigator } from '../../../ui/navigation/page';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import styles from './LoraMaster.module.css';
import { sensorCommand } from './sensorSetting';

const loraPort = 11;
const noAdapter = 255;

/**
 * The LoRa adapter that connects a device to its controller, chosen by the controller or by the user, and all adapters
 * in range. Devices without LoRa show nothing, except thermostats, which always list the adapters.
 */
export const LoraMaster = observer(function LoraMaster({ holder }: HolderProps) {
  const { record } = holder;
  const isLora =
    record instanceof DeviceRecord && record.interfaceGroup === interfaceGroups.radio && record.port === loraPort;
  return (
    <>
      {isLora && <MasterSection holder={holder} />}
      {(isLora || isKind(record, 'thermostat')) && <AdaptersSection holder={holder} />}
    </>
  );
});

const MasterSection = observer(function MasterSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { record } = holder;
  const adapters = adaptersOf(record);
  const master = masterOf(record, adapters);

  const setMaster = (isAutomatic: boolean, adapter: ObjectRecord | undefined, localId: Json) => {
    const values = { 'config.device_master.auto': isAutomatic, 'config.device_master.local_id': localId };
    const choice = { auto: isAutomatic, id: adapter?.id ?? noAdapter };
    void holder.change(values, sensorCommand(record), { device_master: choice });
  };
  const automatic = bind(
    () => readJsonPath(['config', 'device_master', 'auto'], record.json, 'boolean') ?? false,
    (isOn) => setMaster(isOn, master, masterId(record) ?? null),
  );
  const chosenAdapter = bind<ObjectRecord>(
    () => master,
    (adapter) => setMaster(false, adapter, adapter.localId ?? null),
  );
  const title = translate('Мастер адаптер');
  const pickAdapter = async () => {
    const options = adapters.map(({ id, name }) => ({ value: id, label: name }));
    const id = await pickOption(navigator, { title, options, value: master?.id });
    return adapters.find((adapter) => adapter.id === id);
  };
  return (
    <Section title={translate('Master LoRa adapter')} look="card">
      <SwitchRow
        title={translate('Automatic selection')}
        bound={automatic}
        needsConnection
        id="device.master.automatic"
      />
      {!automatic.value && (
        <PickerRow
          title={title}
          value={master?.name ?? translate('Select')}
          bound={chosenAdapter}
          pick={pickAdapter}
          id="device.master"
        />
      )}
    </Section>
  );
});

const AdaptersSection = observer(function AdaptersSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { record } = holder;
  const adapters = adaptersOf(record);
  const master = masterOf(record, adapters);
  return (
    <Section title={translate('Адаптеры LoRa в зоне доступа устройства')} look="card">
      {adapters.map((adapter) => (
        <div key={adapter.id} className={styles.adapter} data-master={adapter === master || undefined}>
          <Row
            leading={objectIcon(adapter)}
            title={adapter.name}
            value={adapter === master && translate('Мастер адаптер')}
            onPress={() => void showRecord(navigator, adapter)}
            id={`device.adapter.${adapter.id}`}
          />
        </div>
      ))}
      {!adapters.length && <p className={styles.none}>{translate('Устройств нет')}</p>}
    </Section>
  );
});

/** The LoRa adapters in range of the device. */
const adaptersOf = (record: ObjectRecord) => linkedRecords(record, 'lk', 'devices') ?? [];

const masterId = ({ json }: ObjectRecord) => readJsonPath(['config', 'device_master', 'local_id'], json, 'integer');

function masterOf(record: ObjectRecord, adapters: readonly ObjectRecord[]): ObjectRecord | undefined {
  const id = masterId(record);
  return id === undefined ? undefined : adapters.find(({ localId }) => localId === id);
}
