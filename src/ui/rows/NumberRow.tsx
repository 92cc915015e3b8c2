import { observer } from 'mobx-react-lite';
import { type NumberRange, stepDecimals, withUnit, writeNumber } from '../fields/number';
import { pickNumber } from '../fields/pickNumber';
import { useNavigator } from '../navigation/page';
import { type BoundRow, PickerRow } from './PickerRow';

interface NumberRowProps extends BoundRow<number> {
  range: NumberRange;
  /** Above the highest follows the lowest, and back. */
  wraps?: boolean;
  /** What stands there while there is no number. */
  none?: string;
}

/** Shows a number and asks for another one in a sheet. */
export const NumberRow = observer(function NumberRow({ range, wraps, none = '--', ...row }: NumberRowProps) {
  const navigator = useNavigator();
  const { title, bound } = row;
  const { value } = bound;
  const { step, decimals = stepDecimals(step), unit } = range;
  return (
    <PickerRow
      {...row}
      value={value === undefined ? none : withUnit(writeNumber(value, decimals), unit)}
      pick={() => pickNumber(navigator, { ...range, title, value, wraps })}
    />
  );
});
