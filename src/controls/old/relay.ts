import { outputCode } from '../../core/model/old/outputCode';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import type { HeatingProgrammeRecord } from '../../core/model/old/records/programmes';

const offCodes = [0, 30];
const onCodes = [1, 31];

/** Whether the relay of an older programme heats. An inverted one heats while it is off, a disconnected one never. */
export function relayHeats(programme: HeatingProgrammeRecord, relay: ObjectRecord): boolean {
  return (programme.isInverted ? offCodes : onCodes).includes(outputCode(relay) ?? -1);
}
