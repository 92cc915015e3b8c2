import { observer } from 'mobx-react-lite';
import { editNumber } from '../../../ui/fields/editNumber';
import { type NumberRange, withUnit, writeNumber } from '../../../ui/fields/number';
import type { Colouring } from '../../../ui/fields/NumberEditor';
import { useNavigator } from '../../../ui/navigation/page';
import { type BoundRow, PickerRow } from '../../../ui/rows/PickerRow';

interface EditedNumberRowProps extends BoundRow<number> {
  range: NumberRange;
  /** What the page is called, if not like the row. */
  heading?: string;
  /** What the page says below the number. */
  about?: string;
  colouring?: Colouring;
}

/** Shows a number without decimals, which a page of its own changes. */
export const EditedNumberRow = observer(function EditedNumberRow(props: EditedNumberRowProps) {
  const { range, heading, about, colouring, ...row } = props;
  const navigator = useNavigator();
  const { title, bound } = row;
  const { value } = bound;
  const question = { ...range, title: heading ?? title, description: about, colouring, value: value ?? range.min };
  return (
    <PickerRow
      {...row}
      value={value === undefined ? '--' : withUnit(writeNumber(value, 0), range.unit)}
      pick={(set) => editNumber(navigator, question, set)}
    />
  );
});
