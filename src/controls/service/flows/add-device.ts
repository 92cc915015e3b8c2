import type { CloudObject } from '../../../core/objects/cloudObject';
import type { Services } from '../../../ui/services';
import { addDeviceTo } from '../../addDevice/addDevice';

export default async function addDevice(services: Services, object: CloudObject) {
  await addDeviceTo(services, object);
}
