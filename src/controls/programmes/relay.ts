import { outputCode } from '../../core/model/outputCode';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import type { HeatingProgrammeRecord } from '../../core/model/records/programmes';

/** Whether the relay of an older programme heats. An inverted one does so while it is off. */
export function relayHeats(programme: HeatingProgrammeRecord, relay: ObjectRecord): boolean {
  const isOff = [0, 30].includes(outputCode(relay) ?? -1);
  return isOff === (programme.isInverted ?? false);
}
