import { observer } from 'mobx-react-lite';
import { bind } from '../../core/bound';
import { OptionRow } from '../../ui/rows/OptionRow';
import type { BoundRow } from '../../ui/rows/PickerRow';

interface NamedRowProps extends BoundRow<number> {
  /** What the numbers mean, from 0, or each with its own. */
  names: readonly string[] | ReadonlyMap<number, string>;
}

/** A choice that a programme keeps as a number. One that nobody knows is shown as none. */
export const NamedRow = observer(function NamedRow({ names, bound, ...row }: NamedRowProps) {
  const options = [...names.entries()].map(([value, label]) => ({ value, label }));
  const known = bind(
    () => options.find(({ value }) => value === bound.value)?.value,
    (value: number) => bound.set(value),
  );
  return <OptionRow {...row} options={options} bound={known} />;
});
