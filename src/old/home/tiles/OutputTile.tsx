import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { bindOutput, outputDelay, outputState } from '../../../core/objects/old/outputs';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import styles from './OutputTile.module.css';
import { TileSwitch } from './TileSwitch';

/** The content of an output's tile: its switch, its delay, and whether a programme uses it. */
export const OutputTile = observer(function OutputTile({ holder }: HolderProps) {
  const { notices } = useApp();
  const { record } = holder;
  const delay = outputDelay(record);
  const isUsed = readJsonPath(['state', 'block_local_id'], record.json, 'integer') !== undefined;
  return (
    <div className={styles.tile}>
      {outputState(record) !== 'disconnected' && (
        <TileSwitch holder={holder} bound={bindOutput(holder, notices)} id={`output.${holder.id}.state`} />
      )}
      <div className={styles.facts}>
        {!!delay && <p>{`${delay}${translate(' sec')}`}</p>}
        {isUsed && <p>{translate('Used')}</p>}
      </div>
    </div>
  );
});
