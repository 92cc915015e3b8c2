import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindRadioNetwork } from '../../../core/objects/old/radioNetwork';
import { translate } from '../../../core/texts/translate';
import styles from './OutputTile.module.css';
import { TileSwitch } from './TileSwitch';

/** The content of a LoRa adapter's tile: the switch of its radio network. */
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
