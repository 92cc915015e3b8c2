import { pickRecord } from '../../../controls/old/pickRecord';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import type { AppNavigator } from '../../../ui/navigation/navigator';

/** Modbus devices, and devices that are only on or off. */
const ruleDeviceTypes = [32710, 7041, 6946, 6947, 6944, 6753, 7041, 6948];

/** Lets the user choose the device of a rule, from those of the controller that runs the scripts. */
export async function pickRuleDevice(
  navigator: AppNavigator,
  { record }: ObjectHolder,
): Promise<ObjectRecord | undefined> {
  const params = { id_system: String(record.systemId), object_type: ruleDeviceTypes };
  const chosen = await pickRecord(navigator, { list: 'list', params });
  return chosen?.[0];
}
