import { rethrowAsDoubt } from '../../core/api/errors';
import { currentCatalog } from '../../core/catalog/catalog';
import { serviceActions } from '../../core/catalog/serviceActions';
import { type CatalogSection, settingsSections } from '../../core/catalog/settings';
import type { JsonMap } from '../../core/json/json';
import type { CloudObject } from '../../core/objects/cloudObject';
import { visibleGroups } from '../visibleGroups';

/** The ways to add a device; "ports" sets up what is wired to the inputs Д1 to Д5. */
export type AdditionMethod = 'button' | 'serial' | 'meter' | 'ports';

export const takesDevices = ({ type }: CloudObject) =>
  currentCatalog()
    .view(type, serviceActions)
    .some(({ id }) => id === 'add-device');

export function portsSection(system: CloudObject): CatalogSection | undefined {
  const sections = currentCatalog().view(system.type, settingsSections);
  return sections.find(
    (section) => section.id === 'ports-d1-d5' && !section.isHidden && visibleGroups(system, section).length > 0,
  );
}

export const additionMethods = (system: CloudObject): AdditionMethod[] => [
  ...(takesDevices(system) ? (['button', 'serial', 'meter'] as const) : []),
  ...(portsSection(system) ? (['ports'] as const) : []),
];

/** The key of a controller's search for a device, while that is pending or has failed. */
export const additionKey = 'add-device';

/** The commands that make a controller search for a device. */
const commands = { addByButton: 15, addMeter: 17, addBySerial: 19 };

/** These resolve when the cloud has accepted the command; the controller answers later. */
export const addByButton = (system: CloudObject) => send(system, commands.addByButton, {});
/** A second search could add the same meter twice. */
export const addMeter = (system: CloudObject) =>
  send(system, commands.addMeter, { type: 0, address: 0, baudrate: 0 }).catch(rethrowAsDoubt);
export const addBySerial = (system: CloudObject, serial: string) =>
  send(system, commands.addBySerial, { serial_number: serial.trim().toUpperCase() });

const send = (system: CloudObject, command: number, data: JsonMap) =>
  system.sendObjectCommand(command, data, new Set([additionKey]));
