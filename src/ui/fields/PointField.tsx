import { observer } from 'mobx-react-lite';
import type { Bound } from '../../core/bound';
import { readNumber, writeNumber } from './number';
import { numberPad } from './numberPad';
import { TextField } from './TextField';
import { useTyping } from './useTyping';

interface PointFieldProps {
  label: string;
  bound: Bound<number>;
  decimals: number;
  id?: string;
}

/** One coordinate of a point on a curve. Every number is reported while it is typed, so that the drawing follows. */
export const PointField = observer(function PointField({ label, bound, decimals, id }: PointFieldProps) {
  const { value, isEnabled, whyNot } = bound;
  const text = value === undefined ? '' : writeNumber(value, decimals);
  const typing = useTyping(decimals > 0 ? text.replace(/\.?0+$/, '') : text, !isEnabled, () => undefined);
  return (
    <TextField
      {...typing}
      // The point can be dragged while the field has the focus.
      onFocus={undefined}
      label={label}
      onChange={(typed) => {
        typing.onChange(typed);
        const number = readNumber(typed);
        if (number !== undefined) bound.set(number);
      }}
      selectsAll
      inputMode={numberPad(decimals, true)}
      isDisabled={!isEnabled}
      whyNot={whyNot}
      onEnter={(input) => input.blur()}
      id={id}
    />
  );
});
