import { fixedNumbers } from '../../../controls/curve/curve';
import { editCurve } from '../../../controls/curve/editCurve';
import { hasFeature } from '../../../core/model/old/controller';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import { programmeCurve } from './programmeCurve';

/** The colours of heating curves, by their use. */
export const curveColours = { Economy: '#579ad4', Standart: '#fab503', Comfort: '#ff0000', limit: '#fab503' };

interface CurveChoice {
  curve?: number;
  /** The colour of the chosen curve. */
  colour: string;
  /** A programme whose own curve is offered too. */
  programme?: ObjectRecord;
}

/** Lets the user choose one of the controller's heating curves. Resolves to `undefined` if it stays the same. */
export async function chooseCurve(
  navigator: AppNavigator,
  { curve, colour, programme }: CurveChoice,
): Promise<number | undefined> {
  const edited = await editCurve(navigator, {
    title: translate('Выбор кривой ПЗА'),
    options: fixedNumbers.map((value) => ({ value, label: value })),
    curve: String(curve ?? ''),
    points: programme && hasFeature(programme, 'extendedCircuits') ? programmeCurve(programme) : undefined,
    isEnabled: true,
    colour,
    savesOnBack: true,
  });
  const chosen = Number(edited?.curve);
  return chosen && chosen !== curve ? chosen : undefined;
}
