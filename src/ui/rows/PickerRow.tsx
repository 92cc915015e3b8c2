import { observer } from 'mobx-react-lite';
import type { Bound } from '../../core/bound';
import { CommandOutline } from '../motion/CommandOutline';
import { Row } from './Row';
import type { RowContent } from './RowFrame';
import { useChange } from './useChange';

/** The common properties of rows that show a value and open a picker to change it. */
export interface BoundRow<T> extends Omit<RowContent, 'title' | 'value' | 'trailing'> {
  title: string;
  bound: Bound<T>;
  needsConnection?: boolean;
  hidesChevron?: boolean;
  id?: string;
}

interface PickerRowProps<T> extends BoundRow<T>, Pick<RowContent, 'value' | 'trailing'> {
  /** Resolves with the new value, or with undefined if the user keeps the old one or `set` has been called. */
  pick(set: (value: T) => void): Promise<T | undefined>;
}

export const PickerRow = observer(function PickerRow<T>({ bound, pick, ...row }: PickerRowProps<T>) {
  const { set, hasFailed } = useChange(bound);
  const change = async () => {
    const newValue = await pick(set);
    if (newValue !== undefined) set(newValue);
  };
  return (
    <CommandOutline isBusy={bound.isBusy} hasFailed={hasFailed}>
      <Row {...row} isDisabled={!bound.isEnabled} whyNot={bound.whyNot} onPress={() => void change()} />
    </CommandOutline>
  );
});
