import type { ServiceAction } from '../../../core/catalog/serviceActions';
import type { CloudObject } from '../../../core/objects/cloudObject';
import type { Services } from '../../../ui/services';
import { updateSoftware } from '../../software/updateSoftware';

export default async function updateFirmware({ navigator }: Services, object: CloudObject, action: ServiceAction) {
  await updateSoftware(navigator, object, action);
}
