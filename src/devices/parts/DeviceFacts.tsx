import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../controls/showRecord';
import { readJsonPath } from '../../core/json/read';
import { deviceAddressLabel, deviceIdentTitle, extAddressLabel } from '../../core/model/deviceAddress';
import { isKind, kindName } from '../../core/model/kinds';
import { DeviceRecord } from '../../core/model/records/devices';
import { SystemRecord } from '../../core/model/records/systems';
import { translate } from '../../core/texts/translate';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';

/** What the object is, and where it is found. */
export const DeviceFacts = observer(function DeviceFacts({ holder }: HolderProps) {
  const { record } = holder;
  const facts: [label: string, value: string | undefined][] =
    record instanceof SystemRecord
      ? [['S/N', record.systemIdent ?? record.ident]]
      : [
          ['Controller', record.systemName],
          ['S/N', record.systemIdent],
          ...(record instanceof DeviceRecord ? deviceFacts(record) : []),
        ];
  return (
    <Section title={kindName(record)} look="card">
      {facts.map(([label, value]) => (
        <Row key={label} title={translate(label)} value={value || translate('wait...')} />
      ))}
    </Section>
  );
});

const addressed = ['mixerDrive', 'pwmAdapter', 'voltageAdapter', 'counter'] as const;

function deviceFacts(device: DeviceRecord): [string, string | undefined][] {
  if (isKind(device, 'touchKey')) return keyFacts(device);
  const isOnBus = isKind(device, 'modbusThermostat');
  const facts: [string, string | undefined][] = [
    ['Address', isOnBus ? extAddressLabel(device) : deviceAddressLabel(device)],
  ];
  if (isKind(device, 'counter')) facts.push(['Тип', readJsonPath(['info', 'hw_version'], device.json, 'text')]);
  if (!addressed.some((kind) => isKind(device, kind))) facts.push(['id', deviceIdentTitle(device)]);
  return facts;
}

/** A touch-memory key, which its controller keeps in a numbered cell. */
function keyFacts({ ident, channelIndex }: DeviceRecord): [string, string | undefined][] {
  return [
    ['id', ident],
    [channelIndex === 0 ? 'Master key' : 'User key', `${translate('Cell')} ${channelIndex ?? ''}`],
  ];
}
