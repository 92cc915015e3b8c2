import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import { CurvePicker } from './CurvePicker';

/** The colours of heating curves, by their use. */
export const curveColours = {
  Economy: '#579ad4',
  Standart: '#fab503',
  Comfort: '#ff0000',
  OwnValue: '#808080',
  limit: '#fab503',
};

export interface CurveChoice {
  curve?: number;
  /** The colour of the chosen curve. */
  colour: string;
  /** A programme whose own curve is offered too. */
  programme?: ObjectRecord;
}

/** Lets the user choose one of the controller's heating curves. Resolves to `undefined` if it stays the same. */
export function chooseCurve(navigator: AppNavigator, choice: CurveChoice): Promise<number | undefined> {
  const title = translate('Выбор кривой ПЗА');
  return navigator.push(CurvePicker, { ...choice, title }, { title });
}
