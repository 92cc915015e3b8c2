import { idOrDelete, programmeCommands } from '../../api/old/commands';
import { bind, type Bound } from '../../bound';
import type { Json, JsonMap } from '../../json/json';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import { ProgrammeRecord } from '../../model/old/records/programmes';
import type { ObjectHolder } from './objectHolder';

/** Changes a programme that switches a device by a weekly schedule. Its next snapshot may be from before the change. */
function change(holder: ObjectHolder, values: Readonly<Record<string, Json>>, params: JsonMap): void {
  void holder.change(values, programmeCommands.schedule, params, 0, { staleSnapshots: 1 });
}

/** Binds whether the user switches the device, not the programme. */
export function bindSwitchingByHand(holder: ObjectHolder): Bound<boolean> {
  return bind(
    () => !(holder.record instanceof ProgrammeRecord && holder.record.isActive),
    (isOn) => change(holder, { 'config.flags.active': !isOn }, { active: !isOn }),
  );
}

/** Sets whether the device is on, for each half hour of the week. */
export function setSwitchTimes(holder: ObjectHolder, week: number[]): void {
  const paramsOf = (pau_shedl_time: Json) => ({ pau_shedl_time });
  void holder.changeWhole('config.pau_shedl_time', week, programmeCommands.schedule, paramsOf, 0);
}

export function setSwitchedDevice(holder: ObjectHolder, device: ObjectRecord | undefined): void {
  change(holder, { 'config.automatic_device': device?.json ?? null }, { id_automatic_device: idOrDelete(device) });
}
