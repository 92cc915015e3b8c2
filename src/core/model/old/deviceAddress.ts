import { translate } from '../../texts/translate';
import { isKind } from './kinds';
import { DeviceRecord, discretePort, DiscreteSensorRecord, interfaceGroups } from './records/devices';
import type { ObjectRecord } from './records/objectRecord';

const { terminals, wired, radio } = interfaceGroups;
const thermometerPort = 4;
const loraPort = 11;

/** The full label of a device's connection. Undefined if the cloud doesn't send it. */
export function deviceAddressLabel(record: ObjectRecord): string | undefined {
  if (!(record instanceof DeviceRecord)) return undefined;
  const { interfaceGroup: group, port, channelIndex } = record;
  const address = record.address ?? '';
  if (group === wired) return extAddressLabel(record) + (channelIndex === undefined ? '' : `.${channelIndex}`);
  if (group === radio) return port === loraPort ? `LORA: L${address}` : `${translate('RADIO: ')}R${address}`;
  return group === terminals ? terminalLabel(port, channelIndex) : undefined;
}

/** The address on the wired bus. Some devices have one whatever their interface group is. */
export function extAddressLabel({ address }: DeviceRecord): string {
  return `${translate('EXT: ')}W${address ?? ''}`;
}

function terminalLabel(port: number | undefined, channel: number | undefined): string | undefined {
  const index = channel ?? '';
  switch (port) {
    case 1:
      return translate('POWER');
    case 2:
      return translate('AKB');
    case discretePort:
      return translate('D') + index;
    case thermometerPort:
      return `T${index}`;
    case 5:
      return translate('CUR-') + index;
    case 6:
      return translate('Relay ') + relayLetters(channel);
    case 7:
      return translate(channel === 1 ? 'LIGHT' : channel === 2 ? 'SOUND' : 'OD');
    case 8:
      return 'OpenTherm';
    case 13:
      return translate('ROZETKA') + index;
  }
  return undefined;
}

/** The contact letters of a relay: ABC for the first, DEF for the second. */
function relayLetters(channel: number | undefined): string {
  if (channel === undefined) return '';
  const first = 65 + 3 * (channel - 1);
  return String.fromCharCode(first, first + 1, first + 2);
}

/** The short label for tiles. Empty for most of the controller's own terminals. */
export function deviceShortAddress(record: DeviceRecord): string {
  const { interfaceGroup: group, port, channelIndex } = record;
  const address = record.address ?? '';
  if (group === wired) {
    if (isKind(record, 'touchKey')) return String(channelIndex ?? '');
    return `W${address}${channelIndex ? `.${channelIndex}` : ''}`;
  }
  if (group === radio) return (port === loraPort ? 'L' : 'R') + address;
  return port === discretePort || port === thermometerPort ? (terminalLabel(port, channelIndex) ?? '') : '';
}

/** The device's identifier, with its channel if it belongs to a block. Undefined on the controller's own terminals. */
export function deviceIdentTitle(device: DeviceRecord): string | undefined {
  const { ident = '', channelIndex, interfaceGroup } = device;
  if (interfaceGroup === terminals) return undefined;
  return channelIndex && isChannelDevice(device) ? `${ident}: ${channelIndex}` : ident;
}

const channelBase = 80;

function isChannelDevice(device: DeviceRecord): boolean {
  if (isKind(device, 'actuator')) return device.interfaceGroup === wired;
  return device instanceof DiscreteSensorRecord && device.baseType === channelBase;
}
