import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { bind } from '../../../core/bound';
import { readJsonPath } from '../../../core/json/read';
import { translate } from '../../../core/texts/translate';
import { useHub } from '../../../ui/appContext';
import { SwitchRow } from '../../../ui/rows/SwitchRow';

/** The switch that puts an object into the phone's widgets, a thermostat with all its channels. */
export const FavoriteRow = observer(function FavoriteRow({ holder }: HolderProps) {
  const { marks } = useHub();
  const mark = bind(
    () => readJsonPath(['lk', 'favorite'], holder.record.json, 'flag'),
    (isOn) => void marks.setFavoriteMark(holder.channels, isOn),
  );
  return <SwitchRow title={translate('In widgets')} bound={mark} id="device.favorite" />;
});
