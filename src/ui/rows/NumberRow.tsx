import { observer } from 'mobx-react-lite';
import type { Bound } from '../../core/bound';
import { type NumberRange, stepDecimals, withUnit, writeNumber } from '../fields/number';
import { pickNumber } from '../fields/pickNumber';
import { CommandOutline } from '../motion/CommandOutline';
import { useNavigator } from '../navigation/page';
import { Row } from './Row';
import type { RowContent } from './RowFrame';
import { useChange } from './useChange';

interface NumberRowProps extends Omit<RowContent, 'value'> {
  title: string;
  bound: Bound<number>;
  range: NumberRange;
  needsConnection?: boolean;
  id?: string;
}

/** Shows a number and asks for another one in a sheet. */
export const NumberRow = observer(function NumberRow({ bound, range, ...row }: NumberRowProps) {
  const navigator = useNavigator();
  const { set, hasFailed } = useChange(bound);
  const { value, isBusy, isEnabled, whyNot } = bound;
  const { min, step, decimals = stepDecimals(step), unit } = range;
  const ask = async () => {
    const next = await pickNumber(navigator, { ...range, title: row.title, value: value ?? min });
    if (next !== undefined) set(next);
  };
  return (
    <CommandOutline isBusy={isBusy} hasFailed={hasFailed}>
      <Row
        {...row}
        value={value === undefined ? undefined : withUnit(writeNumber(value, decimals), unit)}
        onPress={() => void ask()}
        isDisabled={!isEnabled}
        whyNot={whyNot}
      />
    </CommandOutline>
  );
});
