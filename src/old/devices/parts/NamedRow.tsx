import { observer } from 'mobx-react-lite';
import { adapted } from '../../../core/bound';
import { OptionRow } from '../../../ui/rows/OptionRow';
import type { BoundRow } from '../../../ui/rows/PickerRow';

interface NamedRowProps extends BoundRow<number> {
  /** The names of the numbers, as a list from 0 or as a map. */
  names: readonly string[] | ReadonlyMap<number, string>;
  /** Shown instead of the chosen name. */
  chosen?: string;
}

/** A choice between named numbers. An unknown number shows as no choice. */
export const NamedRow = observer(function NamedRow({ names, bound, ...row }: NamedRowProps) {
  const options = [...names.entries()].map(([value, label]) => ({ value, label }));
  const knownBound = adapted(bound, {
    get value() {
      return options.find(({ value }) => value === bound.value)?.value;
    },
  });
  return <OptionRow {...row} options={options} bound={knownBound} />;
});
