import { observer } from 'mobx-react-lite';
import type { Bound } from '../../core/bound';
import { translate } from '../../core/texts/translate';
import { CommandOutline } from '../motion/CommandOutline';
import { useNavigator } from '../navigation/page';
import { Row } from '../rows/Row';
import type { RowContent } from '../rows/RowFrame';
import { useChange } from '../rows/useChange';
import { parseColour } from '../theme/colours';
import { type ColourQuestion, pickColour } from './pickColour';
import { Swatch } from './Swatch';

interface ColourRowProps extends Omit<RowContent, 'title' | 'value' | 'trailing'> {
  title: string;
  bound: Bound<string>;
  /** Shown while none is chosen. */
  defaultColour?: string;
  palette?: ColourQuestion['palette'];
  needsConnection?: boolean;
  id?: string;
}

/** Shows a colour and opens the palette. */
export const ColourRow = observer(function ColourRow(props: ColourRowProps) {
  const { title, bound, defaultColour = '', palette = 'named', ...row } = props;
  const navigator = useNavigator();
  const { set, hasFailed } = useChange(bound);
  const colour = parseColour(bound.value ?? defaultColour);

  const choose = async () => {
    const question = {
      title,
      palette,
      get value() {
        return bound.value;
      },
    };
    const chosen = await pickColour(navigator, question);
    if (chosen !== undefined) set(chosen);
  };

  return (
    <CommandOutline isBusy={bound.isBusy} hasFailed={hasFailed}>
      <Row
        {...row}
        title={title}
        value={bound.value === undefined && translate('by default')}
        trailing={colour && <Swatch colour={colour} size={28} />}
        isDisabled={!bound.isEnabled}
        whyNot={bound.whyNot}
        onPress={() => void choose()}
      />
    </CommandOutline>
  );
});
