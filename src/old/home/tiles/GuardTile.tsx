import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { guardState, isArmed, toggleGuard } from '../../../core/objects/old/guard';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { TileButton } from './TileButton';

/** The button that arms and disarms the house. */
export const GuardTile = observer(function GuardTile({ holder, isCompact }: HolderProps & { isCompact?: boolean }) {
  const { notices } = useApp();
  const isOn = isArmed(holder);
  const endsGuard = isCompact ? isOn : guardState(holder) !== 0;
  return (
    <TileButton
      holder={holder}
      label={translate(endsGuard ? 'Disarm' : 'Arm')}
      isOn={isOn}
      onPress={() => toggleGuard(holder, notices)}
      id={`guard.${holder.id}.toggle`}
    />
  );
});
