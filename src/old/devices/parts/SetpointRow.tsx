import { observer } from 'mobx-react-lite';
import type { Help } from '../../../ui/basics/explain';
import { withUnit, writeDecimal } from '../../../ui/fields/number';
import { pickNumber } from '../../../ui/fields/pickNumber';
import { useNavigator } from '../../../ui/navigation/page';
import { type BoundRow, PickerRow } from '../../../ui/rows/PickerRow';

interface SetpointRowProps extends Omit<BoundRow<number>, 'title'> {
  unit: string;
  help: Help;
}

/** The setpoint of an adapter, changed in whole numbers. Its help is hidden while a programme controls it. */
export const SetpointRow = observer(function SetpointRow({ unit, help, ...row }: SetpointRowProps) {
  const navigator = useNavigator();
  const { title } = help;
  const { value, isEnabled } = row.bound;
  const question = { title, value: value && Math.trunc(value), min: 0, max: 100, step: 1, unit };
  return (
    <PickerRow
      {...row}
      title={title}
      help={isEnabled ? help : undefined}
      value={value === undefined ? '--' : withUnit(writeDecimal(value), unit)}
      pick={() => pickNumber(navigator, question)}
      needsConnection
    />
  );
});
