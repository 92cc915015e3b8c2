import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useNavigator } from '../navigation/page';
import { type BoundRow, PickerRow } from '../rows/PickerRow';
import { parseColour } from '../theme/colours';
import { type ColourQuestion, pickColour } from './pickColour';
import { Swatch } from './Swatch';

interface ColourRowProps extends BoundRow<string> {
  /** The colour shown while none is chosen. */
  defaultColour?: string;
  palette?: ColourQuestion['palette'];
}

/** A row that shows a colour and opens the palette. */
export const ColourRow = observer(function ColourRow(props: ColourRowProps) {
  const { defaultColour = '', palette = 'named', ...row } = props;
  const { title, bound } = row;
  const navigator = useNavigator();
  const colour = parseColour(bound.value ?? defaultColour);
  const question = {
    title,
    palette,
    // A getter, so that the open sheet follows the value.
    get value() {
      return bound.value;
    },
  };
  return (
    <PickerRow
      {...row}
      value={bound.value === undefined && translate('by default')}
      trailing={colour && <Swatch colour={colour} size={28} />}
      pick={() => pickColour(navigator, question)}
    />
  );
});
