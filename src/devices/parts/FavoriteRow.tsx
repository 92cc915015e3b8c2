import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../controls/showRecord';
import { bind } from '../../core/bound';
import { readJsonPath } from '../../core/json/read';
import { Marks } from '../../core/objects/marks';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { SwitchRow } from '../../ui/rows/SwitchRow';

/** Whether the phone's widgets show the object. */
export const FavoriteRow = observer(function FavoriteRow({ holder }: HolderProps) {
  const { newCabinet, oldCabinet } = useApp();
  const marks = new Marks(newCabinet, oldCabinet);
  const mark = bind(
    () => readJsonPath(['lk', 'favorite'], holder.record.json, 'boolean'),
    (isOn) => void marks.setFavoriteMark([holder], isOn),
  );
  return <SwitchRow title={translate('In widgets')} bound={mark} id="device.favorite" />;
});
