import type { Json } from '../../json/json';
import { selectModeCommand } from '../../model/commandCodes';
import { isSingleHeating } from '../../model/typeCode';
import type { CloudObject } from '../../objects/cloudObject';
import { catalogText } from '../../texts/catalogTexts';
import { catalogIfLoaded } from '../catalog';
import { type ModeControl, type ModeOption, tileControls } from '../controls';
import { presentation } from '../statuses';
import { canDecide, conditionsHold } from './values';

/** The mode of a single heating programme while a temperature of the user replaces the presets. */
export const ownMode = 7;
const onRequest = 5;

/** Whether a control sets the overall mode of an object. Such modes have a temperature of their own. */
export const setsGlobalMode = ({ path, payloadKey, command }: ModeControl) =>
  path === 'dashboard.mode.global' && payloadKey === 'mode' && command === selectModeCommand;

/** The choice of the working mode that the tile of an object offers. */
export function modeControlOf(object: CloudObject): ModeControl | undefined {
  const control = catalogIfLoaded()
    ?.view(object.type, tileControls)
    .find((known) => known.kind === 'modes');
  if (!control || !setsGlobalMode(control) || !isSingleHeating(object.type)) return control;
  const ownOption = { value: ownMode, label: catalogText('app.modeOwn'), conditions: [] };
  return {
    ...control,
    options: [...control.options.filter(({ value }) => value !== onRequest && value !== ownMode), ownOption],
  };
}

export function availableModes(object: CloudObject, { options }: ModeControl): readonly ModeOption[] {
  return canDecide(object, options) ? options.filter(({ conditions }) => conditionsHold(object, conditions)) : [];
}

/** The name of a working mode, even if it can't be chosen. */
export function modeName(object: CloudObject, mode: Json | undefined): string | undefined {
  if (mode === ownMode) return catalogText('app.modeOwn');
  const labels = catalogIfLoaded()?.view(object.type, presentation).modeLabels;
  const key = typeof mode === 'number' ? labels?.get(mode) : undefined;
  return key ? catalogText(key) : undefined;
}
