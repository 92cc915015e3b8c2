import { observer } from 'mobx-react-lite';
import { adapted } from '../../../core/bound';
import { OptionRow } from '../../../ui/rows/OptionRow';
import type { BoundRow } from '../../../ui/rows/PickerRow';

interface NamedRowProps extends BoundRow<number> {
  /** What the numbers mean, from 0, or each with its own. */
  names: readonly string[] | ReadonlyMap<number, string>;
}

/** A choice that a programme keeps as a number. One that nobody knows is shown as none. */
export const NamedRow = observer(function NamedRow({ names, bound, ...row }: NamedRowProps) {
  const options = [...names.entries()].map(([value, label]) => ({ value, label }));
  const known = adapted(bound, {
    get value() {
      return options.find(({ value }) => value === bound.value)?.value;
    },
  });
  return <OptionRow {...row} options={options} bound={known} />;
});
