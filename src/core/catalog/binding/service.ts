import { readJsonPath } from '../../json/read';
import { hasFullAccess } from '../../model/fullAccess';
import { isRemovable } from '../../model/removable';
import { programmeKind, typeCode } from '../../model/typeCode';
import type { CloudObject } from '../../objects/cloudObject';
import { currentCatalog } from '../catalog';
import { type ServiceAction, serviceActions } from '../serviceActions';
import { conditionsHold } from './values';

/**
 * The service actions that an object offers now, such as an update or its removal.
 * @param isDebugging offers an update even if none is known
 * @param hasAllUpdates includes the updates whose conditions don't hold
 */
export function serviceActionsOf(object: CloudObject, isDebugging = false, hasAllUpdates = false): ServiceAction[] {
  const catalog = currentCatalog();
  const isProgram = typeCode(object.type).kind === programmeKind;
  const canRemove = !isProgram || isRemovable(object, catalog.types.get(object.type));
  const { update, actual } = readJsonPath(['versions', 'main'], object.ownJson, 'map') ?? {};
  const isVersionKnown = actual === true || !!readJsonPath(['version'], update, 'text');
  return catalog
    .view(object.type, serviceActions)
    .filter(
      ({ id, conditions }) =>
        (hasAllUpdates && updates.includes(id)) ||
        ((id !== 'delete-device' || canRemove) &&
          (id !== 'update-firmware' || isDebugging || isVersionKnown) &&
          conditionsHold(object, conditions)),
    );
}

/** The key under which an action is marked as pending. */
export const serviceKey = ({ id }: Pick<ServiceAction, 'id'>) => `service.${id}`;

const updates = ['update-firmware', 'update-system'];
const restarting = ['reboot', ...updates];

/**
 * The keys that are pending during an action. Both updates install the controller's software and finally restart it.
 */
export const serviceKeys = ({ id }: ServiceAction): string[] =>
  (updates.includes(id) ? restarting : [id]).map((one) => serviceKey({ id: one }));

/** Whether the user must confirm the action. */
export function needsConfirmation({ id, isDangerous, command }: ServiceAction): boolean {
  return isDangerous || command === undefined || restarting.includes(id);
}

/** Whether the user may run service actions on the object now. */
export function canRunService(object: CloudObject): boolean {
  return hasFullAccess(object.ownJson) && !object.isSystemSyncing;
}
