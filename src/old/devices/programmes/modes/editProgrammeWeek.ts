import type { WeekBrush } from '../../../../controls/schedule/WeekGrid';
import { hasAutomaticModes } from '../../../../core/model/old/controller';
import {
  controlModes,
  type HeatingMode,
  heatingModeText,
  isPresetMode,
  presetText,
  programmeVariant,
} from '../../../../core/model/old/heatingProgramme';
import { offersSummer } from '../../../../core/model/old/offeredModes';
import { settingOf } from '../../../../core/model/old/programmeSettings';
import type { ObjectRecord } from '../../../../core/model/old/records/objectRecord';
import { HeatingProgrammeRecord } from '../../../../core/model/old/records/programmes';
import type { ObjectHolder } from '../../../../core/objects/old/objectHolder';
import { setWeek } from '../../../../core/objects/old/programme';
import { translate } from '../../../../core/texts/translate';
import type { AppNavigator } from '../../../../ui/navigation/navigator';
import { editWeek } from '../../parts/editWeek';

const economyColour = '#579ad4';

/** The number and the colour of each mode in a week's cells. */
const modeCells: Partial<Record<HeatingMode, readonly [value: number, colour: string]>> = {
  OnRequest: [0, '#9966cc'],
  Economy: [0, economyColour],
  Standart: [1, '#fab503'],
  Comfort: [2, '#ff0000'],
  Summer: [3, '#04cb17'],
  Disabled: [4, '#474a51'],
};

/** The modes that the week of a programme can change between. */
function weekModes(programme: ObjectRecord): HeatingMode[] {
  const presets = ['Economy', 'Standart', 'Comfort'] as const;
  if (programmeVariant(programme) !== 'circuit') return [...presets];
  const hasControlModes = hasAutomaticModes(programme);
  const isOnRequest = hasControlModes && settingOf(programme, 'auto_mode_conf.control_mode') !== controlModes.combined;
  const modes: HeatingMode[] = isOnRequest ? ['OnRequest'] : [...presets];
  if (offersSummer(programme)) modes.push('Summer');
  if (hasControlModes) modes.push('Disabled');
  return modes;
}

/** Lets the user edit the weekly schedule of any heating programme. */
export async function editProgrammeWeek(navigator: AppNavigator, holder: ObjectHolder): Promise<void> {
  const { record } = holder;
  const isClassic = record instanceof HeatingProgrammeRecord && programmeVariant(record) === 'classic';
  const brushes = weekModes(record).map((mode): WeekBrush => {
    const [value, colour] = modeCells[mode]!;
    const note = isPresetMode(mode) ? presetText(record, mode) : undefined;
    return { value, colour, label: heatingModeText(mode), note };
  });
  const week = await editWeek(navigator, {
    title: translate('Schedule'),
    get week() {
      const { record } = holder;
      if (record instanceof HeatingProgrammeRecord && isClassic) return record.weekSchedule;
      return (settingOf(record, 'conf_schedule') ?? []).map(Number);
    },
    slots: isClassic ? 24 : 48,
    brushes,
    otherBrushes: [1, 2, 3, 4].map((value) => ({ value, label: String(value), colour: economyColour })),
  });
  if (week) setWeek(holder, week);
}
