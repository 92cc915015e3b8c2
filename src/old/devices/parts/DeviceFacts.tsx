import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { deviceAddressLabel, deviceIdentTitle, extAddressLabel } from '../../../core/model/old/deviceAddress';
import { isKind, kindName } from '../../../core/model/old/kinds';
import { DeviceRecord } from '../../../core/model/old/records/devices';
import { SystemRecord } from '../../../core/model/old/records/systems';
import { translate } from '../../../core/texts/translate';
import styles from './DeviceFacts.module.css';

type Fact = [label: string, value: string | undefined];

/** An object's kind, controller, address and ids, as plain text at the end of its page. */
export const DeviceFacts = observer(function DeviceFacts({ holder }: HolderProps) {
  const { record } = holder;
  const controllerFacts: Fact[] =
    record instanceof SystemRecord
      ? [['S/N', record.ident ?? record.systemIdent]]
      : [
          ['Controller', record.systemName],
          ['S/N', record.systemIdent],
        ];
  const missingValue = isKind(record, 'touchKey') ? '' : translate('wait...');
  const groups = [controllerFacts, ...(record instanceof DeviceRecord ? deviceFacts(record) : [])];
  return (
    <section className={styles.facts}>
      <h2>{kindName(record)}</h2>
      {groups.map((facts, at) => (
        <div key={at}>
          {facts.map(([label, value]) => (
            <p key={label}>
              {translate(label)}: <b>{value || missingValue}</b>
            </p>
          ))}
        </div>
      ))}
    </section>
  );
});

/** The kinds that have an address, but no id. */
const kindsWithoutId = ['mixingUnit', 'pwmAdapter', 'voltageAdapter'] as const;

/** A device's address with its id, and what else its kind has. */
function deviceFacts(device: DeviceRecord): Fact[][] {
  if (isKind(device, 'touchKey')) return [keyFacts(device)];
  const isOnBus = isKind(device, 'modbusThermostat');
  const address: Fact = ['Address', isOnBus ? extAddressLabel(device) : deviceAddressLabel(device)];
  if (isKind(device, 'counter'))
    return [[address], [['Тип', readJsonPath(['info', 'hw_version'], device.json, 'text')]]];
  if (kindsWithoutId.some((kind) => isKind(device, kind))) return [[address]];
  return [[address, ['id', deviceIdentTitle(device) ?? device.ident]]];
}

/** The facts of a touch-memory key, which its controller stores in a numbered cell. */
function keyFacts({ ident, channelIndex }: DeviceRecord): Fact[] {
  return [
    ['ID', ident],
    [channelIndex === 0 ? 'Master key' : 'User key', `${translate('Cell')} ${channelIndex ?? ''}`],
  ];
}
