import { observer } from 'mobx-react-lite';
import { editNumber } from '../../../ui/fields/editNumber';
import { type NumberRange, withUnit, writeDecimal, writeNumber } from '../../../ui/fields/number';
import type { Colouring } from '../../../ui/fields/NumberEditor';
import { useNavigator } from '../../../ui/navigation/page';
import { type BoundRow, PickerRow } from '../../../ui/rows/PickerRow';

interface EditedNumberRowProps extends BoundRow<number> {
  range: NumberRange;
  /** Whether the row shows the number's decimals. */
  hasDecimals?: boolean;
  /** The title of the editor's page, if it differs from the row's. */
  heading?: string;
  /** Names the number on the editor's page. */
  hint?: string;
  /** The description below the number on the editor's page. */
  about?: string;
  colouring?: Colouring;
}

/** Shows a number, and edits it on a separate page. */
export const EditedNumberRow = observer(function EditedNumberRow(props: EditedNumberRowProps) {
  const { range, hasDecimals, heading, hint, about, colouring, ...row } = props;
  const navigator = useNavigator();
  const { title, bound } = row;
  const { value } = bound;
  const question = { ...range, title: heading ?? title, hint, description: about, colouring, value };
  return (
    <PickerRow
      {...row}
      value={
        value === undefined ? '--' : withUnit(hasDecimals ? writeDecimal(value) : writeNumber(value, 0), range.unit)
      }
      pick={(set) => editNumber(navigator, question, set)}
    />
  );
});
