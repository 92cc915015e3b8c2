import { observer } from 'mobx-react-lite';
import { StateName } from '../../../controls/old/StateName';
import { readJsonPath } from '../../../core/json/read';
import { objectIcon } from '../../../core/model/old/kinds';
import { DeviceRecord } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import { Row } from '../../../ui/rows/Row';
import { PowerLevel } from '../parts/PowerLevel';

interface RadioRowProps {
  record: ObjectRecord;
  /** Whether a LoRa adapter has found the device. */
  isLora?: boolean;
  onPress?: () => void;
}

/** A device that is connected by radio, with its state and signal strength. */
export const RadioRow = observer(function RadioRow({ record, isLora, onPress }: RadioRowProps) {
  const { json } = record;
  const read = (key: string) => readJsonPath([key], json, 'text');
  const address = read('addr');
  const level = readJsonPath(['percent_level'], json, 'integer');
  const strength = readJsonPath(['signal_level'], json, 'integer');
  const ident = (record instanceof DeviceRecord && record.ident) || read('ident');
  const facts = [
    address && `${translate('Connection: ')}${isLora ? 'L' : 'W'}${address}`,
    [level !== undefined && `${level} %`, strength !== undefined && `${strength} dB`].filter(Boolean).join(' / '),
    ident && `S/N: ${ident}`,
  ];
  return (
    <Row
      leading={objectIcon(record)}
      title={record.name}
      value={record.stateName.trim() && <StateName record={record} />}
      trailing={isLora && <PowerLevel level={readJsonPath(['battery_charge'], json, 'integer')} />}
      description={facts.filter(Boolean).join(' · ')}
      onPress={onPress}
      id={`radio.${record.id}`}
    />
  );
});
