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
}

/** A field for one coordinate of a point. Reports each number while it is typed, so that the drawn curve follows. */
export const PointField = observer(function PointField({ label, bound, decimals }: PointFieldProps) {
  const { value, isEnabled, whyNot } = bound;
  const text = value === undefined ? '' : writeNumber(value, decimals);
  const typing = useTyping(text, !isEnabled, () => undefined);
  return (
    <TextField
      {...typing}
      // The focused field must still follow a point that is dragged.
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
    />
  );
});
