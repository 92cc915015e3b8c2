import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import type { HolderProps } from '../../../controls/old/showRecord';
import type { ColourKey } from '../../../core/model/old/stateColours';
import { translate } from '../../../core/texts/translate';
import { pickColour } from '../../../ui/colours/pickColour';
import { Swatch } from '../../../ui/colours/Swatch';
import { CommittedField } from '../../../ui/fields/CommittedField';
import { useNavigator } from '../../../ui/navigation/page';
import { bindStateColour } from './stateColour';
import styles from './StateField.module.css';
import { renameState, stateNamesOf } from './stateNames';

interface StateFieldProps extends HolderProps {
  /** The index of the state's name. */
  index: 0 | 1;
  /** The key of the state's colour, if the user can choose it. */
  colour?: ColourKey;
  /** Needed where the states have no titles that tell them apart. */
  label?: string;
}

/** Edits the name, and perhaps the colour, of one of a sensor's two states. */
export const StateField = observer(function StateField({ holder, index, colour, label }: StateFieldProps) {
  return (
    <CommittedField
      look="row"
      placeholder={label ?? translate('Name')}
      text={stateNamesOf(holder.record)[index]}
      onCommit={(name) => renameState(holder, index, name)}
      trailing={colour && <StateColour holder={holder} colourKey={colour} />}
      enterKeyHint="done"
      autoComplete="off"
      id={`device.state.${index}`}
    />
  );
});

const StateColour = observer(function StateColour({ holder, colourKey }: HolderProps & { colourKey: ColourKey }) {
  const navigator = useNavigator();
  const bound = bindStateColour(holder, colourKey);
  const title = translate('Color selection');
  const pickStateColour = async () => {
    const chosen = await pickColour(navigator, { title, value: bound.value, palette: 'grid' });
    if (chosen) bound.set(`#${chosen.toLowerCase()}`);
  };
  return (
    <Button
      className={styles.colour!}
      aria-label={title}
      onPress={() => void pickStateColour()}
      data-testid={`device.colour.${colourKey}`}
    >
      <Swatch colour={bound.value!} size={16} />
    </Button>
  );
});
