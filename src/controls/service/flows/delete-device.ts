import type { ServiceAction } from '../../../core/catalog/serviceActions';
import { programmeKind, typeCode } from '../../../core/model/typeCode';
import type { CloudObject } from '../../../core/objects/cloudObject';
import type { Services } from '../../../ui/services';
import { askToDelete } from '../../askToDelete';

/** Deletes the object and returns to the list. */
export default async function deleteDevice(services: Services, object: CloudObject, { description }: ServiceAction) {
  const isProgram = typeCode(object.type).kind === programmeKind;
  if (await askToDelete(services, object, description)) services.navigator.go(isProgram ? '/programms' : '/devices');
}
