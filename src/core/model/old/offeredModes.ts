import { circuitKind } from './circuits';
import { controllerGenerationOf, hasAutomaticModes, hasFeature } from './controller';
import { controlModes, type HeatingMode } from './heatingProgramme';
import { isRoomProgramme } from './kinds';
import { settingOf } from './programmeSettings';
import type { ObjectRecord } from './records/objectRecord';

/** Whether a newer programme has a summer mode. */
export const offersSummer = (programme: ObjectRecord) =>
  !isRoomProgramme(programme) && circuitKind(programme) !== 'hotWater';

/** The modes that the user can choose for a newer programme, in display order. */
export function offeredModes(programme: ObjectRecord): HeatingMode[] {
  const isOfRoom = isRoomProgramme(programme);
  const controlMode = settingOf(programme, 'auto_mode_conf.control_mode');
  const isRecent = hasFeature(programme, 'extendedCircuits');
  const hasControlModes = hasAutomaticModes(programme);
  const hasPresets = !hasControlModes || (controlMode === controlModes.combined && isRecent);
  const canBeOff = hasControlModes || controllerGenerationOf(programme) === 'Nova';
  const modes: (HeatingMode | false)[] = [
    hasPresets && 'Economy',
    hasPresets && 'Standart',
    hasPresets && 'Comfort',
    isOfRoom && 'OwnValue',
    controlMode === controlModes.onRequest && isRecent && 'OnRequest',
    'Schedule',
    offersSummer(programme) && 'Summer',
    !isOfRoom && canBeOff && 'Disabled',
  ];
  return modes.filter((mode) => mode !== false);
}
