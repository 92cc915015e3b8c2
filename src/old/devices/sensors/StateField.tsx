import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import type { HolderProps } from '../../../controls/showRecord';
import type { ColourKey } from '../../../core/model/stateColours';
import { translate } from '../../../core/texts/translate';
import { pickColour } from '../../../ui/colours/pickColour';
import { Swatch } from '../../../ui/colours/Swatch';
import { CommittedField } from '../../../ui/fields/CommittedField';
import { useNavigator } from '../../../ui/navigation/page';
import { bindStateColour } from './stateColour';
import styles from './StateField.module.css';
import { nameState, stateNamesOf } from './stateNames';

interface StateFieldProps extends HolderProps {
  /** The place of the state's name. */
  at: 0 | 1;
  /** For a state whose colour the user chooses. */
  colour?: ColourKey;
  /** Where no title tells the states apart. */
  label?: string;
}

/** What one of a sensor's two states is called, and its colour. */
export const StateField = observer(function StateField({ holder, at, colour, label }: StateFieldProps) {
  return (
    <CommittedField
      look="row"
      placeholder={label ?? translate('Name')}
      text={stateNamesOf(holder.record)[at]}
      onCommit={(name) => nameState(holder, at, name)}
      trailing={colour && <StateColour holder={holder} of={colour} />}
      enterKeyHint="done"
      autoComplete="off"
      id={`device.state.${at}`}
    />
  );
});

const StateColour = observer(function StateColour({ holder, of }: HolderProps & { of: ColourKey }) {
  const navigator = useNavigator();
  const bound = bindStateColour(holder, of);
  const title = translate('Color selection');
  const choose = async () => {
    const chosen = await pickColour(navigator, { title, value: bound.value, palette: 'grid' });
    if (chosen) bound.set(`#${chosen.toLowerCase()}`);
  };
  return (
    <Button
      className={styles.colour!}
      aria-label={title}
      onPress={() => void choose()}
      data-testid={`device.colour.${of}`}
    >
      <Swatch colour={bound.value!} size={24} />
    </Button>
  );
});
