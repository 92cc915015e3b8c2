import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { Bound } from '../../core/bound';
import type { Option } from '../choices/ChoiceList';
import { pickOption } from '../choices/pickOption';
import { CommandOutline } from '../motion/CommandOutline';
import { useNavigator } from '../navigation/page';
import { Row } from './Row';
import type { RowContent } from './RowFrame';
import { useChange } from './useChange';

interface OptionRowProps<T> extends Omit<RowContent, 'title' | 'value'> {
  title: string;
  bound: Bound<T>;
  options: readonly Option<T>[];
  /** What stands under an option in the list. */
  describe?: (value: T) => ReactNode;
  needsConnection?: boolean;
  id?: string;
  /** What the options' identifiers begin with. */
  optionId?: string;
}

/** Shows the chosen option and opens the list of them. A value that isn't among them is shown as it is. */
export const OptionRow = observer(function OptionRow<T>(props: OptionRowProps<T>) {
  const { title, bound, options, describe, optionId = 'settings.option', ...row } = props;
  const navigator = useNavigator();
  const { set, hasFailed } = useChange(bound);
  const { value } = bound;

  const choose = async () => {
    const question = {
      title,
      options,
      get value() {
        return bound.value;
      },
      describe,
      id: optionId,
    };
    const chosen = await pickOption(navigator, question);
    if (chosen !== undefined) set(chosen);
  };

  return (
    <CommandOutline isBusy={bound.isBusy} hasFailed={hasFailed}>
      <Row
        {...row}
        title={title}
        value={options.find((option) => option.value === value)?.label ?? String(value ?? '')}
        isDisabled={!bound.isEnabled}
        whyNot={bound.whyNot}
        onPress={() => void choose()}
      />
    </CommandOutline>
  );
});
