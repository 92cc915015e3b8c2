import { StateFailure } from '../../core/api/errors';
import { serviceKeys } from '../../core/catalog/binding/service';
import type { ServiceAction } from '../../core/catalog/serviceActions';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';

/**
 * Sends the command of a service action; resolves once the cloud has accepted it. It stays pending until the device
 * answers.
 */
export async function sendService(object: CloudObject, action: ServiceAction): Promise<void> {
  const { command, payload } = action;
  if (command === undefined) throw new StateFailure(missingActionText(action));
  await object.sendObjectCommand(command, payload, new Set(serviceKeys(action)));
}

export const missingActionText = ({ id }: ServiceAction) =>
  translate('Action "{}" is not available in the app yet.', id);
