import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindPhoneNotices } from '../../../core/objects/old/phoneUsers';
import { translate } from '../../../core/texts/translate';
import { TileButton } from './TileButton';

/** The button that turns a controller's calls and text messages to people on and off. */
export const PhonesTile = observer(function PhonesTile({ holder }: HolderProps) {
  const notices = bindPhoneNotices(holder);
  const isOn = notices.value ?? false;
  return (
    <TileButton
      holder={holder}
      label={translate(isOn ? 'Diseable notifications' : 'Eneable notifications')}
      isOn={isOn}
      onPress={() => notices.set(!isOn)}
      id={`notices.${holder.id}.toggle`}
    />
  );
});
