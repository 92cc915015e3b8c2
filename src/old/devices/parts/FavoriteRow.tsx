import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bind } from '../../../core/bound';
import { readJsonPath } from '../../../core/json/read';
import { setFavoriteMark } from '../../../core/objects/old/setFavoriteMark';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { SwitchRow } from '../../../ui/rows/SwitchRow';

/** The switch that puts an object into the phone's widgets, a thermostat with all its channels. */
export const FavoriteRow = observer(function FavoriteRow({ holder }: HolderProps) {
  const { oldCabinet } = useApp();
  const mark = bind(
    () => readJsonPath(['lk', 'favorite'], holder.record.json, 'flag'),
    (isOn) => void setFavoriteMark(oldCabinet, holder.channels, isOn),
  );
  return <SwitchRow title={translate('In widgets')} bound={mark} id="device.favorite" />;
});
