import { observer } from 'mobx-react-lite';
import { editNumber } from '../../../ui/fields/editNumber';
import { type NumberRange, withUnit, writeDecimal, writeNumber } from '../../../ui/fields/number';
import type { Colouring } from '../../../ui/fields/NumberEditor';
import { useNavigator } from '../../../ui/navigation/page';
import { type BoundRow, PickerRow } from '../../../ui/rows/PickerRow';

interface EditedNumberRowProps extends BoundRow<number> {
  range: NumberRange;
  /** The title of the editor's page, if it differs from the row's. The row's then stands below the number. */
  heading?: string;
  /** The description below the number on the editor's page. */
  about?: string;
  colouring?: Colouring;
}

/** Shows a number, and edits it on a separate page. */
export const EditedNumberRow = observer(function EditedNumberRow(props: EditedNumberRowProps) {
  const { range, heading, about, colouring, ...row } = props;
  const navigator = useNavigator();
  const { title, bound } = row;
  const { value } = bound;
  const question = { ...range, title: heading ?? title, hint: heading && title, description: about, colouring, value };
  const write = range.step < 1 ? writeDecimal : (whole: number) => writeNumber(whole, 0);
  return (
    <PickerRow
      {...row}
      value={value === undefined ? '--' : withUnit(write(value), range.unit)}
      pick={(set) => editNumber(navigator, question, set)}
    />
  );
});
