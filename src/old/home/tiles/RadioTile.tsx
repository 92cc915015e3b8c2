import { observer } from 'mobx-react-lite';
import { bindRadioNetwork } from '../../../core/objects/radioNetwork';
import { translate } from '../../../core/texts/translate';
import type { HolderProps } from '../../../controls/showRecord';
import { TileSwitch } from './TileSwitch';
import styles from './OutputTile.module.css';

/** What fills the tile of a LoRa adapter: the switch of its radio network. */
export const RadioTile = observer(function RadioTile({ holder }: HolderProps) {
  return (
    <div className={styles.tile}>
      <TileSwitch holder={holder} bound={bindRadioNetwork(holder)} id={`radio.${holder.id}.network`} />
      <div className={styles.facts}>
        <p>{translate('Радио')}</p>
      </div>
    </div>
  );
});
