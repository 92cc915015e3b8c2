import { observer } from 'mobx-react-lite';
import { type NumberRange, stepDecimals, withUnit, writeNumber } from '../fields/number';
import { pickNumber } from '../fields/pickNumber';
import { useNavigator } from '../navigation/page';
import { type BoundRow, PickerRow } from './PickerRow';

interface NumberRowProps extends BoundRow<number> {
  range: NumberRange;
  /** Stepping beyond one end continues at the other. */
  wraps?: boolean;
  /** The text shown while there is no number. */
  none?: string;
}

/** A row that shows a number and opens a sheet to change it. */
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
