import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { deviceAddressLabel, deviceIdentTitle, extAddressLabel } from '../../../core/model/old/deviceAddress';
import { isKind, kindName } from '../../../core/model/old/kinds';
import { DeviceRecord, interfaceGroups } from '../../../core/model/old/records/devices';
import { SystemRecord } from '../../../core/model/old/records/systems';
import { translate } from '../../../core/texts/translate';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';

type Fact = [label: string, value: string | undefined];

/** An object's kind, controller, address and ids. */
export const DeviceFacts = observer(function DeviceFacts({ holder }: HolderProps) {
  const { record } = holder;
  const controllerFacts: Fact[] =
    record instanceof SystemRecord
      ? [['S/N', record.ident ?? record.systemIdent]]
      : [
          ['Controller', record.systemName],
          ['S/N', record.systemIdent],
        ];
  // The page of a touch-memory key has nothing else, so that its kind is the heading.
  const isKey = isKind(record, 'touchKey');
  const kindFacts: Fact[] = isKey ? [] : [['Kind', kindName(record)]];
  const facts: Fact[] = [
    ...kindFacts,
    ...controllerFacts,
    ...(record instanceof DeviceRecord ? deviceFacts(record) : []),
  ];
  return (
    <Section title={isKey ? kindName(record) : translate('Details')} look="card">
      {facts.map(([label, value]) => (
        <Row key={label} title={translate(label)} value={value || translate('wait...')} />
      ))}
    </Section>
  );
});

/** The kinds that have an address, but no id. */
const kindsWithoutId = ['mixingUnit', 'pwmAdapter', 'voltageAdapter', 'counter'] as const;

function deviceFacts(device: DeviceRecord): Fact[] {
  if (isKind(device, 'touchKey')) return keyFacts(device);
  const isOnBus = isKind(device, 'modbusThermostat');
  const facts: Fact[] = [['Address', isOnBus ? extAddressLabel(device) : deviceAddressLabel(device)]];
  if (isKind(device, 'counter')) facts.push(['Тип', readJsonPath(['info', 'hw_version'], device.json, 'text')]);
  const hasIdent =
    device.interfaceGroup !== interfaceGroups.terminals && !kindsWithoutId.some((kind) => isKind(device, kind));
  if (hasIdent) facts.push(['id', deviceIdentTitle(device)]);
  return facts;
}

/** The facts of a touch-memory key, which its controller stores in a numbered cell. */
function keyFacts({ ident, channelIndex }: DeviceRecord): Fact[] {
  return [
    ['id', ident],
    [channelIndex === 0 ? 'Master key' : 'User key', `${translate('Cell')} ${channelIndex ?? ''}`],
  ];
}
